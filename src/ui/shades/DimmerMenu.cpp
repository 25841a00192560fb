/*
 * Darkens the screen with a tint while chosen objects are moved to a layer that a second camera
 * draws on top. `Dim` records the objects' layers before it changes them, and `UnDim` puts them
 * back. A tap on the shade and the back key both end in `OnClose`, which runs the callback and
 * then calls `UnDim`; a direct call of `UnDim` leaves the callback out.
 */
#include "ui/shades/DimmerMenu.h"

#include "effects/screen/CameraEffects.h"
#include "platform/drawing/Camera.h"
#include "platform/log/Debug.h"
#include "platform/touch/ClickableItem.h"
#include "ui/shades/OverlayCamera.h"

#include <utility>

REGISTER_COMPONENT(DimmerMenu)

namespace {

constexpr float TintIntensity = 0.9f;
constexpr float FadeOutSeconds = 0.5f;

} // namespace

// `maskedObjects` stay bright: the dimmer's own camera draws their layer over the tint.
void DimmerMenu::Dim(const Camera& camera, float duration, Objects maskedObjects, bool closeWithShade,
                     int closableAfterTime, CompletionCallback onCloseCallback)
{
    RestoreLayers(); // in case `UnDim` wasn't called since the last time
    currentMaskedObjects = std::move(maskedObjects);
    // A null object gets an entry too, so that both lists keep the same indices for
    // `RestoreLayers`.
    for (const Ref<SceneObject>& object : currentMaskedObjects)
        m_previousLayers.push_back(object ? object->GetLayer() : std::string());
    PlaceOverlayCamera(*m_camera, camera, m_layer);

    m_closeCallback = std::move(onCloseCallback);
    m_closeWithShade = closeWithShade;
    // Drops the delay and the click listener of an earlier `Dim`, so that the shade can't close
    // this one too soon.
    StopListening();
    if (closeWithShade) m_closableDelay = StartSequence(MakeClosableAfter(closableAfterTime));

    for (const Ref<SceneObject>& object : currentMaskedObjects)
        if (object) object->SetLayerOfTree(MaskedLayer);
    if (CameraEffects* effects = CameraEffects::Main())
        effects->ColorizeScreen(/*fadeIn=*/true, TintIntensity, duration);
    m_dimmerUI->SetActive(true);
}

Sequence DimmerMenu::MakeClosableAfter(int afterSeconds)
{
    co_await Seconds(afterSeconds);
    m_uiItem->OnClick.Add(this, &DimmerMenu::OnClose);
}

bool DimmerMenu::HandleBackKey()
{
    if (!IsShown() || !m_closeWithShade) return false;
    // During the delay the key is used up without effect, so it doesn't reach anything behind the
    // shade.
    if (!m_closableDelay.IsRunning()) OnClose();
    return true;
}

void DimmerMenu::StopListening()
{
    m_closableDelay.Stop();
    if (m_uiItem) m_uiItem->OnClick.Remove(this, &DimmerMenu::OnClose);
}

void DimmerMenu::OnClose()
{
    if (!m_closeWithShade) return;
    Debug::Log("OnClose");
    StopListening();
    // The member is emptied before the call, so a callback runs at most once for each `Dim`.
    if (const CompletionCallback callback = std::exchange(m_closeCallback, {})) callback();
    UnDim(/*runColorizeEffect=*/true); // also removes the tint
}

void DimmerMenu::UnDim(bool runColorizeEffect)
{
    StopListening();
    CameraEffects* effects = CameraEffects::Main();
    // Without `runColorizeEffect`, the tint stays.
    if (runColorizeEffect && effects) effects->ColorizeScreen(/*fadeIn=*/false, TintIntensity, FadeOutSeconds);
    m_dimmerUI->SetActive(false);
    RestoreLayers();
}

void DimmerMenu::RestoreLayers()
{
    // Both lists are emptied together, which makes a second call without a new `Dim` do nothing.
    const Objects objects = std::exchange(currentMaskedObjects, {});
    const std::vector<std::string> layers = std::exchange(m_previousLayers, {});
    for (size_t i = 0; i < objects.size(); ++i)
        if (objects[i] && objects[i]->GetLayer() == MaskedLayer) // otherwise a popup has moved it to another layer
            objects[i]->SetLayerOfTree(layers[i]);
}
