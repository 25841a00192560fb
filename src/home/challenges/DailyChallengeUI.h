#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <string>
#include <string_view>

class ClickableItem;
class SceneObject;
class SlicedSprite;
class TextMesh;
struct DailyChallengeProgress;
namespace OstrelConnector {
struct CommerceProduct;
}

// An entry in the list of daily challenges: shows the challenge and its progress, its reward once it is completed, or
// the time until the next challenge. A completed challenge stays in the entry until its reward has been granted.
class DailyChallengeUI : public Component {
public:
    // Raised when the next challenge can begin.
    Event<> OnCountDownFinished;
    // Raised just before the reward opens. The reward needs the whole screen, so the list should close.
    Event<> OnClaim;

    // `challengeIndex`: 0 for the daily challenge, 1 for the long one.
    void SetupDailyChallenge(int challengeIndex);

protected:
    void OnStart() override;

private:
    DailyChallengeProgress& Progress() const;
    void ShowChallenge(const DailyChallengeProgress& progress);
    void ShowCountDown();
    Sequence CountDown();
    void GrowBox();
    void ResetBox();
    Sequence Shake();
    static bool IsChallengeFromYesterday(const DailyChallengeProgress& progress);

    void ClaimClicked();
    void StartClaim();
    void OpenReward();
    void OpenRewardBox();
    void OpenRewardPack();
    void OnKeepCardClicked(const OstrelConnector::CommerceProduct& product);

    void RemovedClicked();
    void Remove();

    Ref<TextMesh> m_title;
    Ref<ClickableItem> m_claimUiItem;
    Ref<SceneObject> m_rewardBoxSprite;
    Ref<SceneObject> m_rewardBox3D; // a card pack, shown instead of the box; only for the long challenge
    Ref<TextMesh> m_targetText;
    Ref<SceneObject> m_removeButton; // replaces the challenge by another one
    Ref<ClickableItem> m_removeUIItem;
    Ref<SceneObject> m_challengeContent;
    Ref<TextMesh> m_countdown;
    Ref<SceneObject> m_countdownContent;
    Ref<SlicedSprite> m_progressBar; // full in the template
    Ref<SceneObject> m_runningContent;
    Ref<SceneObject> m_completedContent;

    int m_challengeIndex = 0;
    bool m_claimStarted = false;    // further clicks on the reward are ignored
    RunningSequence m_shake;        // of the box; ends when the list is closed
    float m_fullBar = 0;            // width of the full progress bar; 0 until a challenge is shown
    Vector3 m_boxPosition{0, 0, 0}; // at rest
    Vector3 m_boxScale{1, 1, 1};
    RunningSequence m_countdownRun;
    // Of the claimed challenge whose reward is a card pack, for analytics. Empty if there is none.
    std::string bigChallengeName;
    int32_t playedGamesBigChallege = 0;
    PUBLISH(DailyChallengeUI, Component, m_title, m_claimUiItem, m_rewardBoxSprite, m_rewardBox3D, m_targetText,
            m_removeButton, m_removeUIItem, m_challengeContent, m_countdown, m_countdownContent, m_progressBar,
            m_runningContent, m_completedContent)
};
