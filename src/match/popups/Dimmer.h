#pragma once

#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

enum class BoosterTargetMask : int32_t;
class Camera;
class ClickableItem;
class TextMesh;

// Darkens the match except for some objects that the player should look at: for the tutorial, and for a booster that
// asks for a target.
class Dimmer : public Singleton<Dimmer> {
public:
    using CompletionCallback = std::function<void()>;
    using Objects = std::vector<Ref<SceneObject>>;

    // Darkens everything but `maskedObjects`. These stay where `camera` draws them. The two texts are in the player's
    // language: an empty title leaves out the done button, an empty message leaves out the message. `targetMask` has
    // the kinds of booster targets that the player may choose: if some lie on the board, the message is placed above
    // it.
    void Dim(const Camera& camera, float duration, Objects maskedObjects, std::string_view infoMessageText,
             BoosterTargetMask targetMask, std::string_view doneButtonTitle, CompletionCallback onDoneButtonPressed);
    // Ends the darkness. The masked objects return to their layer once the rest of the match is as bright as they are.
    void UnDim();
    // Does the same with these objects instead of those that `Dim` got.
    void UnDim(const Objects& maskedObjects);
    // Makes these objects as dark as the rest of the match, although the name says the opposite.
    void OnlyUnDimObjects(const Objects& maskedObjects);
    bool IsVisible() const { return visible; }

private:
    void ShowDoneButton(std::string_view title, CompletionCallback onPressed);
    void ShowMessage(std::string_view text, BoosterTargetMask targetMask);
    void OnClose();
    void FinishUnDim();

    Ref<Camera> m_camera;
    Ref<SceneObject> m_dimmerUI;
    std::vector<std::string> m_layer{"_MaskedUI"}; // the layers that `m_camera` draws
    Ref<SceneObject> m_closeButton;
    Ref<ClickableItem> m_button;
    Ref<TextMesh> m_buttonTitle;
    Ref<SceneObject> m_InfoMessage;
    Ref<TextMesh> m_InfoMessageText;
    Vector3 m_upperInfoPosition{0, 550, 127};
    Vector3 m_middleInfoPostion{0, 0, 127};
    CompletionCallback m_closeCallback;
    Objects currentMaskedObjects;
    Objects m_objectsToUnDim;      // stay in their layer until the rest of the match is as bright
    RunningSequence m_brightening; // ends with `FinishUnDim`
    bool visible = false;
    PUBLISH(Dimmer, Singleton<Dimmer>, m_camera, m_dimmerUI, m_layer, m_closeButton, m_button, m_buttonTitle,
            m_InfoMessage, m_InfoMessageText, m_upperInfoPosition, m_middleInfoPostion)
};
