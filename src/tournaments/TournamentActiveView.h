#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentReward.h"
#include "tournaments/PrizeRow.h"

#include <map>
#include <memory>
#include <vector>

class ButtonStateDisplay;
class ClickableItem;
class ClipPlayer;
class FixedLayout;
class LayoutController;
class SlicedSprite;
class Sprite;
class TextMesh;
class TournamentOneTimeTooltip;
class TournamentProgressIndicator;

// Shows the player's run in a tournament: the wins on a progress bar, the losses, the prize so far, and what the next
// win adds to it. Some wins also bring a one-time reward, which each player gets once a year. The panel only raises
// events for what players do; `TournamentView` handles them.
class TournamentActiveView : public Component {
public:
    Event<> OnTournamentPlay;
    Event<SceneObject&> OnTournamentClaim;                            // gets the chest to open
    Event<SceneObject&, TournamentRewards&> OnTournamentClaimOneTime; // gets the chest, too
    Event<> OnBackClicked;                                            // the button
    Event<> OnBackPressed;                                            // the key

    // Shows the run, and ends any animation of it. With `willAnimate`, shows the run as it was before the last match,
    // which the player has `won` or lost: `AnimateView` then animates the change.
    void SetupView(bool willAnimate = false, bool won = false);
    void AnimateView(bool win);
    void ClearView(); // forgets the run

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    static constexpr float NumberScale = 1.3f; // of the number of wins, when it isn't animated

    // ---- TournamentActiveView.cpp: wins, losses, buttons and countdown ----

    void CommerceDetailsReadEvent(); // called when the catalogue of products has come, which the prizes need
    void ShowWins(int32_t wins);
    void EndAnimations();
    void CreateProgressIndicators(int32_t wins);
    void ShowFlamesAndLabel(int32_t wins);
    void CreateOneTimeIndicators();
    void CreateLossesIndicators(int32_t losses);
    void SetupButtons();
    void SetupCountdowm();
    void SetUpColorCodedAssets();
    bool IsOver() const;
    float WinWidth() const;          // of one win on the progress bar
    float XOfWin(int32_t win) const; // from the middle of the progress bar

    // ---- TournamentActiveViewPrizes.cpp: prizes, and claiming them ----

    // With `animateView`, shows the prize without what the last win has added, which `AnimatePrizes` then adds. With
    // `customActivate`, the prizes of the next win appear animated.
    void CreatePrizeStacks(bool animateView, bool customActivate = false);
    void CreateDeltaStacks(int32_t wins, bool customActivate);
    void ShowOneTimeRewards(const TournamentRewards& rewards);
    static std::vector<TournamentDeltaReward> GetDeltaRewardsFromPrizeLists(const TournamentRewards& before,
                                                                            const TournamentRewards& after);
    void SetUpClaimOneTime();
    void OfferClaim();
    void SetClaimObjectsAboveBlocker(bool above);
    void SetClaimButtonAboveBlocker(bool above);
    bool IsOneTimeClaimPending() const;
    void OnCollectClicked();
    void OnTournamentIndicatorClicked(int32_t win, const TournamentRewards& rewards);

    // ---- TournamentActiveViewSequences.cpp: animating the result of a match ----

    Sequence WaitUntilVisible();
    Sequence StartWinAnimation();
    Sequence AnimateLoss();
    void AnimateShield();
    Sequence AnimatePrizes();
    void AnimateProgressBar();
    void AnimateNextRewardTip();
    const SceneObject* GetAnimationTemplate(RewardType type) const;
    static int32_t GetAmount(RewardType type, int32_t deltaAmount);
    float AnimateCurrencyToCurrent(RewardType type, const SceneObject& piece, int32_t pieceCount, Vector3 startPos,
                                   Vector3 targetPos, float duration);

    Ref<TextMesh> m_headerTitle;
    Ref<SceneObject> m_countDown;
    Ref<TextMesh> m_endsInText;
    Ref<ClipPlayer> m_shield;
    Ref<TextMesh> m_currentWinText; // only the number
    Ref<TextMesh> m_winsWord;       // "win" or "wins"

    Ref<SlicedSprite> m_progressBar;
    Ref<SlicedSprite> m_progressBarBackground; // its width stands for all wins
    Ref<SceneObject> m_progressLine;           // template of the line between two wins
    Ref<SceneObject> m_winMark;                // template of `m_flames`
    Ref<SceneObject> m_oneTimeIndicator;       // template of `m_oneTimeIndicators`
    Ref<FixedLayout> m_progressFixedLayout;
    Ref<FixedLayout> m_winMarks;
    Ref<SceneObject> m_oneTimeTransform; // the parent of `m_oneTimeIndicators`
    Ref<TextMesh> m_currentProgressLabel;
    Ref<Transform> m_currentRewardTip; // points at the next win
    Ref<TournamentOneTimeTooltip> m_oneTimeRewardTooltip;

    Ref<SceneObject> m_lossSlot; // template of `m_lossesSlots`; its first child is shown once the match is lost
    Ref<FixedLayout> m_lossesFixedLayout;

    Ref<SceneObject> m_prizeListEntry; // template of a prize that the run has brought
    Ref<SceneObject> m_prizeStack;     // template of a prize of the next win
    Ref<SceneObject> m_nextRewardTile; // template of a tile back that the next win brings
    Ref<FixedLayout> m_prizeFixedLayout;
    Ref<FixedLayout> m_nextPrizeFixedLayout;
    Ref<FixedLayout> m_oneTimeRewardStacks;
    Ref<SceneObject> m_oneTimeRewardHeader;
    Ref<LayoutController> m_titlesLayout;
    Ref<SceneObject> m_currentPrize; // what the run has brought, with its title
    Ref<SceneObject> m_nextWin;      // what the next win brings; hidden once the run is over
    Ref<SceneObject> m_oneTimeRewards;
    Ref<LayoutController> m_rewardLayout;
    Ref<SceneObject> m_nextPrizes; // despite its name, the parent of the pieces that fly to the current prize

    // Templates of the pieces that fly.
    Ref<SceneObject> m_coinPiece;
    Ref<SceneObject> m_gemPiece;
    Ref<SceneObject> m_premiumCardPiece;
    Ref<SceneObject> m_commonCardPiece;

    Ref<ClickableItem> m_playButtonUIItem;
    Ref<ClickableItem> m_claimButtonUIItem;
    Ref<ClickableItem> m_backButton;
    Ref<ClickableItem> m_infoButton;
    Ref<ClickableItem> m_blockerUIItem; // takes the touches of `m_claimBlocker`
    Ref<ButtonStateDisplay> m_playButton;
    Ref<ButtonStateDisplay> m_claimButton;
    Ref<TextMesh> m_claimText;
    Ref<TextMesh> m_disabledTextClaim;
    Ref<SceneObject> m_claimBlocker; // dims the page while there is something to claim
    Ref<SceneObject> m_chestImage;   // the chest with the prize of the run
    Ref<SceneObject> m_chestOpen;
    Ref<SceneObject> m_chestClosed;
    std::vector<Ref<SceneObject>> m_objectsToDimForClaim; // despite the name, these stay bright

    std::vector<Ref<Sprite>> m_spritesToColorCode;
    std::vector<Ref<TextMesh>> m_textToColor;
    Ref<Sprite> m_arrow; // the picture of `m_currentRewardTip`
    // The colour of `m_textToColor` in a blue, a green and a yellow tournament.
    Color m_blue;
    Color m_green;
    Color m_yellow;

    std::shared_ptr<const Tournament> m_activeTournament;
    std::shared_ptr<const TournamentTier> m_activeTier;
    std::vector<Ref<SceneObject>> m_progressLines;
    std::vector<Ref<SceneObject>> m_flames; // one for each win; the first child is lit, the second unlit
    std::vector<Ref<SceneObject>> m_lossesSlots;
    std::map<int32_t, Ref<TournamentProgressIndicator>> m_oneTimeIndicators; // by number of wins
    PrizeRow m_currentStacks;                                                // what the run has brought
    PrizeRow m_deltaStack;                                                   // what the next win adds
    PrizeRow m_oneTimeStacks;                                                // what the next win brings once a year
    bool m_isShownAsOver = false; // the button claims the prize, and doesn't play
    float m_updateTimer = 0;      // seconds until the countdown's next update
    RunningSequence m_animation;
    PUBLISH(TournamentActiveView, Component, m_headerTitle, m_countDown, m_endsInText, m_shield, m_currentWinText,
            m_winsWord, m_progressBar, m_progressBarBackground, m_progressLine, m_winMark, m_oneTimeIndicator,
            m_progressFixedLayout, m_winMarks, m_oneTimeTransform, m_currentProgressLabel, m_currentRewardTip,
            m_oneTimeRewardTooltip, m_lossSlot, m_lossesFixedLayout, m_prizeListEntry, m_prizeStack, m_nextRewardTile,
            m_prizeFixedLayout, m_nextPrizeFixedLayout, m_oneTimeRewardStacks, m_oneTimeRewardHeader, m_titlesLayout,
            m_currentPrize, m_nextWin, m_oneTimeRewards, m_rewardLayout, m_nextPrizes, m_coinPiece, m_gemPiece,
            m_premiumCardPiece, m_commonCardPiece, m_playButtonUIItem, m_claimButtonUIItem, m_backButton, m_infoButton,
            m_blockerUIItem, m_playButton, m_claimButton, m_claimText, m_disabledTextClaim, m_claimBlocker,
            m_chestImage, m_chestOpen, m_chestClosed, m_objectsToDimForClaim, m_spritesToColorCode, m_textToColor,
            m_arrow, m_blue, m_green, m_yellow)
};
