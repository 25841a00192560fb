#pragma once

#include "platform/objects/SceneObject.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <string>
#include <vector>

class Camera;
class ClickableItem;

// Tints the menus, except for some objects that the player should look at.
class DimmerMenu : public Singleton<DimmerMenu> {
public:
    using CompletionCallback = std::function<void()>;
    using Objects = std::vector<Ref<SceneObject>>;

    // Tints all that `camera` shows except `maskedObjects`. With `closeWithShade`, a tap beside these objects calls
    // `onCloseCallback` and removes the tint, but only after `closableAfterTime` seconds.
    void Dim(const Camera& camera, float duration, Objects maskedObjects, bool closeWithShade, int closableAfterTime,
             CompletionCallback onCloseCallback);
    // Without `runColorizeEffect` the tint stays, and the caller has to remove it.
    void UnDim(bool runColorizeEffect);
    bool IsShown() const { return m_dimmerUI->IsActive(); }
    // Lets the back key close the dimmer, as a tap beside the objects does. Returns false if the dimmer isn't shown or
    // can't be closed that way: the key is free for others then.
    bool HandleBackKey();

private:
    Sequence MakeClosableAfter(int afterSeconds);
    void StopListening();
    void OnClose();
    void RestoreLayers();

    Ref<Camera> m_camera;                          // draws the objects that stay bright
    std::vector<std::string> m_layer{"_MaskedUI"}; // what `m_camera` draws
    Ref<SceneObject> m_dimmerUI;
    Ref<ClickableItem> m_uiItem; // the shade
    bool m_closeWithShade = false;
    Objects currentMaskedObjects;
    std::vector<std::string> m_previousLayers; // of the masked objects, in the same order
    CompletionCallback m_closeCallback;
    RunningSequence m_closableDelay; // runs while a tap doesn't close the dimmer yet
    PUBLISH(DimmerMenu, Singleton<DimmerMenu>, m_camera, m_layer, m_dimmerUI, m_uiItem)
};
