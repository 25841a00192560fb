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

    // Lifts the objects above the tint, as `camera` shows them. With `closeWithShade` a tap beside them closes it, once
    // `closableAfterTime` seconds have passed.
    void Dim(const Camera& camera, float duration, Objects maskedObjects, bool closeWithShade, int closableAfterTime,
             CompletionCallback onCloseCallback);
    // Without `runColorizeEffect` the tint stays, for a caller that hands it on.
    void UnDim(bool runColorizeEffect);
    bool IsShown() const { return m_dimmerUI->IsActive(); }
    // If a tap beside the objects closes it, the back key does, too. Returns false if the key is left to others.
    bool TakeBackKey();

private:
    Sequence MakeClosableAfter(int afterSeconds);
    void StopListening();
    void OnClose();
    void RestoreLayers();

    Ref<Camera> m_camera;
    std::vector<std::string> m_layer{"_MaskedUI"}; // what the camera draws
    Ref<SceneObject> m_dimmerUI;
    Ref<ClickableItem> m_uiItem; // the shade
    bool m_closeWithShade = false;
    Objects currentMaskedObjects;
    std::vector<std::string> m_previousLayers;
    CompletionCallback m_closeCallback;
    RunningSequence m_closing;
    PUBLISH(DimmerMenu, Singleton<DimmerMenu>, m_camera, m_layer, m_dimmerUI, m_uiItem)
};
