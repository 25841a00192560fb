/*
 * Makes chosen objects stand out by moving them to a layer that a second camera draws over the
 * darkened match, and later moves them back. `UnDim` starts the brightening and keeps the objects
 * in `m_objectsToUnDim` until `BrightenTime` has passed; then `FinishUnDim` returns them to the
 * board's layer. A new `Dim` in between does that step early. A press of the done button runs the
 * caller's callback and then `UnDim`.
 */
#include "match/popups/Dimmer.h"

#include "effects/screen/CameraEffects.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterEnums.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/shades/OverlayCamera.h"

#include <utility>

REGISTER_COMPONENT(Dimmer)

namespace {

constexpr std::string_view BoardLayer = "_BoardUI";
constexpr float BrightenTime = 0.5f;
constexpr float Darkness = 0.75f;

bool IsBoardInvolved(BoosterTargetMask targets)
{
    using enum BoosterTargetMask;
    if (targets & (EmptyBoardSlot | BoardTile | BoardBonus | BoardBlockers | CreatedTile)) return true;
    // For played tiles the mask alone doesn't decide, since the board may have none at the moment.
    // Without a match or a board they don't count.
    const GameFlow* match = GameFlow::Instance();
    return (targets & PlayedTiles) && match && match->HasGameBoard() &&
           !match->GetGameBoard().FindPlayedTiles().empty();
}

} // namespace

void Dimmer::Dim(const Camera& camera, float duration, Objects maskedObjects, std::string_view infoMessageText,
                 BoosterTargetMask targetMask, std::string_view doneButtonTitle, CompletionCallback onDoneButtonPressed)
{
    // This also stops the timer of that earlier brightening, which would otherwise switch off the
    // UI of the new dimming. It has to come before the layers are set below, or an object that is
    // masked again would end up in the board's layer.
    FinishUnDim(); // objects of an earlier dimming may still lie in the bright layer
    currentMaskedObjects = std::move(maskedObjects);
    PlaceOverlayCamera(*m_camera, camera, m_layer); // draws the bright objects over the dark match
    m_dimmerUI->SetActive(true);                    // before the message, which animates only on an active object
    ShowDoneButton(doneButtonTitle, std::move(onDoneButtonPressed));
    ShowMessage(infoMessageText, targetMask);

    for (const Ref<SceneObject>& object : currentMaskedObjects) // these stay bright
        if (object) object->SetLayerOfTree(MaskedLayer);
    CameraEffects* effects = CameraEffects::Main();
    // A call while the screen is dark already changes the objects and texts but doesn't fade
    // again, so its `duration` has no effect.
    if (!visible && effects) {
        visible = true;
        effects->DarkenScreen(/*fadeIn=*/true, Darkness, duration);
    }
}

void Dimmer::ShowDoneButton(std::string_view title, CompletionCallback onPressed)
{
    m_closeCallback = std::move(onPressed);
    // Removing the handler first keeps a second `Dim` from registering it twice.
    m_button->OnClick.Remove(this, &Dimmer::OnClose);
    m_closeButton->SetActive(!title.empty());
    if (title.empty()) return;
    m_button->OnClick.Add(this, &Dimmer::OnClose);
    m_buttonTitle->SetText(ToUpperCase(title));
}

void Dimmer::ShowMessage(std::string_view text, BoosterTargetMask targetMask)
{
    if (text.empty()) return SceneObjectExtensions::CustomActivate(*m_InfoMessage, false);
    m_InfoMessage->GetTransform().SetLocalPosition(IsBoardInvolved(targetMask) ? m_upperInfoPosition
                                                                               : m_middleInfoPostion);
    m_InfoMessageText->SetText(ToUpperCase(text));
    SceneObjectExtensions::CustomActivate(*m_InfoMessage, true);
}

void Dimmer::OnClose()
{
    Debug::Log("OnClose");
    m_button->OnClick.Remove(this, &Dimmer::OnClose);
    // The member is emptied before the call, so each `Dim` leads to at most one callback.
    if (const CompletionCallback callback = std::exchange(m_closeCallback, {})) callback();
    UnDim();
}

void Dimmer::UnDim() { UnDim(std::exchange(currentMaskedObjects, {})); }

void Dimmer::UnDim(const Objects& maskedObjects)
{
    SceneObjectExtensions::CustomActivate(*m_InfoMessage, false);
    m_closeButton->SetActive(false);
    CameraEffects* effects = CameraEffects::Main();
    constexpr float Unused = 0.9f; // the intensity counts only while the screen gets darker
    if (std::exchange(visible, false) && effects) effects->DarkenScreen(/*fadeIn=*/false, Unused, BrightenTime);
    // An `UnDim` during the brightening adds to the waiting objects and restarts the time: after
    // calls at 0 and 0.3 seconds, all of them return at about 0.8.
    m_objectsToUnDim.insert(m_objectsToUnDim.end(), maskedObjects.begin(), maskedObjects.end());
    m_brightening.Stop();
    m_brightening = CallLater(BrightenTime, [this] {
        m_InfoMessage->SetActive(false); // after a long frame, the message may still be fading out
        m_dimmerUI->SetActive(false);
        FinishUnDim();
    });
}

void Dimmer::FinishUnDim()
{
    m_brightening.Stop();
    OnlyUnDimObjects(std::exchange(m_objectsToUnDim, {}));
}

// Returns the objects to the board's layer: from now on they are as bright or dark as the board.
void Dimmer::OnlyUnDimObjects(const Objects& maskedObjects)
{
    // An object that has been moved to some other layer meanwhile stays there.
    for (const Ref<SceneObject>& object : maskedObjects)
        if (object && object->GetLayer() == MaskedLayer) object->SetLayerOfTree(BoardLayer);
}
