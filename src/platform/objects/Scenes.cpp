/*
 * Passes the game's scene calls on to the `SceneTree` of the current world, and keeps no state of
 * its own. The two searches walk that tree's roots in order.
 */
#include "platform/objects/Scenes.h"

#include "platform/objects/SceneTree.h"

namespace Scenes {

void Load(std::string_view name) { SceneTree::Current().Load(name); }

std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name, bool holdActivation)
{
    return SceneTree::Current().LoadInBackground(name, holdActivation);
}

const std::string& GetCurrent() { return SceneTree::Current().sceneName; }
Event<const std::string&>& OnLoaded() { return SceneTree::Current().onLoaded; }

SceneObject* FindWithTag(std::string_view tag)
{
    // `self` is the lambda, which calls itself for each child.
    const auto find = [&](const auto& self, const SceneObject& object) -> const SceneObject* {
        // Leaves out the whole branch, as the children are not visited either.
        if (!object.IsActive()) return nullptr;
        if (object.GetTag() == tag) return &object;
        for (size_t i = 0; i < object.GetChildCount(); ++i)
            if (const SceneObject* found = self(self, object.GetChild(i))) return found;
        return nullptr;
    };
    // The cast is sound because the roots own non-const objects; only the lambda's parameter adds
    // the const.
    for (const auto& root : Roots())
        if (const SceneObject* found = find(find, *root)) return const_cast<SceneObject*>(found);
    return nullptr;
}

SceneObject* Find(std::string_view path)
{
    // "Board/Hand" has its slash at 5, giving "Board" and "Hand". Without a slash, `substr` takes
    // the whole path.
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    // The first root of that name decides the result, even if it is null.
    for (const auto& root : Roots())
        if (root->GetName() == first)
            return slash == std::string_view::npos ? root.get() : root->Find(path.substr(slash + 1));
    return nullptr;
}

const std::vector<std::unique_ptr<SceneObject>>& Roots() { return SceneTree::Current().roots; }
void SetFocus(bool hasFocus) { SceneTree::Current().SetFocus(hasFocus); }
void SetPaused(bool paused) { SceneTree::Current().SetPaused(paused); }

} // namespace Scenes
