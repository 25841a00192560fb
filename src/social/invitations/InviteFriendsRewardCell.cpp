#include "social/invitations/InviteFriendsRewardCell.h"

#include "menus/DailyRewardController.h"
#include "menus/TopBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "services/commerce/Advance.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(InviteFriendsRewardCell)

namespace {

constexpr int MostFlyingIcons = 15;

void StoreClaimedRewards(int32_t count)
{
    if (std::exchange(UserMethods::PlayerState().totalFriendRewardsClaimed, count) != count)
        UserMethods::UpdatePlayerState();
}

// Rewards are marked one by one: if the game is closed in between, the others can still be claimed.
void MarkAsClaimed(int32_t number)
{
    StoreClaimedRewards(std::max(UserMethods::PlayerState().totalFriendRewardsClaimed, number));
}

// Only the number of claimed rewards is stored, so the rewards after this one can be claimed again, too.
void MarkAsUnclaimed(int32_t number)
{
    StoreClaimedRewards(std::min(UserMethods::PlayerState().totalFriendRewardsClaimed, number - 1));
}

// The player gets the reward before the backend has confirmed it. If the backend refuses, perhaps only in a later run
// of the game, the reward can be claimed again.
const Advance
    s_friendReward("friend", Advance::Retries::UntilAnswered, [](const std::string& number, const auto& refusal) {
        if (refusal.answer == Purchases::Answer::Refused || refusal.answer == Purchases::Answer::TooLittleMoney)
            MarkAsUnclaimed(ReadJson<int32_t>(number).value());
    });

// Lists the amounts of money in the bundle: "300", and "+15" below it.
std::string ListAmounts(const OstrelConnector::CommerceProduct& bundle)
{
    std::string amounts;
    if (!bundle.bundleConfig) return amounts;
    for (const auto& entry : bundle.bundleConfig->bundleEntries) {
        const auto product = CommerceMethods::GetProductWithName(entry.productName);
        if (product && product->walletAmount)
            amounts += (amounts.empty() ? "" : "\n+") + std::to_string(product->walletAmount->amount);
    }
    return amounts;
}

} // namespace

void InviteFriendsRewardCell::SetupWithProduct(const Product& product, const std::string& label)
{
    m_product = product;
    m_friendText->SetText(label);
    m_rewardIcon->GetObject().SetActive(true);
    if (m_rewardType == InviteFriendsRewardType::Bundle) return m_rewardText->SetText(ListAmounts(*product));
    if (product->walletAmount) {
        const bool isGems = product->walletAmount->currency == static_cast<int32_t>(CommerceCurrencyTypes::Gem);
        m_rewardType = isGems ? InviteFriendsRewardType::Gems : InviteFriendsRewardType::Coins;
    }
    m_rewardText->SetText(std::to_string(GetRewardAmount()));
}

void InviteFriendsRewardCell::SetRewardIcon(std::string_view sprite, Vector3 offset, float scale)
{
    m_rewardIcon->SetSprite(sprite);
    m_rewardIcon->GetTransform().SetLocalPosition(offset);
    m_rewardIcon->GetTransform().SetLocalScale(scale);
}

int32_t InviteFriendsRewardCell::GetRewardAmount() const
{
    return m_product && m_product->walletAmount ? static_cast<int32_t>(m_product->walletAmount->amount) : 0;
}

void InviteFriendsRewardCell::SetClaimed(bool claimed)
{
    m_checkmarkIcon->GetObject().SetActive(claimed);
    m_friendIcon->GetObject().SetActive(!claimed);
    m_friendText->GetObject().SetActive(!claimed);
    m_friendIcon->SetAlpha(1);
    m_friendText->SetAlpha(1);
}

void InviteFriendsRewardCell::ShowFlare(bool show) { m_flare->GetObject().SetActive(show); }

void InviteFriendsRewardCell::SetColors(Color top, Color bottom)
{
    m_topBackground->SetColor(top);
    m_bottomBackground->SetColor(bottom);
}

void InviteFriendsRewardCell::AnimateCheckmark(Color top, Color bottom)
{
    constexpr float Duration = 0.4f;
    m_checkmarkIcon->GetObject().SetActive(true);
    AlphaTo(*m_friendIcon, 0, Duration);
    AlphaTo(*m_friendText, 0, Duration);
    m_checkmarkIcon->SetAlpha(0);
    AlphaTo(*m_checkmarkIcon, 1, Duration);
    const float scale = m_checkmarkIcon->GetTransform().GetLocalScale().x;
    m_checkmarkIcon->GetTransform().SetLocalScale(2 * scale);
    ScaleTo(m_checkmarkIcon->GetTransform(), scale, Duration, Ease::OutBounce);
    ColorTo(*m_topBackground, top, 0.5f);
    ColorTo(*m_bottomBackground, bottom, 0.5f);
}

void InviteFriendsRewardCell::ClaimReward(bool animate, int32_t number)
{
    if (!m_product) return;
    ShowFlare(false);
    // A bundle opens like a daily reward, and is marked as claimed only when it arrives.
    if (m_rewardType == InviteFriendsRewardType::Bundle && animate) {
        DailyRewardController::Instance()->Show(m_rewardIcon->GetObject());
        DailyRewardController::Instance()->ClaimInviteFriends(m_product, [number] { MarkAsClaimed(number); });
        return m_rewardIcon->GetObject().SetActive(false);
    }
    MarkAsClaimed(number);
    Purchases::Claim(*m_product, /*receiver=*/nullptr, s_friendReward.MakeMemo(std::to_string(number)));
    if (animate)
        TopBar::Instance()->AnimateCurrencyToTopBar(
            m_rewardIcon->GetTransform().GetPosition(),
            m_rewardType == InviteFriendsRewardType::Gems ? CommerceCurrencyTypes::Gem : CommerceCurrencyTypes::Coin,
            std::min(GetRewardAmount(), MostFlyingIcons));
    m_rewardIcon->GetObject().SetActive(false);
}
