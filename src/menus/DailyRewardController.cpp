#include "menus/DailyRewardController.h"

#include "effects/screen/FullScreenBlur2.h"
#include "menus/DailyRewardItem.h"
#include "menus/DailyRewardView.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/challenges/DailyChallenge.h"
#include "services/challenges/DailyChallengeProgress.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/commerce/Purchases.h"
#include "services/player/UserMethods.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(DailyRewardController)

namespace {

constexpr float ClosableAfter = 8;  // seconds
constexpr int DailyChallengeId = 0; // any other id is that of a long challenge

} // namespace

void DailyRewardController::OnWake()
{
    Singleton::OnWake();
    m_viewController->OnShown.Add(this, [this] {
        m_blur->GetObject().SetActive(true);
        m_blur->CaptureAndBlurBackground(/*fadeInFromBlack=*/false);
    });
    m_viewController->OnWillHide.Add(this, [this] {
        m_rewardView->Hide();
        m_blur->AnimateOut(/*onComplete=*/{});
    });
    m_viewController->OnHidden.Add(this, [this] { m_rewardView->ClearRewards(); });
}

void DailyRewardController::Show(const SceneObject& rewardBox)
{
    m_title->SetText(ToUpperCase(Text("ui.daily_reward.title")));
    m_viewController->m_shadeDismissal = false; // a tap beside the popup closes it only once the box is open
    NavigationManager::Instance()->Push(*m_viewController);
    m_rewardView->AnimateRewardBoxShow(rewardBox);
    // Without a network, the backend's answer may take long. The player can then close the popup, and still gets the
    // reward. The manager runs the timer, as this popup may not be active yet.
    NavigationManager::Instance()->CallLater(ClosableAfter,
                                             WhileAlive(this, [this] { m_viewController->m_shadeDismissal = true; }));
}

void DailyRewardController::ClaimChallenge(const DailyChallengeProgress& progress, std::function<void()> whenClaimed)
{
    const ProductRef product = GetChallengeProduct(progress, DailyChallengeId);
    if (product && Purchases::IsPending(product->name)) return; // claimed already: that claim's answer opens the box
    Claim(product, [whenClaimed = std::move(whenClaimed), name = progress.ActiveChallenge,
                    games = progress.GamesPlayed](const Awarded& awarded) {
        if (whenClaimed) whenClaimed();
        AnalyticsManager::TrackChallengeClaim(awarded, name, games);
    });
}

void DailyRewardController::ClaimInviteFriends(const ProductRef& product, std::function<void()> whenClaimed)
{
    m_title->SetText(ToUpperCase(Text("ui.friend_reward.title"))); // replaces the title that `Show` has set
    ProductRef reward = product;
    if (!reward) { // the player gets a reward of the daily challenges instead
        const auto others = CommerceMethods::GetAllDailyQuestProducts();
        if (!others.empty()) reward = others.front();
    }
    Claim(reward, [whenClaimed = std::move(whenClaimed)](const Awarded&) {
        if (whenClaimed) whenClaimed();
    });
}

DailyRewardController::ProductRef DailyRewardController::GetChallengeProduct(const DailyChallengeProgress& progress,
                                                                             int challengeId)
{
    const auto& challenge = progress.ChallengeConfig;
    if (challenge && challenge->GetObjective().GetQuest() == DailyChallenge::Quest::TutorialGame)
        return CommerceMethods::GetDailyChallengeTutorialProduct();
    const OptionalText name = challengeId == DailyChallengeId
                                  ? ProductConfigMethods::GetDailyQuestRewardProductName()
                                  : ProductConfigMethods::GetLongDailyQuestRewardProductName();
    if (name) {
        Debug::Log("Trying to find quest reward product: '" + *name + "'");
        if (auto product = CommerceMethods::GetProductWithName(*name)) return product;
    }
    const auto products = CommerceMethods::GetAllDailyQuestProducts();
    return products.empty() ? nullptr : products.front();
}

void DailyRewardController::Claim(const ProductRef& product, std::function<void(const Awarded&)> whenClaimed)
{
    if (!product || product->prices.empty()) return CloseWithError();
    // The answer may come after a match, when the menus have been loaded anew. It then belongs to the new popup, so the
    // callback uses `Instance()` instead of `this`.
    Purchases::BuyBundle(*product, product->prices.front(),
                         [whenClaimed = std::move(whenClaimed)](Purchases::Answer answer, const Awarded& awarded) {
                             // The game may have been closed after an earlier claim, before the answer came.
                             const bool wasClaimedBefore = answer == Purchases::Answer::NotDue;
                             if (wasClaimedBefore || !awarded.empty()) {
                                 whenClaimed(awarded);
                                 UserMethods::UpdatePlayerState();
                             }
                             DailyRewardController* rewards = Instance();
                             if (!rewards) return;
                             if (awarded.empty())
                                 return wasClaimedBefore ? rewards->Close() : rewards->CloseWithError();
                             // The popup may not be open yet: it waits while another view is being shown or hidden.
                             NavigationManager::Instance()->WhenIdle(
                                 WhileAlive(rewards, [rewards, awarded] { rewards->GotRewardProducts(awarded); }));
                         });
}

void DailyRewardController::GotRewardProducts(const Awarded& awarded)
{
    // If the player has closed the popup, nothing is shown. They get the reward all the same.
    if (!NavigationManager::Instance()->HasViewControllerInStack(*m_viewController)) return;
    for (const ItemWithProduct& item : awarded) {
        if (!item.product) continue;
        if (item.product->name == CommerceMethods::CommerceConfig().AddEnergyProductName) {
            m_rewardView->AddReward(DailyRewardType::Energy, item.count);
        } else if (item.product->walletAmount) {
            const CommercePrice& won = *item.product->walletAmount;
            const auto amount = static_cast<int>(won.amount * std::max(1, item.count));
            const auto currency = static_cast<CommerceCurrencyTypes>(won.currency);
            if (currency == CommerceCurrencyTypes::Coin) m_rewardView->AddReward(DailyRewardType::Coins, amount);
            if (currency == CommerceCurrencyTypes::Gem) m_rewardView->AddReward(DailyRewardType::Gems, amount);
        }
    }
    m_rewardView->OpenOnceLanded();
}

void DailyRewardController::Close() { NavigationManager::Instance()->PopWhenIdle(*m_viewController); }

void DailyRewardController::CloseWithError()
{
    Close();
    Alert::Instance()->ShowSimpleError(Text("alert.claim_failed.title"), Text("alert.claim_failed.description"));
}
