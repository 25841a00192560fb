#include "social/invitations/InviteFriendsRewardCell.h"

#include "menus/DailyRewardController.h"
#include "menus/TopBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "services/commerce/Purchases.h"

#include <algorithm>

REGISTER_COMPONENT(InviteFriendsRewardCell)

namespace {

constexpr int MostFlyingIcons = 15;

// "300" above "+15".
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
        m_rewardIcon->SetSprite(isGems ? "gem_icon_topbar" : "coin_icon_topbar");
    }
    m_rewardText->SetText(std::to_string(GetRewardAmount()));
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

void InviteFriendsRewardCell::ClaimReward(bool animate, std::function<void(bool)> tell)
{
    if (!m_product) return;
    if (m_rewardType == InviteFriendsRewardType::Bundle && animate) {
        tell(false); // the popup may fail
        DailyRewardController::Instance()->Show(m_rewardIcon->GetObject());
        DailyRewardController::Instance()->ClaimInviteFriends(m_product, [tell = std::move(tell)] { tell(true); });
        return m_rewardIcon->GetObject().SetActive(false);
    }
    Purchases::Claim(*m_product, [tell = std::move(tell)](Purchases::Answer answer, const auto&) {
        tell(answer != Purchases::Answer::Refused && answer != Purchases::Answer::TooLittleMoney);
    });
    if (animate)
        TopBar::Instance()->AnimateCurrencyToTopBar(
            m_rewardIcon->GetTransform().GetPosition(),
            m_rewardType == InviteFriendsRewardType::Gems ? CommerceCurrencyTypes::Gem : CommerceCurrencyTypes::Coin,
            std::min(GetRewardAmount(), MostFlyingIcons));
    m_rewardIcon->GetObject().SetActive(false);
}
