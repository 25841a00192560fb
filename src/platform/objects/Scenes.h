#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A scene that loads in the background.
class SceneLoad {
public:
    bool IsLoaded() const { return m_loaded; }
    // While activation is held the scene waits, fully built, for `Activate`.
    void Activate() { m_held = false; }
    // Whether another scene has been loaded instead.
    bool IsDropped() const { return m_dropped; }
    const std::string& GetName() const { return m_name; }

private:
    friend class SceneTree;
    std::string m_name;
    std::vector<std::string> m_templates;
    std::vector<std::unique_ptr<SceneObject>> m_roots;
    bool m_inBackground = false;
    bool m_held = false;
    bool m_loaded = false;
    bool m_dropped = false;
};

// The scenes of the current world. A scene is a list of templates in assets/scenes/NAME.json.
namespace Scenes {

// Replaces the scene at the end of this frame: objects that aren't kept end, the new ones are built whole, then woken.
void Load(std::string_view name);
// Builds a few templates in each frame. The scene changes once all are built or, with `HoldActivation`, when
// `SceneLoad::Activate` is called after that.
inline constexpr bool HoldActivation = true;
std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name, bool holdActivation = false);
const std::string& GetCurrent();
// After the new scene's objects have woken.
Event<const std::string&>& OnLoaded();

SceneObject* FindWithTag(std::string_view tag);
// Finds an object by its path from the scene's top, such as "Board/Hand".
SceneObject* Find(std::string_view path);
const std::vector<std::unique_ptr<SceneObject>>& Roots();

// The first component of that type in all loaded scenes.
template <class T>
T* FindComponent(bool includeInactive = ActiveOnly)
{
    for (const auto& root : Roots())
        if (T* found = root->GetComponentInChildren<T>(includeInactive)) return found;
    return nullptr;
}
template <class T>
std::vector<T*> FindComponents(bool includeInactive = ActiveOnly)
{
    std::vector<T*> found;
    for (const auto& root : Roots())
        root->VisitComponents<T>(includeInactive, [&](T& component) { found.push_back(&component); });
    return found;
}

// Called by the window, or by a test.
void SetFocus(bool hasFocus);
void SetPaused(bool paused);

} // namespace Scenes
