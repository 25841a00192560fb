/*
 * Hands the banner to `PopupManager`, which must exist, and posts the sound event.
 */
#include "match/clock/TimesUp.h"

#include "match/popups/PopupManager.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(TimesUp)

void TimesUp::ShowTimesUp()
{
    PopupManager::Instance()->ShowBanner(*m_timesUp);
    Audio::Post("TIME_RAN_OUT");
}
