#pragma once

#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

#include <string_view>

class TextMesh;

// Briefly tells the player why the match refuses an action.
class FeedbackMessage : public Singleton<FeedbackMessage> {
public:
    enum class FeedbackType { Error = 0, Info = 1 };
    enum class MessagePosition { Middle = 0, Top = 1 };

    // By the text's key; a {0} in it breaks the line. While one shows, or the player's turn is announced, others are
    // ignored.
    void ShowFeedbackMessage(std::string_view key, FeedbackType type, MessagePosition position);

protected:
    void OnStart() override;

private:
    void Hide();

    Ref<SceneObject> m_errorAnim;
    Ref<TextMesh> m_titleError;
    Ref<SceneObject> m_infoAnim;
    Ref<TextMesh> m_titleInfo;
    float m_visibleFor = 1;
    Vector3 m_upperInfoPosition{0, 550, 127};
    Vector3 m_middleInfoPostion{0, 0, 127};

    bool m_errorMessageVisible = false;
    bool m_isTurnAnnounced = false;
    RunningSequence m_end;
    Ref<SceneObject> m_Anim; // the one in use
    PUBLISH(FeedbackMessage, Singleton<FeedbackMessage>, m_errorAnim, m_titleError, m_infoAnim, m_titleInfo,
            m_visibleFor, m_upperInfoPosition, m_middleInfoPostion)
};
