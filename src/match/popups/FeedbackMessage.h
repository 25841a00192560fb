#pragma once

#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

#include <string_view>

class TextMesh;

// Shows a short message, which tells the player why an action isn't possible.
class FeedbackMessage : public Singleton<FeedbackMessage> {
public:
    enum class FeedbackType { Error = 0, Info = 1 };
    enum class MessagePosition { Middle = 0, Top = 1 };

    // Shows the text with this key; a {0} in the text becomes a line break. Does nothing while another message is
    // shown, or while the player's turn is being announced.
    void ShowFeedbackMessage(std::string_view key, FeedbackType type, MessagePosition position);

protected:
    void OnStart() override;

private:
    void Hide();

    Ref<SceneObject> m_errorAnim;
    Ref<TextMesh> m_titleError;
    Ref<SceneObject> m_infoAnim;
    Ref<TextMesh> m_titleInfo;
    float m_visibleFor = 1; // seconds
    Vector3 m_upperInfoPosition{0, 550, 127};
    Vector3 m_middleInfoPostion{0, 0, 127};

    bool m_errorMessageVisible = false; // also set for an info
    bool m_isTurnAnnounced = false;     // the banner "Your turn" is shown
    RunningSequence m_hidingLater;
    Ref<SceneObject> m_Anim; // `m_errorAnim` or `m_infoAnim`, whichever is shown
    PUBLISH(FeedbackMessage, Singleton<FeedbackMessage>, m_errorAnim, m_titleError, m_infoAnim, m_titleInfo,
            m_visibleFor, m_upperInfoPosition, m_middleInfoPostion)
};
