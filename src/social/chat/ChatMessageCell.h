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

// A row of a chat: a player's message in a bubble, the time of the next messages, or a message by the game.
class ChatMessageCell : public Component {
public:
    // If the message is new, its bubble grows. Also marks the message as no longer new.
    void SetupMessage(TWChatMessage& message, const std::shared_ptr<TarnwickUser>& sender);
    void SetupTimestampCell(const TWChatMessage& message);
    // `chatPartner` is the friend whom the player chats with: the game's text may name them.
    void SetupGameCell(const TWChatMessage& message, const TarnwickUser& chatPartner);

    const TWChatMessage& GetTwChatMessage() const { return m_chatMessage; }
    float GetHeight() const { return m_height; }

    static std::string GetTimestampMessage(const TWChatMessage& message);
    // Turns the result of a match, such as "score_board,4711,186,171", into a text for the player. The text is empty if
    // `message` isn't a result.
    static std::string GetModifiedStatusMessage(std::string_view message, const std::string& friendName);

private:
    void ScaleBackground();
    void CenterMessageInBackground();
    void PlaceAtLowerEdge(Transform& part, float distance);
    void AnimateIn();

    Ref<TextMesh> m_message;
    float m_paddingY = 50; // of the bubble, above and below together
    float m_paddingX = 50; // of the bubble, left and right together
    float m_maxWidthOfMessage = 400;
    float m_bottomPaddingTip = 10;   // from the bubble's lower edge up to its tip
    float m_bottomPaddingImage = 36; // from the bubble's lower edge up to the sender's picture

    // Each template has only the parts that its kind of row needs.
    Ref<Transform> m_bubble; // the parent of background, tip and text
    Ref<SlicedSprite> m_background;
    Ref<ProfileImage> m_profileImage;
    Ref<Sprite> m_backgroundTip;
    Ref<Sprite> m_icon; // of a message by the game

    float m_height = 0;
    TWChatMessage m_chatMessage;
    PUBLISH(ChatMessageCell, Component, m_message, m_paddingY, m_paddingX, m_maxWidthOfMessage, m_bottomPaddingTip,
            m_bottomPaddingImage, m_bubble, m_background, m_profileImage, m_backgroundTip, m_icon)
};
