/*
 * Plays a sound and shows an object, which the callback given to its activation hides again.
 */
#include "matchscreen/widgets/TimesUp.h"

#include "platform/sound/Audio.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(TimesUp)

void TimesUp::ShowTimesUp()
{
    using SceneObjectExtensions::CustomActivate;
    Audio::Post("TIME_RAN_OUT");
    CustomActivate(*m_timesUp, true, 0, [this] { CustomActivate(*m_timesUp, false); });
}
