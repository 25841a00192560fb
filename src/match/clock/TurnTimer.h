#pragma once

#include "platform/drawing/Texture.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <cstdint>
#include <memory>
#include <optional>

class ParticleSystem;
class Sprite;
class TextureBlendFader;
class TimerMesh;
class TimesUp;

// The clock of the current turn. It shows the time until the end that the match's state gives, by the room's clock, so
// that both devices show the same. When the time is over, the clock ends the turn of the player or the bot on this
// device. A live opponent's turn is ended by the room.
class TurnTimer : public Component {
public:
    enum class TimerColor : int32_t { Green = 0, Yellow = 1, Red = 2, Blue = 3 };

    Event<> OnTimerTurnedRed;

    // Starts the clock of the turn that the match's state describes, with `duration` seconds at most.
    void EnableCountdown(float duration);
    // Stops the clock at the end of a turn, and shows the bar at rest.
    void DisableCountdown();
    // Stops the clock in the middle of a turn, which then has no time limit.
    void DisableTimer();

    float GetCountDown() const { return static_cast<float>(GetTimeLeft()) / 1000; } // seconds
    int64_t GetTimeLeft() const;                                                    // milliseconds
    bool IsCountDownRunning() const { return m_isEnabled && GetCountDown() > 0; }
    // Both are times of the room's clock, in milliseconds.
    int64_t GetStartTime() const { return currentTurnWillStartAtTick + m_startTimeOffset; }
    int64_t GetEndTime() const { return currentTurnWillEndAtTick + m_endTimeOffset; }

    // ---- what boosters and bots do to the clock; in seconds ----

    // Stops the clock for that long, and shows it frozen.
    void FreezeTime(float seconds);
    // The milliseconds for which the clock is still frozen.
    int64_t GetFreezeDuration() const { return m_freezeDuration; }
    // Stops the clock for that long without showing it frozen. Unlike a freeze, a pause also lasts while the device
    // sleeps.
    void PauseTime(float seconds);
    // Adds seconds at once, even beyond the room's end of the turn.
    void AddTime(float seconds);
    // After the delay, adds seconds, although the name says otherwise: a negative number removes time. The turn never
    // gets longer than the room allows.
    void RemoveTimeWithDelay(float seconds, float delay);
    // Whether the turn ends when the time is over. In a match against a person it always does.
    void SetCanRunOutOfTime(bool canRunOut) { m_canRunOutOfTime = canRunOut; }

    TimerMesh& GetTimerMesh() const { return *m_timerProgressBar; }

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    // Moves the turn's start and end together. If they move by the time that has passed, the clock stands still.
    void ShiftStartAndEnd(int64_t milliseconds);
    void ShowTimeLeft();
    void UpdateColor(float secondsLeft);
    void ShowWarnings(float secondsLeft);
    void RunOutOfTime();

    void SetColor(TimerColor color);
    void ChangeSprite();
    void SetGlow(bool enable);
    void DeactivateEffects();

    Ref<TimerMesh> m_timerProgressBar;
    Ref<TextureBlendFader> m_fader;
    Ref<Sprite> m_glowSprite;
    Ref<ParticleSystem> m_glowParticles;
    Ref<SceneObject> m_warningGlow;
    Ref<SceneObject> m_flame; // burns while the local player's time runs
    Ref<SceneObject> m_frost;
    std::shared_ptr<const Texture> m_greenTexture, m_yellowTexture, m_redTexture, m_blueTexture, m_disabledTexture;
    // The next four are numbers of seconds left in the turn.
    float m_turnYellow = 30;
    float m_turnRed = 20;
    float m_warningFlash = 10;         // from then on the bar glows and is heard
    float m_warningVinjetteTime = 4;   // from then on the edges of the local player's screen glow, too
    int64_t m_maxStartOffset = 10'000; // milliseconds; how late the clock may start and still show a full bar
    Ref<TimesUp> m_timesUpPopup;
    Ref<SceneObject> m_warningVinjette;

    bool m_isEnabled = false;
    bool m_glow = false;
    bool m_canRunOutOfTime = false;
    TimerColor m_colorState = TimerColor::Green;
    int64_t currentTurnWillStartAtTick = 0; // from the match's state, in milliseconds of the room's clock
    int64_t currentTurnWillEndAtTick = 0;
    int64_t m_startTimeOffset = 0; // by which this device moves the turn's start and end
    int64_t m_endTimeOffset = 0;
    int64_t m_freezeDuration = 0;
    int64_t m_pauseDuration = 0;
    std::optional<int64_t> m_deltaRoomTimestamp; // the room's time in the previous frame
    PUBLISH(TurnTimer, Component, m_timerProgressBar, m_fader, m_glowSprite, m_glowParticles, m_warningGlow, m_flame,
            m_frost, m_greenTexture, m_yellowTexture, m_redTexture, m_blueTexture, m_disabledTexture, m_turnYellow,
            m_turnRed, m_warningFlash, m_warningVinjetteTime, m_maxStartOffset, m_timesUpPopup, m_warningVinjette)
};
