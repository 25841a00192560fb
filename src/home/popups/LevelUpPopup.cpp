#include "home/popups/LevelUpPopup.h"

#include "home/popups/LevelUpBoosterCard.h"
#include "menus/TopBar.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/Advance.h"
#include "services/player/LevelUpNote.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(LevelUpPopup)

using SceneObjectExtensions::CustomActivate;

namespace {

// Players get the gems and coins before the backend confirms them. If the backend refuses, the popup is due again,
// unless the player has had them already (`NotDue`).
const Advance s_levelUp("level", Advance::Retries::UntilAnswered, [](const std::string& level, const auto& refusal) {
    if (refusal.answer != Purchases::Answer::NotDue) LevelUpNote().Write(ReadJson<int32_t>(level).value());
});

// Whether the player's document has the new level already.
bool IsLevelKnown()
{
    const auto player = UserMethods::Player();
    return player && player->GetLevel() >= LevelUpNote().GetLevel();
}

} // namespace

bool LevelUpPopup::IsDue() { return LevelUpNote().GetLevel() != 0 && IsLevelKnown(); }

// The login may still tell the old level: if the game was closed right after an introduction match (one of a new
// player's first), the backend learns of that match only after the login.
void LevelUpPopup::ReadLevelIfOutdated(std::function<void()> whenRead)
{
    if (IsLevelKnown()) return; // there is nothing to read, so `whenRead` isn't called
    UserMethods::GetUser(UserMethods::Player()->userId,
                         [whenRead = std::move(whenRead)](const auto& read, const auto&) {
                             const auto player = UserMethods::Player();
                             if (!read || !player || read->userId != player->userId) return;
                             player->publicClientReadState = read->publicClientReadState; // holds the experience
                             UserMethods::PersistPlayer(player);
                             if (TopBar* bar = TopBar::Instance()) {
                                 bar->UpdateTopBar();
                                 bar->UpdateLevelBar();
                             }
                             whenRead();
                         });
}

void LevelUpPopup::PushLevelUp() { NavigationManager::Instance()->Push(*m_viewController); }

void LevelUpPopup::OnStart()
{
    m_viewController->OnWillShow.Add(this, &LevelUpPopup::OnWillShow);
    m_viewController->OnShown.Add(this, &LevelUpPopup::OnShown);
    m_viewController->OnWillHide.Add(this, &LevelUpPopup::OnWillHide);
    m_continueButton->OnClick.Add(this, [] { NavigationManager::Instance()->Pop(); });
}

void LevelUpPopup::OnWillShow()
{
    Audio::Post("PLAYER_DID_LEVEL_UP");
    m_claimed.clear();
    const int32_t level = UserMethods::Player()->GetLevel();
    CustomActivate(*m_levelStar, true);
    m_levelTitle->SetText(std::to_string(level));
    ShowCards(GameConfigMethods::GetItemLockedForLevel(level)); // the cards that this level unlocks
    m_unlockedBoosters->SetActive(!cards.empty());
    m_rewards->SetActive(cards.empty());
    m_gemReward->SetActive(false);
    m_coinReward->SetActive(false);
    if (cards.empty()) ClaimRewards(); // a level gives either cards, or gems and coins
}

void LevelUpPopup::ShowCards(const std::vector<std::string>& names)
{
    constexpr float WidestPitch = 260; // from one card to the next
    constexpr float Width = 580;       // of all cards

    for (const Ref<SceneObject>& card : cards)
        if (card) card->Destroy();
    cards.clear();
    auto boosters = BoosterLoader::Instance()->GetBoostersWithNames(names);
    std::erase(boosters, nullptr); // cards that this version of the game doesn't know
    if (boosters.empty()) return;
    const auto count = static_cast<float>(boosters.size());
    const float pitch = std::min(WidestPitch, Width / count);
    for (size_t i = 0; i < boosters.size(); ++i) {
        SceneObject& card = SceneObject::Instantiate(*m_cardTemplate, m_cardsContent.Get());
        card.GetTransform().SetLocalPosition({(static_cast<float>(i) - (count - 1) / 2) * pitch, 0, 0});
        card.GetTransform().SetLocalScale(Vector3(pitch / WidestPitch));
        card.GetComponent<LevelUpBoosterCard>()->SetUp(boosters[i], BoosterMenuCard::DisplayMode::List);
        TWUtils::ChangeObjectsToMainPopupLayer(card);
        card.SetActive(false);
        cards.emplace_back(card);
    }
}

void LevelUpPopup::ClaimRewards()
{
    const std::string level = std::to_string(UserMethods::Player()->GetLevel());
    for (const auto& product : CommerceMethods::GetLevelUpProducts()) {
        if (!product->walletAmount || product->prices.empty()) continue;
        const CommercePrice& won = *product->walletAmount;
        const auto currency = static_cast<CommerceCurrencyTypes>(won.currency);
        const bool isGems = currency == CommerceCurrencyTypes::Gem;
        if (!isGems && currency != CommerceCurrencyTypes::Coin) continue;
        SceneObject& display = isGems ? *m_gemReward : *m_coinReward;
        (isGems ? m_gemRewardText : m_coinRewardText)
            ->SetText("+" + std::to_string(won.amount) + " " +
                      ToUpperCase(Text(isGems ? "tooltip.gems_title" : "tooltip.coins_title")));
        CustomActivate(display, true);

        const size_t index = m_claimed.size();
        m_claimed.push_back({currency, static_cast<int>(won.amount), display});
        ++m_unanswered;
        const auto onAnswer = [this, index](Purchases::Answer answer) {
            --m_unanswered;
            if (index < m_claimed.size()) { // otherwise the popup has been opened anew
                m_claimed[index].isGranted = answer == Purchases::Answer::Bought;
                if (!m_claimed[index].isGranted) CustomActivate(*m_claimed[index].display, false);
            }
            if (m_unanswered == 0 && std::ranges::none_of(m_claimed, &Reward::isGranted)) m_rewards->SetActive(false);
        };
        Purchases::Buy(*product, product->prices.front(), /*count=*/1, WhileAlive(this, onAnswer),
                       s_levelUp.MakeMemo(level));
    }
    LevelUpNote().Forget(); // shown again, the popup would have nothing left to claim
}

void LevelUpPopup::OnShown()
{
    for (const Ref<SceneObject>& card : cards)
        CustomActivate(*card, true);
    if (m_gemReward->IsActive()) m_gemParticles->Play();
    if (m_coinReward->IsActive()) m_coinParticles->Play();
}

void LevelUpPopup::OnWillHide()
{
    constexpr int MostCoinIcons = 15, MostGemIcons = 40; // that fly to the top bar

    CustomActivate(*m_levelStar, false);
    for (const Ref<SceneObject>& card : cards)
        CustomActivate(*card, false);
    for (const Reward& reward : m_claimed) {
        CustomActivate(*reward.display, false);
        if (!reward.isGranted) continue;
        const int maxIcons = reward.currency == CommerceCurrencyTypes::Gem ? MostGemIcons : MostCoinIcons;
        TopBar::Instance()->AnimateCurrencyToTopBar(reward.display->GetTransform().GetPosition(), reward.currency,
                                                    std::min(reward.amount, maxIcons));
    }
    if (!cards.empty()) LevelUpNote().Forget(); // otherwise `ClaimRewards` has done so
}
