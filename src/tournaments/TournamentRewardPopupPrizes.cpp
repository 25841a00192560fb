/*
 * Turns the awarded products into visible rewards and animates them. `SetUpRewards` hides the
 * nodes of the last claim and builds `m_rewardList`, with money first and the rest in the order of
 * the products. `AnimateInRewards2` then walks through that list twice: `Reveal` brings each
 * reward to its place, and after a pause `Collect` sends it to the top bar or the tab bar. Coins,
 * gems and the tile back use fixed nodes that are hidden and used again, whereas each card is a
 * copy that is destroyed once collected.
 */
#include "boosters/effects/TileGlowEffects.h"
#include "menus/BoosterMenuCard.h"
#include "menus/ProductLook.h"
#include "menus/TopBar.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "profile/TilebackLoader.h"
#include "services/commerce/CommerceMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "tournaments/TournamentRewardPopup.h"
#include "ui/display/TWUtils.h"

#include <algorithm>

namespace {

constexpr float AnimationTime = 0.35f;
// Must match the target of the chest's flight in `AnimateSequence`, or money would appear beside
// the chest.
constexpr Vector3 ChestPosition{0, -200, 0}; // where `AnimateSequence` has moved the chest

bool IsMoney(RewardType type) { return type == RewardType::Coin || type == RewardType::Gem; }

} // namespace

// ---- setting up the contents of the chest ----

void TournamentRewardPopup::SetUpRewards(const AwardedItems& rewards)
{
    // Drops the entries of the last claim, whose card copies have been destroyed by `Collect`.
    m_rewardList.clear();
    for (const Ref<SceneObject>& node : {m_rewardCoinNode, m_rewardGemNode, m_rewardCardNode, m_rewardTileback})
        node->SetActive(false);
    int32_t coins = 0, gems = 0; // each shown as one reward, however many products contain them
    for (const auto& item : rewards) {
        const RewardType type = TournamentHelper::GetRewardTypeFromProduct(*item.product);
        // Two products with 100 and 50 coins add up to one reward of 150.
        if (IsMoney(type))
            (type == RewardType::Coin ? coins : gems) +=
                TournamentHelper::GetAmountFromProduct(*item.product, item.count);
    }
    // Coins and then gems take the first places in the list, and so the first positions on the
    // screen. A sum of 0 takes no place.
    if (coins > 0) AddMoney(RewardType::Coin, coins, *m_rewardCoinNode, *m_rewardCoinText);
    if (gems > 0) AddMoney(RewardType::Gem, gems, *m_rewardGemNode, *m_rewardGemText);
    for (const auto& item : rewards) {
        const RewardType type = TournamentHelper::GetRewardTypeFromProduct(*item.product);
        if (type == RewardType::TileBack) {
            // The node has just been deactivated above, so the search has to include inactive
            // objects.
            m_rewardTileback->GetComponentInChildren<TilebackLoader>(IncludeInactive)->LoadTileBack(item.product->name);
            m_rewardList.push_back({m_rewardTileback, type});
        } else if (type == RewardType::PremiumCard || type == RewardType::CommonCard ||
                   type == RewardType::RandomCard) {
            // A product with a count of 3 gives three separate cards, each with its own place.
            for (int32_t i = 0; i < item.count; ++i)
                AddCard(ProductLook::CardOf(*item.product));
        }
    }
}

void TournamentRewardPopup::AddMoney(RewardType type, int32_t amount, SceneObject& node, TextMesh& text)
{
    text.SetText(std::to_string(amount));
    m_rewardList.push_back({node, type});
}

void TournamentRewardPopup::AddCard(const std::shared_ptr<const Booster>& booster)
{
    constexpr int NotInHand = -1;

    // A product for which no card is found adds nothing to the list, and so leaves no gap among
    // the positions.
    if (!booster) return;
    // The parent has to be active, or the copies would stay invisible even after `Reveal`
    // activates them.
    m_rewardCardNode->SetActive(true);
    SceneObject& copy = SceneObject::Instantiate(*m_boosterCardTemplate, m_rewardCardNode.Get());
    // `showNewBadge` has no effect: in the mode `Reveal`, no card has this badge.
    copy.GetComponent<BoosterMenuCard>()->SetUp(booster, /*isOwningBooster=*/true, BoosterMenuCard::DisplayMode::Reveal,
                                                NotInHand, /*showPowerLevel=*/false, /*showNewBadge=*/true);
    TWUtils::ChangeObjectsToMainPopupLayer(copy);
    // Hidden until its turn comes in `Reveal`.
    copy.SetActive(false);
    m_rewardList.push_back({copy, RewardType::PremiumCard}); // stands for any card: all are animated alike
}

// ---- animating the rewards ----

// Reveals all rewards, then collects them.
Sequence TournamentRewardPopup::AnimateInRewards2()
{
    // Holds one position for each reward, with the same index. The list must not change while the
    // loops below wait.
    const std::vector<Vector3> positions = GetRevealedPositions(m_rewardList.size());
    for (size_t i = 0; i < m_rewardList.size(); ++i) {
        co_await Seconds(0.25);
        Reveal(m_rewardList[i], positions[i]);
    }
    // Time to look at the rewards. With three of them, the last is revealed after 0.75 seconds,
    // collecting starts at 3.75, and the whole sequence takes about 5.05.
    co_await Seconds(3);
    for (const RewardNode& reward : m_rewardList) {
        co_await Seconds(0.1);
        Collect(reward);
    }
    // The chest is only shrunk here. `PutChestBack` sets its scale to 1 again.
    ScaleTo(m_chest->GetTransform(), 0, 0.4f, Ease::InCubic);
    // Long enough for the last flight of `Collect`, which takes 0.3 seconds, to end before the
    // popup closes.
    co_await Seconds(1);
}

std::vector<Vector3> TournamentRewardPopup::GetRevealedPositions(size_t count)
{
    switch (count) {
    case 0:
        return {};
    case 1:
        return {{0, 300, 0}};
    case 2:
        return {{-200, 300, 0}, {200, 300, 0}};
    case 3:
        return {{-250, 250, 0}, {250, 250, 0}, {0, 350, 0}};
    case 4:
        return {{-250, 250, 0}, {250, 250, 0}, {0, 350, 0}, {0, 150, 0}};
    default:
        break;
    }
    // Two at the sides, and the rest between them in rows of five, from the top down.
    constexpr size_t CardsInRow = 5;
    std::vector<Vector3> positions{{-250, 250, 0}, {250, 250, 0}};
    // `count` is at least 5 here, as smaller counts have returned above, so the unsigned
    // subtraction can't wrap around.
    for (size_t left = count - 2, row = 0; left > 0; ++row) {
        const size_t cards = std::min(left, CardsInRow);
        for (size_t i = 0; i < cards; ++i) {
            // Rows are centred, except with six rewards: as designed, the four in their row begin where five would.
            const float column =
                count == 6 ? static_cast<float>(i) - 2 : static_cast<float>(i) - static_cast<float>(cards - 1) / 2;
            // Nine rewards leave seven for the rows: five at y 420 with x from -200 to 200, then
            // two at y 280 with x -50 and 50. Six rewards leave four, at x -200, -100, 0 and 100.
            positions.emplace_back(column * 100, 420 - static_cast<float>(row) * 140, 0);
        }
        left -= cards;
    }
    return positions;
}

void TournamentRewardPopup::Reveal(const RewardNode& reward, Vector3 target)
{
    constexpr size_t ManyRewards = 5;

    SceneObject& object = *reward.object;
    Transform& transform = object.GetTransform();
    object.SetActive(true);
    TWUtils::ChangeObjectsToMainPopupLayer(object);
    // The depth is kept throughout. Start and target only supply x and y.
    const float z = transform.GetPosition().z;
    // As designed, only money comes out of the chest. All else starts in the middle of the screen.
    const Vector3 start = IsMoney(reward.type) ? ChestPosition : Vector3(0);
    transform.SetPosition({start.x, start.y, z});
    // Starts from nothing, which also undoes the scale that an earlier `Collect` has left on a
    // fixed node.
    transform.SetLocalScale(0);
    // Takes 0.175 seconds. For money and tile backs, its end triggers the glow and the burst.
    const auto flight = MoveTo(transform, {target.x, target.y, z}, AnimationTime * 0.5f);
    const auto shine = [](const Ref<TileSimpleGlowEffect>& glow, const Ref<ParticleSystem>& burst) {
        // The glow's object is activated before `Play`, as it may be inactive until then.
        glow->GetObject().SetActive(true);
        glow->Play();
        burst->Play();
    };
    if (IsMoney(reward.type)) {
        const bool isCoin = reward.type == RewardType::Coin;
        Audio::Post(isCoin ? "TOURNAMENT_CLAIM_COIN" : "TOURNAMENT_CLAIM_GEM");
        ScaleTo(transform, 1.5f, AnimationTime * 0.5f, Ease::OutBack);
        TextMesh& amount = isCoin ? *m_rewardCoinText : *m_rewardGemText;
        // The number stays hidden during the flight, then grows from 0 with a bounce once the
        // money has arrived.
        amount.GetObject().SetActive(false);
        flight.OnComplete(this, [this, isCoin, shine, &amount] {
            shine(isCoin ? m_goldGlow : m_gemGlow, isCoin ? m_goldBurst : m_gemBurst);
            amount.GetObject().SetActive(true);
            amount.GetTransform().SetLocalScale(0);
            ScaleTo(amount.GetTransform(), 1, 1, Ease::OutElastic);
        });
    } else if (reward.type == RewardType::TileBack) {
        Audio::Post("TOURNAMENT_CLAIM_TILEBACK");
        ScaleTo(transform, 2, AnimationTime * 0.65f, Ease::OutBack);
        flight.OnComplete(this, [this, shine] { shine(m_tileGlow, m_tileBurst); });
    } else {
        // Up to four rewards leave room for cards at 1.3. From five on, counting money and tile
        // backs too, they are shown at 0.5 to fit rows with a spacing of 100.
        ScaleTo(transform, m_rewardList.size() < ManyRewards ? 1.3f : 0.5f, AnimationTime * 0.65f, Ease::OutBack);
    }
}

void TournamentRewardPopup::Collect(const RewardNode& reward)
{
    constexpr int IconCount = 10;
    constexpr float FlightTime = 0.3f;
    constexpr float TabBarY = -650;
    constexpr int HomeTabX = -50, CollectionTabX = -200;

    SceneObject& object = *reward.object;
    Transform& transform = object.GetTransform();
    if (IsMoney(reward.type)) {
        // Taken as the starting point of the icons that fly to the top bar. The node itself
        // doesn't travel, but shrinks where it is.
        const Vector3 from = transform.GetPosition();
        ScaleTo(transform, 0, 0.25f, Ease::InExpo);
        TopBar::Instance()->AnimateCurrencyToTopBar(
            from, reward.type == RewardType::Coin ? CommerceCurrencyTypes::Coin : CommerceCurrencyTypes::Gem,
            IconCount);
        // The money node stays active at scale 0 until the next `SetUpRewards` hides it.
        return;
    }
    const bool isTileBack = reward.type == RewardType::TileBack;
    ScaleTo(transform, isTileBack ? 0.1f : 0, FlightTime);
    // Tile backs end at x -50 and cards at x -200, both at y -650 and with their depth unchanged.
    MoveTo(transform, {isTileBack ? HomeTabX : CollectionTabX, TabBarY, transform.GetPosition().z}, FlightTime,
           Ease::InOutSine)
        .OnComplete(this, [&object, isTileBack] {
            // Hiding is enough for the tile back, whose node belongs to the popup and is needed
            // for the next claim.
            object.SetActive(false);
            if (!isTileBack) object.Destroy(); // cards are copies of a template
        });
}
