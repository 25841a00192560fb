#pragma once

#include "match/popups/MatchPopup.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Event.h"
#include "platform/objects/WorldValue.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class ClickableItem;
class EmotePicker;
class EndState;
class FullScreenBlur;
class LoadMainScene;
class Reward;
class TextMesh;
class TutorialProfileImage;
class WinLoseScore;
enum class PlayerEndGameStatusProto : int8_t;
struct EndStateForPlayer;
struct TarnwickUser;

namespace OstrelRTP {
class RtpLifeCycleHandler;
}

// The last screen of a match: shows the result and the player's rewards over the blurred board. A tap opens the menus.
class GameOverPopup : public MatchPopup {
public:
    // Raised 2 seconds after the result of a match against a bot is shown.
    static Event<>& OnGameOverTriggerBotEmotes() { return s_onTriggerBotEmotes.Get(); }

    // Called once a match. Also records the match, such as in the tournament and in the list of recent opponents.
    void ShowPopup(const EndState* endState) override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    // How the result is shown. If there is a text, it replaces the scores.
    struct Outcome {
        std::string text;
        const char* log; // written to the log
        const char* sound;
        const Ref<SceneObject>& effect; // a template
    };

    const EndStateForPlayer& LocalState() const;
    const EndStateForPlayer& OpponentState() const;
    bool IsVictory() const;
    bool HasResignedOrLeft() const;
    // Skipping the tutorial counts as resigning, but is not presented as a defeat.
    bool HasSkippedTutorial() const;
    // Returns an empty user if the opponent isn't known.
    static TarnwickUser GetOpponent();

    // ---- GameOverPopup.cpp: the screen ----

    void ShowBackground();
    Sequence BlurBoard();
    void MoveEmoteDisplays() const;
    Outcome GetOutcome() const;
    void ShowOutcome(const Outcome& outcome);
    void ShowEmoteButton();
    void ShowRewards();
    void ShowReward(Reward& reward, float delay);
    void OnAnimationEnded() { --m_animationsPlaying; }
    bool MayClose() const { return m_canClose || m_animationsPlaying == 0; }
    void HideOverlay(); // leaves the match for the menus if `MayClose`
    Sequence Leave(bool withAd);
    void OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle);

    // ---- GameOverPopupRecords.cpp: what the match changes in the player's records ----

    void RecordMatch();
    void UpdateTutorialProgress();
    void AddRecentOpponent() const;
    void SendResultToFriend() const;
    void CountTournamentMatch() const;

    Ref<ClickableItem> m_background; // closes the screen when it is tapped
    Ref<FullScreenBlur> m_backgroundBlur;
    std::shared_ptr<const Material> m_victoryBackgroundColorize;
    std::shared_ptr<const Material> m_defeatBackgroundColorize;
    Ref<WinLoseScore> m_score;
    float m_scoreDelay = 0; // all delays are in seconds
    std::vector<Ref<Reward>> m_rewards;
    std::vector<Ref<Transform>> m_rewardSlots; // where the shown rewards go, from the first to the last
    float m_rewardDelay = 1.25f;
    float m_rewardInstanceDelay = 0.25f; // from one reward to the next
    Ref<SceneObject> m_rewardHeader;

    // Templates.
    Ref<SceneObject> m_wonEffect;
    Ref<SceneObject> m_lostEffect;
    Ref<SceneObject> m_drawEffect;
    Ref<SceneObject> m_goodbyeEffect; // the guide's farewell to a player who skips the tutorial

    Ref<Transform> m_effectSpawnTransform; // the parent of the effect
    float m_effectDelay = 0.75f;
    float m_blurDelay = 0.75f;
    Ref<TextMesh> m_playerResignedText; // who has resigned or left; otherwise hidden
    Ref<SceneObject> m_tapToContinueText;
    Ref<TutorialProfileImage> m_tutorialProfileImage;
    Ref<EmotePicker> m_emotesLocalPlayer; // the emote button
    Ref<SceneObject> m_spinner;           // shown while the menus are still loading
    // Where the players' speech bubbles appear above this screen.
    Ref<Transform> m_localSpeech;
    Ref<Transform> m_opponentSpeech;

    Ref<LoadMainScene> m_loadScene;
    std::shared_ptr<const EndState> m_endState;
    bool m_isTutorial = false;
    bool m_canClose = false; // set after a while, even if something is still appearing
    bool m_didClose = false;
    int m_animationsPlaying = 0; // parts of the screen that are still appearing
    size_t m_shownRewards = 0;   // also the index of the next free slot
    static inline const WorldValue<Event<>> s_onTriggerBotEmotes;
    PUBLISH(GameOverPopup, MatchPopup, m_background, m_backgroundBlur, m_victoryBackgroundColorize,
            m_defeatBackgroundColorize, m_score, m_scoreDelay, m_rewards, m_rewardSlots, m_rewardDelay,
            m_rewardInstanceDelay, m_rewardHeader, m_wonEffect, m_lostEffect, m_drawEffect, m_goodbyeEffect,
            m_effectSpawnTransform, m_effectDelay, m_blurDelay, m_playerResignedText, m_tapToContinueText,
            m_tutorialProfileImage, m_emotesLocalPlayer, m_spinner, m_localSpeech, m_opponentSpeech)
};
