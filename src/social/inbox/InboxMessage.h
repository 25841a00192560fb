#pragma once

#include "platform/objects/Component.h"
#include "services/settings/LocalizedMessage.h"

class SlicedSprite;
class TextMesh;
struct InboxMessageConfig;

// Shows one message of the inbox.
class InboxMessage : public Component {
public:
    void SetupMessage(const InboxMessageConfig& config);
    float GetHeight() const { return m_height; }

    // Returns the text in the player's language or, if there is no such translation, the default text.
    static LocalizedMessage GetMessage(const InboxMessageConfig& config);

private:
    void ShowDate(const InboxMessageConfig& config);
    void ScaleBackground(const InboxMessageConfig& config);

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_description;
    Ref<TextMesh> m_daysFromNow; // the message's date
    Ref<SlicedSprite> m_image;   // only in the template of messages with a picture
    Ref<SlicedSprite> m_background;
    float padding = 50; // of the background, above and below the texts together
    float m_height = 0;
    PUBLISH(InboxMessage, Component, m_title, m_description, m_daysFromNow, m_image, m_background, padding)
};
