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
    // Ends the wait of a scene that was loaded with `HoldActivation`.
    void Activate() { m_held = false; }
    // Whether the load was given up because another one has begun.
    bool IsDropped() const { return m_dropped; }
    const std::string& GetName() const { return m_name; }

private:
    friend class SceneTree;
    std::string m_name;
    std::vector<std::string> m_templates;              // names
    std::vector<std::unique_ptr<SceneObject>> m_roots; // the copies of the first templates, as many as are built
    bool m_inBackground = false;
    bool m_held = false; // until `Activate`
    bool m_loaded = false;
    bool m_dropped = false;
};

// The scenes of the current world. A scene is a list of templates in assets/scenes/NAME.json.
namespace Scenes {

// At the end of this frame, destroys the scene's objects, except those with `KeepAcrossScenes`, and wakes those of the
// new scene once all of them are built.
void Load(std::string_view name);
// Builds a few templates in each frame, and changes the scene once all are built. With `HoldActivation`, the built
// scene waits until `SceneLoad::Activate` has been called.
inline constexpr bool HoldActivation = true;
std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name, bool holdActivation = false);
const std::string& GetCurrent();
// Raised with the new scene's name after its objects have woken.
Event<const std::string&>& OnLoaded();

// Finds the first active object with that tag. Null if there is none.
SceneObject* FindWithTag(std::string_view tag);
// Finds an object by its path from the scene's top, such as "Board/Hand", even if it is inactive. Null if there is
// none.
SceneObject* Find(std::string_view path);
const std::vector<std::unique_ptr<SceneObject>>& Roots();

// The first component of that type in the current scene, or on objects that were kept from earlier ones.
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

// The window, or a test, calls these when the game gets or loses the focus, and when it goes to the background or comes
// back. Components then get OnFocus or OnPause.
void SetFocus(bool hasFocus);
void SetPaused(bool paused);

} // namespace Scenes
