/*
 * Fills one inbox message from its configuration: title and text in the player's language, the
 * date, and a background of fitting height. SetupMessage keeps a fixed order, because
 * ScaleBackground measures the texts and checks whether ShowDate has left the date visible. The
 * height stored at the end is what InboxView uses to stack the messages.
 */
#include "social/inbox/InboxMessage.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "platform/text/Text.h"
#include "services/settings/InboxConfigMethods.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(InboxMessage)

LocalizedMessage InboxMessage::GetMessage(const InboxMessageConfig& config)
{
    const std::string language(EnumeratorName(LanguageSelection::GetAppLanguage()));
    const auto found = std::ranges::find(config.translations, language, &LocalizedMessage::language);
    // A translation is taken as a whole. If it has no title, the title stays empty and isn't
    // filled from the default text.
    if (found != config.translations.end()) return *found;
    return {.message = config.message, .title = config.title};
}

void InboxMessage::SetupMessage(const InboxMessageConfig& config)
{
    const LocalizedMessage message = GetMessage(config);
    m_title->SetText(ToUpperCase(message.title.value_or("")));
    m_description->SetText(message.message.value_or(""));
    ShowDate(config);
    ScaleBackground(config);
}

void InboxMessage::ShowDate(const InboxMessageConfig& config)
{
    m_daysFromNow->GetObject().SetActive(!config.hideDate && config.date);
    if (!config.date) return;
    const std::optional<int64_t> date = ReadDate(*config.date);
    if (!date) {
        Debug::LogWarning("Unable to convert '" + *config.date + "' to a date.");
        return m_daysFromNow->GetObject().SetActive(false);
    }
    const std::string language(EnumeratorName(LanguageSelection::GetAppLanguage()));
    // The developers give a date without a time zone, so it is compared with the player's local date.
    const auto day = [&](int64_t time) { return FormatDate(time, "yyyyMMdd", language); };
    // At 23:00 UTC on 4 May, a player two hours ahead of UTC already has 5 May, so a message dated
    // 5 May shows as today's.
    m_daysFromNow->SetText(day(*date) == day(Time::UtcNow() + Time::LocalOffset())
                               ? Text("ui.today")
                               : FormatDate(*date, "EEE MMM d", language));
}

void InboxMessage::ScaleBackground(const InboxMessageConfig& config)
{
    const float title = m_title->GetEstimatedBounds().Height();
    // With a title of 40, a description of 100 and the padding of 50, the background is 190 high.
    // A picture of 200 makes it 390, and a visible date of 20 raises only m_height, to 410.
    float height = title + m_description->GetEstimatedBounds().Height() + padding;
    if (config.useImage && m_image) height += m_image->GetDimensions().y;
    m_background->SetDimensions({m_background->GetDimensions().x, height});
    // A message with a date leaves more room below its background.
    m_height = height + (m_daysFromNow->GetObject().IsActiveSelf() ? m_daysFromNow->GetEstimatedBounds().Height() : 0);
}
