#include "app/debug/AudioSpamTester.h"

#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(AudioSpamTester)

void AudioSpamTester::OnUpdate()
{
    m_t += Time::Delta(); // the time since the last sound; `m_timer` is that between two sounds
    for (; m_timer > 0 && m_t > m_timer; m_t -= m_timer)
        Audio::Post(m_event, &GetObject());
}
