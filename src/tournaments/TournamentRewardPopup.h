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

// Claims a prize of the run, and shows it: its chest flies up and opens, and what was in it goes to where the player
// keeps it. The prize belongs to the player whatever becomes of the show.
class TournamentRewardPopup : public Component {
public:
    // Raised when the prize has been shown, or if there was none or the backend has refused it.
    Event<> OnRewardComplete;

    // `oneTime`: what a win brings once a year, in `rewards`; otherwise the run's own prize, which ends the run.
    void Show(SceneObject& chest, bool oneTime, TournamentRewards* rewards);
    static void ShowClaimFailed();

protected:
    void OnStart() override;

private:
    using Awarded = std::vector<OstrelConnector::ItemWithProduct>;
    struct RewardNode {
        Ref<SceneObject> object;
        RewardType type;
    };

    Sequence AnimateSequence();
    Sequence OpenChest();
    void PutChestBack();
    void End();

    // ---- TournamentRewardPopupPrizes.cpp ----

    void SetUpRewards(const Awarded& rewards);
    void AddMoney(RewardType type, int32_t amount, SceneObject& node, TextMesh& text);
    void AddCard(const std::shared_ptr<const Booster>& booster);
    Sequence AnimateInRewards2();
    void Reveal(const RewardNode& reward, Vector3 target);
    void Collect(const RewardNode& reward);
    static std::vector<Vector3> GetPlaces(size_t count);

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
    Vector3 m_chestPlace{0, 0, 0};
    bool m_oneTime = false;
    int m_claim = 0; // counts the claims: an answer may come after its claim has been given up
    bool m_hasFailed = false;
    std::optional<Awarded> m_sortedRewards; // empty until the backend has answered
    std::vector<RewardNode> m_rewardList;
    PUBLISH(TournamentRewardPopup, Component, m_viewController, m_goldBurst, m_goldGlow, m_gemBurst, m_gemGlow,
            m_tileBurst, m_tileGlow, m_boosterCardTemplate, m_rewardCoinNode, m_rewardCoinText, m_rewardGemNode,
            m_rewardGemText, m_rewardCardNode, m_rewardTileback)
};
