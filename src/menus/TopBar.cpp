/*
 * Keeps the level, balances and energy on the bar in step with the player, the wallets and the
 * game's configuration. Events lead to a refresh by `UpdateTopBar` and `UpdateLevelBar`, or for a
 * single wallet to `ShowBalance`. A rise that isn't confirmed yet is held back until flying icons
 * arrive or `UpdateAfterPopups` has waited long enough. These delayed steps read the wallet when
 * their wait ends, so they show the balance of that moment. Popups only change the layer in which
 * the bar is drawn.
 */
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
    // The bar of the level depends on the highest level in the configuration, so it is filled
    // again when a configuration arrives.
    GameConfigMethods::OnGameConfigReceive().Add(this, [this] {
        UpdateTopBar();
        UpdateLevelBar();
    });
    // The level's caption contains a translated word, so it must be built again in the new
    // language.
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, &TopBar::ShowLevel);
    NavigationManager::Instance()->OnModalWillShow.Add(this, &TopBar::OnPopupWillShow);
    NavigationManager::Instance()->OnModalHidden.Add(this, &TopBar::OnPopupHidden);
}

void TopBar::OnEnable()
{
    CommerceMethods::CoinWalletRefreshedEvent().Add(this, &TopBar::OnCoinsChanged);
    CommerceMethods::GemsWalletRefreshedEvent().Add(this, &TopBar::OnGemsChanged);
    UserMethods::OnLogin().Add(this, &TopBar::OnLogin);
    // Before the login there is nothing to refresh, and `OnLogin` fills the bar later. Otherwise
    // the refresh makes up for wallet events that were missed while the bar was disabled.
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
    // A wallet that isn't available leaves its text as it is.
    if (CommerceMethods::CoinWalletAvailable()) m_coinText->SetText(std::to_string(CommerceMethods::AvailableCoins()));
    if (CommerceMethods::GemsWalletAvailable()) m_gemText->SetText(std::to_string(CommerceMethods::AvailableGems()));
    ShowLevel();
    m_energyBar->Setup();
    m_energyBar->UpdateCurrentEnergy();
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
    float width = m_maxOnBar; // at the highest level, the bar is full
    // The width is the share of the level that is done: with `minXp` 1000, `deltaXP` 400 and 1100
    // points, it is 180 * 100 / 400 = 45. With 1020 points it would be 9, which the limit below
    // raises to 35. The check of `deltaXP` also prevents a division by zero.
    if (level.level < GameConfigMethods::GetGameConfig().maxLevel && level.deltaXP > 0)
        width *= static_cast<float>(player->GetExperience() - level.minXp) / static_cast<float>(level.deltaXP);
    // A fill that is still running would go on changing the width after the reset to 0.
    KillTweens(*m_levelSlicedBar);
    m_levelSlicedBar->SetDimensions({0, Height});
    SizeTo(*m_levelSlicedBar, {std::max(std::min(width, m_maxOnBar), m_minimumOnBar), Height}, /*duration=*/1,
           Ease::InOutCubic);
}

// ---- balances ----

void TopBar::OnCoinsChanged(const CommerceWallet& wallet, bool animate)
{
    ShowBalance(*m_coinText, *m_coinsAnimation, wallet.amount, animate);
}

void TopBar::OnGemsChanged(const CommerceWallet& wallet, bool animate)
{
    ShowBalance(*m_gemText, *m_gemsAnimation, wallet.amount, animate);
}

// A lower balance is shown at once. A higher balance is shown at once only with `animate`, which means that the backend
// has confirmed it. Otherwise the text waits until the won coins or gems have flown into the bar. In case none fly,
// `UpdateAfterPopups` shows the balance later.
void TopBar::ShowBalance(TextMesh& text, SceneObject& light, int64_t amount, bool animate)
{
    const int64_t shown = NumberIn(text); // the balance that the bar shows so far
    // With 500 shown, a wallet of 480 counts down without a light. One of 700 counts up and lights
    // up if `animate` is set; if not, the text stays at 500 and the late update is started.
    if (amount < shown || animate) UpdateScore(text, amount);
    if (amount <= shown) return;
    if (animate) return LightUp(light);
    // Just one late update waits at a time, and a further rise starts the wait afresh.
    m_lateUpdate.Stop();
    m_lateUpdate = StartSequence(UpdateAfterPopups());
}

Sequence TopBar::UpdateAfterPopups()
{
    constexpr float LongestFlight = 6; // seconds

    co_await Until([] { return NavigationManager::Instance()->StackSize() <= 1; }); // only the page
    co_await Seconds(LongestFlight);
    UpdateTopBar();
}

void TopBar::UpdateScore(TextMesh& text, int64_t score)
{
    // Each text has its own entry, made at its first use. Coins and gems can therefore count at
    // the same time, while a new count for the same text replaces the old one instead of both
    // writing to it.
    RunningSequence& count = m_runningCounts[&text];
    count.Stop();
    count = StartSequence(CountTo(text, score));
}

void TopBar::LightUp(SceneObject& light)
{
    constexpr float LightDuration = 5; // seconds

    CustomActivate(light, true);
    // The callback runs after this method has returned, so it holds a `Ref` of its own.
    CallLater(LightDuration, [light = Ref(light)] { CustomActivate(*light, false); });
}

void TopBar::AnimateCurrencyToTopBar(Vector3 fromPosition, CommerceCurrencyTypes currency, int amount)
{
    const bool isCoin = currency == CommerceCurrencyTypes::Coin;
    Audio::Post(isCoin ? "CURRENCY_START_FLYING" : "CURRENCY_GEM_START_FLYING");
    const FlyingIcons swarm{.icon = isCoin ? *m_coinTemplate : *m_gemTemplate,
                            .amount = amount,
                            .duration = m_durationAnim,
                            .variation = m_durationVariation,
                            .rotates = true};
    const Vector3 target = (isCoin ? m_coinTarget : m_gemTarget)->GetPosition();
    const float arrival = swarm.Fly(GetObject(), fromPosition, target);
    const float delay = amount > 0 ? arrival : m_durationAnim; // without icons, the balance still changes after a while
    StartSequence(UpdateAfterArrival(isCoin, delay));
}

Sequence TopBar::UpdateAfterArrival(bool isCoin, float delay)
{
    co_await Seconds(delay);
    Audio::Post(isCoin ? "CURRENCY_COIN_INCREASE" : "CURRENCY_GEM_INCREASE");
    LightUp(isCoin ? *m_coinsAnimation : *m_gemsAnimation);
    // Counts to the wallet's balance, not by the amount that flew, so several flights at once
    // can't add up to a wrong number.
    UpdateScore(isCoin ? *m_coinText : *m_gemText,
                isCoin ? CommerceMethods::AvailableCoins() : CommerceMethods::AvailableGems());
}

// ---- position and layer ----

Vector3 TopBar::GetPositionOfEnergyBar() const { return m_energyBar->GetTransform().GetPosition(); }
float TopBar::GetHeightOfBackground() const { return m_background->GetDimensions().y; }

void TopBar::OnPopupWillShow(ViewController& popup)
{
    // A popup without the bar sends it to the default layer even if a popup below had raised it.
    // `OnPopupHidden` raises it again afterwards.
    if (popup.m_showTopBar)
        ChangeObjectsToPopupLayer();
    else
        ChangeObjectsToDefaultLayer();
}

// Below the hidden popup, another one may be open that shows the bar, too.
void TopBar::OnPopupHidden(ViewController& popup)
{
    const ViewController* top = NavigationManager::Instance()->CurrentView();
    // If popup B without the bar closes above popup A with the bar, the first case raises the bar
    // again. If neither shows it, the layer stays as it is.
    if (top && top->isPopup && top->m_showTopBar)
        ChangeObjectsToPopupLayer();
    else if (popup.m_showTopBar)
        ChangeObjectsToDefaultLayer();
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

// In the layer that is seen in perspective, the bar is moved along z so far that it looks as large as before.
Sequence TopBar::ChangeLayer(std::string_view layer, float delay)
{
    // `layer` is only a view, so its text must outlive this wait.
    if (delay > 0) co_await Seconds(delay);
    float z = 0;
    const Camera& camera = *Camera::ForLayer(layer);
    if (!camera.IsOrthographic()) {
        const float distance = -camera.GetTransform().GetPosition().z;
        // With this camera at z = -10, a main view 20 wide and a view 10 wide here, the ratio is
        // 2. For a bar at z = 0, the shift is 10 * (2 - 1) = 10, which puts it 20 away from the
        // camera, where the view is 20 wide as well. The bar's own z is subtracted below because
        // the result is used as a local position.
        const float widthRatio = Camera::Main()->GetExtents().Width() / camera.GetExtents().Width();
        // At `distance * widthRatio` from this camera, it shows as much as the main camera.
        z = distance * (widthRatio - 1) - GetTransform().GetPosition().z;
    }
    // For an orthographic camera z is still 0, which undoes an earlier shift for the perspective
    // layer.
    m_progressBars->GetTransform().SetLocalPosition({0, 0, z});
    TWUtils::SetLayer(*m_progressBars, layer);
}
