#pragma once

#include "connector/Commerce.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentReward.h"

#include <memory>
#include <optional>
#include <vector>

class ParticleSystem;
class TextMesh;
class TileSimpleGlowEffect;
class ViewController;
struct Booster;

// Claims a prize of the run, and shows it: the prize's chest flies up and opens, and its contents fly to the top bar
// and the tab bar. The player gets the prize even if the animation is interrupted.
class TournamentRewardPopup : public Component {
public:
    // Raised when the prize has been shown. Also if there is no prize, or the backend has refused it.
    Event<> OnRewardComplete;

    // With `oneTime`, claims `rewards`, which a win brings once a year. Otherwise claims the prize of the whole run,
    // which ends the run.
    void Show(SceneObject& chest, bool oneTime, TournamentRewards* rewards);
    static void ShowClaimFailed();

protected:
    void OnStart() override;

private:
    using AwardedItems = std::vector<OstrelConnector::ItemWithProduct>;
    struct RewardNode {
        Ref<SceneObject> object;
        RewardType type;
    };

    Sequence AnimateSequence();
    Sequence OpenChest();
    void PutChestBack();
    void Close();

    // ---- TournamentRewardPopupPrizes.cpp: the contents of the chest ----

    void SetUpRewards(const AwardedItems& rewards);
    void AddMoney(RewardType type, int32_t amount, SceneObject& node, TextMesh& text);
    void AddCard(const std::shared_ptr<const Booster>& booster);
    Sequence AnimateInRewards2();                          // reveals all rewards, then collects them
    void Reveal(const RewardNode& reward, Vector3 target); // the reward comes out of the chest
    void Collect(const RewardNode& reward);                // the reward flies to one of the bars
    static std::vector<Vector3> GetRevealedPositions(size_t count);

    Ref<ViewController> m_viewController;
    Ref<ParticleSystem> m_goldBurst;
    Ref<TileSimpleGlowEffect> m_goldGlow;
    Ref<ParticleSystem> m_gemBurst;
    Ref<TileSimpleGlowEffect> m_gemGlow;
    Ref<ParticleSystem> m_tileBurst;
    Ref<TileSimpleGlowEffect> m_tileGlow;
    Ref<SceneObject> m_boosterCardTemplate;
    Ref<SceneObject> m_rewardCoinNode;
    Ref<TextMesh> m_rewardCoinText;
    Ref<SceneObject> m_rewardGemNode;
    Ref<TextMesh> m_rewardGemText;
    Ref<SceneObject> m_rewardCardNode;
    Ref<SceneObject> m_rewardTileback;

    Ref<SceneObject> m_chest;
    Vector3 m_chestPosition{0, 0, 0}; // before the animation
    bool m_oneTime = false;
    int m_claimId = 0;        // changes with each claim, and when a claim has waited too long for its answer
    bool m_hasFailed = false; // the backend has refused the prize
    std::optional<AwardedItems> m_sortedRewards; // empty until it is known what the player gets
    std::vector<RewardNode> m_rewardList;
    PUBLISH(TournamentRewardPopup, Component, m_viewController, m_goldBurst, m_goldGlow, m_gemBurst, m_gemGlow,
            m_tileBurst, m_tileGlow, m_boosterCardTemplate, m_rewardCoinNode, m_rewardCoinText, m_rewardGemNode,
            m_rewardGemText, m_rewardCardNode, m_rewardTileback)
};
