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

// The run that the player is in: wins along a wick, lights that are left, what it has brought so far and what the next
// win adds. The page, `TournamentView`, does what its events ask for.
class TournamentActiveView : public Component {
public:
    Event<> OnTournamentPlay;
    Event<SceneObject&> OnTournamentClaim; // the chest
    Event<SceneObject&, TournamentRewards&> OnTournamentClaimOneTime;
    Event<> OnBackClicked;
    Event<> OnBackPressed; // the key

    // `willAnimate`: shows the run as it was before the last match, whose result `AnimateView` will then show. Also
    // puts right what an earlier animation has left half-way.
    void SetupView(bool willAnimate, bool won);
    void AnimateView(bool win);
    // The run is over and claimed.
    void ClearView();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    static constexpr float NumberScale = 1.3f; // of the wins, at rest

    // ---- TournamentActiveView.cpp: the run ----

    void CommerceDetailsReadEvent();
    void ShowWins(int32_t wins);
    void EndAnimations();
    void CreateProgressIndicators(int32_t wins);
    void ShowFlames(int32_t wins);
    void CreateOneTimeIndicators();
    void CreateLossesIndicators(int32_t losses);
    void SetupButtons();
    void SetupCountdowm();
    void SetUpColorCodedAssets();
    bool IsOver() const;
    float WinWidth() const; // of its place on the wick
    float PlaceOfWin(int32_t win) const;

    // ---- TournamentActiveViewPrizes.cpp: what it brings ----

    void CreatePrizeStacks(bool animateView, bool customActivate);
    void CreateDeltaStacks(int32_t wins, bool customActivate);
    void ShowOneTimeRewards(const TournamentRewards& rewards);
    static std::vector<TournamentDeltaReward> GetDeltaRewardsFromPrizeLists(const TournamentRewards& before,
                                                                            const TournamentRewards& after);
    void SetUpClaimOneTime();
    void OfferClaim();
    void RaiseClaimObjects(bool above);
    void RaiseClaimButton(bool above);
    bool IsOneTimeRewardOnItsWay() const;
    void OnCollectClicked();
    void OnTournamentIndicatorClicked(int32_t index, const TournamentRewards& rewards);

    // ---- TournamentActiveViewSequences.cpp: a match has ended ----

    Sequence WaitUntilVisible();
    Sequence StartWinAnimation();
    Sequence AnimateLoss();
    void AnimateShield();
    Sequence AnimatePrizes();
    void AnimateProgressBar();
    void AnimateNextRewardTip();
    const SceneObject* GetAnimationTemplate(RewardType type) const;
    static int32_t GetAmount(RewardType type, int32_t deltaAmount);
    float AnimateCurrencyToCurrent(RewardType type, const SceneObject& piece, int32_t amount, Vector3 startPos,
                                   Vector3 targetPos, float duration);

    Ref<TextMesh> m_headerTitle;
    Ref<SceneObject> m_countDown;
    Ref<TextMesh> m_endsInText;
    Ref<ClipPlayer> m_shield;
    Ref<TextMesh> m_currentWinText;
    Ref<TextMesh> m_winsWord; // below it

    Ref<SlicedSprite> m_progressBar;
    Ref<SlicedSprite> m_progressBarBackground; // as wide as all wins
    Ref<SceneObject> m_progressLine;           // templates
    Ref<SceneObject> m_winMark;
    Ref<SceneObject> m_oneTimeIndicator;
    Ref<FixedLayout> m_progressFixedLayout;
    Ref<FixedLayout> m_winMarks;
    Ref<SceneObject> m_oneTimeTransform;
    Ref<TextMesh> m_currentProgressLabel;
    Ref<Transform> m_currentRewardTip; // points at the next win
    Ref<TournamentOneTimeTooltip> m_oneTimeRewardTooltip;

    Ref<SceneObject> m_lossSlot; // a template; its first child is the mark of a loss
    Ref<FixedLayout> m_lossesFixedLayout;

    Ref<SceneObject> m_prizeListEntry; // templates
    Ref<SceneObject> m_prizeStack;
    Ref<SceneObject> m_nextRewardTile;
    Ref<FixedLayout> m_prizeFixedLayout;
    Ref<FixedLayout> m_nextPrizeFixedLayout;
    Ref<FixedLayout> m_oneTimeRewardStacks;
    Ref<SceneObject> m_oneTimeRewardHeader;
    Ref<LayoutController> m_titlesLayout;
    Ref<SceneObject> m_currentPrize; // what the run has brought, with its title
    Ref<SceneObject> m_nextWin;      // what the next win brings; hidden if there can't be one
    Ref<SceneObject> m_oneTimeRewards;
    Ref<LayoutController> m_rewardLayout;
    Ref<SceneObject> m_nextPrizes; // those that fly
    Ref<SceneObject> m_coinPiece;  // templates of these
    Ref<SceneObject> m_gemPiece;
    Ref<SceneObject> m_premiumCardPiece;
    Ref<SceneObject> m_commonCardPiece;

    Ref<ClickableItem> m_playButtonUIItem;
    Ref<ClickableItem> m_claimButtonUIItem;
    Ref<ClickableItem> m_backButton;
    Ref<ClickableItem> m_infoButton;
    Ref<ClickableItem> m_blockerUIItem;
    Ref<ButtonStateDisplay> m_playButton;
    Ref<ButtonStateDisplay> m_claimButton;
    Ref<TextMesh> m_claimText;
    Ref<TextMesh> m_disabledTextClaim;
    Ref<SceneObject> m_claimBlocker; // dims the rest
    Ref<SceneObject> m_chestImage;
    Ref<SceneObject> m_chestOpen;
    Ref<SceneObject> m_chestClosed;
    std::vector<Ref<SceneObject>> m_objectsToDimForClaim; // these stay bright

    std::vector<Ref<Sprite>> m_spritesToColorCode;
    std::vector<Ref<TextMesh>> m_textToColor;
    Ref<Sprite> m_arrow;
    Color m_blue;
    Color m_green;
    Color m_yellow;

    std::shared_ptr<const Tournament> m_activeTournament;
    std::shared_ptr<const TournamentTier> m_activeTier;
    std::vector<Ref<SceneObject>> m_progressLines;
    std::vector<Ref<SceneObject>> m_flames; // their first child burns, the second waits
    std::vector<Ref<SceneObject>> m_lossesSlots;
    std::map<int32_t, Ref<TournamentProgressIndicator>> m_oneTimeIndicators; // by win
    PrizeRow m_currentStacks;
    PrizeRow m_deltaStack;
    PrizeRow m_oneTimeStacks;
    bool m_isShownAsOver = false;
    float m_updateTimer = 0;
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
