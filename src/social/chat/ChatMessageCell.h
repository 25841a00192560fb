#pragma once

#include "platform/objects/Component.h"
#include "social/chat/TWChatMessage.h"

#include <memory>
#include <string>

class ProfileImage;
class SceneObject;
class SlicedSprite;
class Sprite;
class TextMesh;
struct TarnwickUser;

// A row of a chat: a bubble, a time, or what the game has to say.
class ChatMessageCell : public Component {
public:
    void SetupMessage(TWChatMessage& message, const std::shared_ptr<TarnwickUser>& sender);
    void SetupTimestampCell(const TWChatMessage& message);
    void SetupGameCell(const TWChatMessage& message, const TarnwickUser& user);

    const TWChatMessage& GetTwChatMessage() const { return m_chatMessage; }
    float GetHeight() const { return m_height; }

    static std::string GetTimestampMessage(const TWChatMessage& message);
    // The text for a line such as "score_board,4711,186,171"; empty if `message` isn't one.
    static std::string GetModifiedStatusMessage(std::string_view message, const std::string& friendName);

private:
    void ScaleBackground();
    void CenterMessageInBackground();
    void PlaceAtLowerEdge(Transform& part, float above);
    void AnimateIn();

    Ref<TextMesh> m_message;
    float m_paddingY = 50; // of the bubble, both sides together
    float m_paddingX = 50;
    float m_maxWidthOfMessage = 400;
    float m_bottomPaddingTip = 10;
    float m_bottomPaddingImage = 36;
    Ref<Transform> m_bubble; // background, tip and text; these may be missing, too
    Ref<SlicedSprite> m_background;
    Ref<ProfileImage> m_profileImage;
    Ref<Sprite> m_backgroundTip;
    Ref<Sprite> m_icon; // before what the game says
    float m_height = 0;
    TWChatMessage m_chatMessage;
    PUBLISH(ChatMessageCell, Component, m_message, m_paddingY, m_paddingX, m_maxWidthOfMessage, m_bottomPaddingTip,
            m_bottomPaddingImage, m_bubble, m_background, m_profileImage, m_backgroundTip, m_icon)
};
