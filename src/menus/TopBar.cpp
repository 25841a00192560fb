#include "menus/TopBar.h"

#include "menus/CountingText.h"
#include "menus/EnergyBar.h"
#include "menus/FlyingIcons.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TopBar)

using SceneObjectExtensions::CustomActivate;

void TopBar::OnStart()
{
    Singleton::OnStart();
    UpdateTopBar();
    GameConfigMethods::OnGameConfigReceive().Add(this, [this] {
        UpdateTopBar();
        UpdateLevelBar();
    });
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, &TopBar::ShowLevel);
    NavigationManager::Instance()->OnModalWillShow.Add(this, &TopBar::OnPopupWillShow);
    NavigationManager::Instance()->OnModalHidden.Add(this, &TopBar::OnPopupHidden);
}

void TopBar::OnEnable()
{
    CommerceMethods::CoinWalletRefreshedEvent().Add(this, &TopBar::OnCoinsChanged);
    CommerceMethods::GemsWalletRefreshedEvent().Add(this, &TopBar::OnGemsChanged);
    UserMethods::OnLogin().Add(this, &TopBar::OnLogin);
    if (!UserMethods::LoggedIn()) return;
    UpdateTopBar();
    UpdateLevelBar();
}

void TopBar::OnDisable()
{
    CommerceMethods::CoinWalletRefreshedEvent().Remove(this, &TopBar::OnCoinsChanged);
    CommerceMethods::GemsWalletRefreshedEvent().Remove(this, &TopBar::OnGemsChanged);
    UserMethods::OnLogin().Remove(this, &TopBar::OnLogin);
}

void TopBar::OnLogin(TarnwickUser&)
{
    UpdateTopBar();
    UpdateLevelBar();
}

void TopBar::UpdateTopBar()
{
    if (CommerceMethods::CoinWalletAvailable()) m_coinText->SetText(std::to_string(CommerceMethods::AvailableCoins()));
    if (CommerceMethods::GemsWalletAvailable()) m_gemText->SetText(std::to_string(CommerceMethods::AvailableGems()));
    ShowLevel();
    m_energyBar->Setup();
    m_energyBar->UpdateCurrentEnergy(0, 0.4f, -1);
}

void TopBar::ShowLevel()
{
    const auto player = UserMethods::Player();
    if (!player) return;
    const std::string level = std::to_string(player->GetLevel());
    m_levelIndicator->SetText(level);
    m_levelText->SetText(ToUpperCase(Text("ui.level")) + " " + level);
}

void TopBar::UpdateLevelBar()
{
    constexpr float Height = 34;

    const auto player = UserMethods::Player();
    if (!player) return;
    const LevelConfig level = player->GetLevelConfig();
    float width = m_maxOnBar;
    if (level.level < GameConfigMethods::GetGameConfig().maxLevel && level.deltaXP > 0)
        width *= static_cast<float>(player->GetExperience() - level.minXp) / static_cast<float>(level.deltaXP);
    KillTweens(*m_levelSlicedBar);
    m_levelSlicedBar->SetDimensions({0, Height});
    SizeTo(*m_levelSlicedBar, {std::max(std::min(width, m_maxOnBar), m_minimumOnBar), Height}, 1, Ease::InOutCubic);
}

// ---- balances ----

void TopBar::OnCoinsChanged(const CommerceWallet& wallet, bool animate)
{
    ShowWallet(*m_coinText, *m_coinsAnimation, wallet.amount, animate);
}

void TopBar::OnGemsChanged(const CommerceWallet& wallet, bool animate)
{
    ShowWallet(*m_gemText, *m_gemsAnimation, wallet.amount, animate);
}

// What was spent shows at once. What was won shows when the backend confirms it, or when its icons fly in. None come if
// the player has left before the answer: then `UpdateLater` shows it.
void TopBar::ShowWallet(TextMesh& text, SceneObject& light, int64_t amount, bool animate)
{
    const int64_t shown = NumberIn(text);
    if (amount < shown || animate) UpdateScore(text, amount);
    if (amount <= shown) return;
    if (animate) return ShowGrowth(light);
    m_lateUpdate.Stop();
    m_lateUpdate = StartSequence(UpdateLater());
}

Sequence TopBar::UpdateLater()
{
    constexpr float LongestFlight = 6;

    co_await Until([] { return NavigationManager::Instance()->StackSize() <= 1; });
    co_await Seconds(LongestFlight);
    UpdateTopBar();
}

void TopBar::UpdateScore(TextMesh& text, int64_t score)
{
    RunningSequence& count = m_counts[&text];
    count.Stop();
    count = StartSequence(CountTo(text, score));
}

void TopBar::ShowGrowth(SceneObject& light)
{
    constexpr float Seconds = 5;

    CustomActivate(light, true);
    CallLater(Seconds, [light = Ref(light)] { CustomActivate(*light, false); });
}

void TopBar::AnimateCurrencyToTopBar(Vector3 fromPosition, CommerceCurrencyTypes currency, int amount)
{
    const bool isCoin = currency == CommerceCurrencyTypes::Coin;
    Audio::Post(isCoin ? "CURRENCY_START_FLYING" : "CURRENCY_GEM_START_FLYING");
    const FlyingIcons swarm{isCoin ? *m_coinTemplate : *m_gemTemplate, amount, m_durationAnim, m_durationVariation,
                            true};
    const Vector3 target = (isCoin ? m_coinTarget : m_gemTarget)->GetPosition();
    const float arrival = swarm.Fly(GetObject(), fromPosition, target);
    StartSequence(UpdateAfterArrival(isCoin, amount > 0 ? arrival : m_durationAnim));
}

Sequence TopBar::UpdateAfterArrival(bool isCoin, float delay)
{
    co_await Seconds(delay);
    Audio::Post(isCoin ? "CURRENCY_COIN_INCREASE" : "CURRENCY_GEM_INCREASE");
    ShowGrowth(isCoin ? *m_coinsAnimation : *m_gemsAnimation);
    UpdateScore(isCoin ? *m_coinText : *m_gemText,
                isCoin ? CommerceMethods::AvailableCoins() : CommerceMethods::AvailableGems());
}

// ---- its place ----

Vector3 TopBar::GetPositionOfEnergyBar() const { return m_energyBar->GetTransform().GetPosition(); }
float TopBar::GetHeightOfBackground() const { return m_background->GetDimensions().y; }

void TopBar::OnPopupWillShow(ViewController& popup)
{
    if (popup.m_showTopBar)
        ChangeObjectsToPopupLayer(0);
    else
        ChangeObjectsToDefaultLayer(0);
}

// The popup below it may want the bar too.
void TopBar::OnPopupHidden(ViewController& popup)
{
    const ViewController* top = NavigationManager::Instance()->CurrentView();
    if (top && top->isPopup && top->m_showTopBar)
        ChangeObjectsToPopupLayer(0);
    else if (popup.m_showTopBar)
        ChangeObjectsToDefaultLayer(0);
}

void TopBar::ChangeObjectsToPopupLayer(float delay)
{
    StartSequence(ChangeLayer(TWUtils::m_mainPopupLayerName, delay));
}

void TopBar::ChangeObjectsToDefaultLayer(float delay)
{
    StartSequence(ChangeLayer(TWUtils::m_defaultLayerName, delay));
}

void TopBar::ChangeObjectsToPerspectiveLayer(float delay)
{
    StartSequence(ChangeLayer(TWUtils::m_mainPerspectiveLayerName, delay));
}

// In perspective the bar moves as far back or forward as it takes to look the same.
Sequence TopBar::ChangeLayer(std::string_view layer, float delay)
{
    if (delay > 0) co_await Seconds(delay);
    float place = 0;
    const Camera& camera = *Camera::ForLayer(layer);
    if (!camera.IsOrthographic()) {
        const float distance = -camera.GetTransform().GetPosition().z;
        const float smaller = Camera::Main()->GetExtents().Width() / camera.GetExtents().Width();
        place = distance * (smaller - 1) - GetTransform().GetPosition().z;
    }
    m_progressBars->GetTransform().SetLocalPosition({0, 0, place});
    TWUtils::SetLayer(*m_progressBars, layer);
}
