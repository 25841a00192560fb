#include "match/clock/TurnTimer.h"

#include "effects/TextureBlendFader.h"
#include "match/clock/TimerMesh.h"
#include "match/clock/TimesUp.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/GameState.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/sound/Audio.h"
#include "realtime/room/IRoomHandler.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>

REGISTER_COMPONENT(TurnTimer)

using SceneObjectExtensions::CustomActivate;
using SceneObjectExtensions::IsActivated;

namespace {

constexpr float GlowAlpha = 0.4375f;

int64_t ToMilliseconds(float seconds) { return static_cast<int64_t>(seconds * 1000); }

int64_t RoomTime() { return GameFlow::Instance()->GetRoomConnection().GetCurrentRoomTime(); }

} // namespace

int64_t TurnTimer::GetTimeLeft() const { return GetEndTime() - RoomTime(); }

void TurnTimer::EnableCountdown(float duration)
{
    const GameState& state = GameFlow::Instance()->GetGameState();
    const int64_t now = RoomTime();
    // These "ticks" are milliseconds of the room's clock.
    currentTurnWillEndAtTick = state.m_currentTurnWillEndAtTick;
    currentTurnWillStartAtTick = state.m_currentTurnStatedAtTick;
    // The bar starts full, unless this device is more than `m_maxStartOffset` late.
    m_startTimeOffset = std::min(now - currentTurnWillStartAtTick, m_maxStartOffset);
    // The turn lasts `duration` seconds, but never longer than the room allows.
    m_endTimeOffset = std::min<int64_t>(0, ToMilliseconds(duration) + now - currentTurnWillEndAtTick);
    m_freezeDuration = 0;
    m_pauseDuration = 0;
    m_canRunOutOfTime = true;
    m_isEnabled = true;

    m_glow = true; // makes `SetColor` set the glow anew, whatever it was
    SetColor(TimerColor::Green);
    CustomActivate(*m_warningGlow, false);
}

// For the end of a turn: the bar is then shown at rest.
void TurnTimer::DisableCountdown()
{
    DisableTimer();
    SetColor(TimerColor::Green); // any colour but the frozen one: the bar of a disabled clock is shown at rest
}

// For the middle of a turn, which goes on without a time limit. The bar keeps its colour.
void TurnTimer::DisableTimer()
{
    m_isEnabled = false;
    m_flame->SetActive(false);
    SetGlow(false);
    DeactivateEffects();
}

void TurnTimer::FreezeTime(float seconds) { m_freezeDuration += ToMilliseconds(seconds); }

void TurnTimer::PauseTime(float seconds) { m_pauseDuration += ToMilliseconds(seconds); }

void TurnTimer::AddTime(float seconds) { m_endTimeOffset += ToMilliseconds(seconds); }

// In spite of its name, a positive number adds time: the turn's start and end move by `seconds`.
void TurnTimer::RemoveTimeWithDelay(float seconds, float delay)
{
    CallLater(delay, [this, seconds] {
        ShiftStartAndEnd(ToMilliseconds(seconds));
        m_endTimeOffset = std::min<int64_t>(m_endTimeOffset, 0); // but never beyond the room's end of the turn
    });
}

void TurnTimer::ShiftStartAndEnd(int64_t milliseconds)
{
    m_startTimeOffset += milliseconds;
    m_endTimeOffset += milliseconds;
}

void TurnTimer::OnUpdate()
{
    if (!m_isEnabled) {
        m_deltaRoomTimestamp.reset();
        return;
    }
    const int64_t now = RoomTime();
    // In spite of its name, `m_deltaRoomTimestamp` is the room's time in the previous frame.
    const int64_t passed = now - m_deltaRoomTimestamp.value_or(now);
    m_deltaRoomTimestamp = now;
    const bool isFrozen = m_freezeDuration > 0, isPaused = !isFrozen && m_pauseDuration > 0;
    // More time than is left of the freeze or pause may have passed if the device was asleep. A freeze ends on time,
    // since the room doesn't wait. A pause lasts until the device wakes, since the tutorial waits for its player.
    if (isFrozen) {
        const int64_t stopped = std::min(passed, m_freezeDuration);
        ShiftStartAndEnd(stopped);
        m_freezeDuration -= stopped;
    } else if (isPaused) {
        ShiftStartAndEnd(passed);
        m_pauseDuration = std::max<int64_t>(m_pauseDuration - passed, 0);
    }
    ShowTimeLeft(); // also while the clock stands still, since the bar may still be growing to its length
    if (isFrozen && m_colorState != TimerColor::Blue) {
        SetColor(TimerColor::Blue); // the frozen bar
        DeactivateEffects();
    }
    if (isFrozen || isPaused) return;
    const float secondsLeft = GetCountDown();
    UpdateColor(secondsLeft);
    ShowWarnings(secondsLeft);
    if (secondsLeft <= 0) RunOutOfTime();
}

void TurnTimer::ShowTimeLeft()
{
    const auto whole = static_cast<float>(GetEndTime() - GetStartTime());
    const float left = whole > 0 ? static_cast<float>(GetTimeLeft()) / whole : 0;
    // `left` is above 1 after time was added.
    m_timerProgressBar->SetValue(std::clamp(left, 0.0f, 1.0f), /*animate=*/true);
}

void TurnTimer::UpdateColor(float secondsLeft)
{
    if (secondsLeft < m_turnYellow && secondsLeft > m_turnRed && m_colorState != TimerColor::Yellow) {
        SetColor(TimerColor::Yellow);
    } else if (secondsLeft < m_turnRed && m_colorState != TimerColor::Red) {
        SetColor(TimerColor::Red);
        OnTimerTurnedRed();
    } else if (secondsLeft > m_turnYellow && m_colorState != TimerColor::Green) {
        SetColor(TimerColor::Green);
    }
}

void TurnTimer::ShowWarnings(float secondsLeft)
{
    // No warning once the time is over: the room may end the turn of a live opponent much later.
    const bool warning = secondsLeft > 0 && secondsLeft < m_warningFlash;
    if (warning != IsActivated(*m_warningGlow)) {
        CustomActivate(*m_warningGlow, warning);
        Audio::Post(warning ? "RUNNING_OUT_OF_TIME" : "STOP_RUNNING_OUT_OF_TIME");
    }
    // The vignette lets the edges of the screen glow.
    const bool vinjette = secondsLeft < m_warningVinjetteTime && GameFlow::Instance()->IsLocalPlayersTurn();
    if (vinjette != IsActivated(*m_warningVinjette)) CustomActivate(*m_warningVinjette, vinjette);
}

void TurnTimer::RunOutOfTime()
{
    GameFlow& match = *GameFlow::Instance();
    // A bot's script may let the turn go on when its time is over, as the tutorial does.
    if (match.IsGameAgainstAI() && !m_canRunOutOfTime) return;
    if (!match.IsLocalPlayersTurn()) {
        // `SubmitLocalPlayer` also submits the bot, which this device plays. Further calls do nothing.
        if (match.IsGameAgainstAI())
            match.SubmitLocalPlayer(match.GetOpponentPlayer().GetUserId(), /*timeRanOut=*/true);
        return;
    }
    match.SubmitLocalPlayer(match.GetLocalPlayer().GetUserId(), /*timeRanOut=*/true);
    m_timesUpPopup->ShowTimesUp();
    DisableCountdown();
}

void TurnTimer::SetColor(TimerColor color)
{
    m_colorState = color;
    ChangeSprite();
}

// Stops the warning sound, since the player may leave the match in the last seconds of a turn.
void TurnTimer::OnDestroy() { Audio::Post("STOP_RUNNING_OUT_OF_TIME"); }

// Between turns and in the opponent's turn the bar is shown at rest, unless it is frozen.
void TurnTimer::ChangeSprite()
{
    const bool frozen = m_colorState == TimerColor::Blue;
    const bool isAtRest = !frozen && !(m_isEnabled && GameFlow::Instance()->IsLocalPlayersTurn());
    m_frost->SetActive(frozen);
    m_flame->SetActive(!frozen && !isAtRest);
    if (isAtRest) {
        m_fader->FadeToTexture(m_disabledTexture, /*duration=*/0.75f);
        SetGlow(false);
        return;
    }
    switch (m_colorState) {
    case TimerColor::Green:
        m_fader->FadeToTexture(m_greenTexture, /*duration=*/0.5f);
        break;
    case TimerColor::Yellow:
        m_fader->FadeToTexture(m_yellowTexture, /*duration=*/0.75f);
        break;
    case TimerColor::Red:
        m_fader->FadeToTexture(m_redTexture, /*duration=*/0.75f);
        break;
    case TimerColor::Blue:
        m_fader->FadeToTexture(m_blueTexture, /*duration=*/0.25f);
        break;
    }
    SetGlow(m_colorState == TimerColor::Green || m_colorState == TimerColor::Yellow);
}

void TurnTimer::SetGlow(bool enable)
{
    if (!enable && !m_glow) return;
    m_glow = enable;
    KillTweens(*m_glowSprite);
    ColorTo(*m_glowSprite, Color{1, 1, 1, enable ? GlowAlpha : 0}, 0.5f);
    if (enable)
        m_glowParticles->Play();
    else
        m_glowParticles->Stop();
}

void TurnTimer::DeactivateEffects()
{
    for (const Ref<SceneObject>& warning : {m_warningGlow, m_warningVinjette})
        if (IsActivated(*warning)) CustomActivate(*warning, false);
    Audio::Post("STOP_RUNNING_OUT_OF_TIME");
}
