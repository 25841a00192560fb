#pragma once

#include "platform/objects/Singleton.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "ui/scrolling/ScreenBar.h"

#include <cstdint>
#include <map>
#include <string_view>

class EnergyBar;
class SceneObject;
class SlicedSprite;
class TextMesh;
class Transform;
class ViewController;
struct TarnwickUser;
namespace OstrelConnector {
struct CommerceWallet;
}

// Shows the player's level, coins, gems and energy along the upper edge of the menus. The bar stays active when the
// page changes, so animations that a change of the page mustn't end belong here.
class TopBar : public Singleton<TopBar>, public ScreenBar {
public:
    // Shows the player's current level, coins, gems and energy, but leaves the bar of the level as it is.
    void UpdateTopBar();
    // Fills the bar of the level, starting from empty.
    void UpdateLevelBar();

    // Lets coins or gems fly from a position in the world into the bar, whose balance then counts to what the wallet
    // holds. Doesn't change the wallet.
    void AnimateCurrencyToTopBar(Vector3 fromPosition, CommerceCurrencyTypes currency, int amount);
    // Lets any text, not only those of the bar, count up or down to `score` within half a second.
    void UpdateScore(TextMesh& text, int64_t score);

    EnergyBar& GetEnergyBar() const { return *m_energyBar; }
    Vector3 GetPositionOfEnergyBar() const;
    float GetHeightOfBackground() const override;

    // Moves the bar above the shade of popups, below it, or among the objects that are seen in perspective.
    // `delay` is in seconds.
    void ChangeObjectsToPopupLayer(float delay = 0);
    void ChangeObjectsToDefaultLayer(float delay = 0);
    void ChangeObjectsToPerspectiveLayer(float delay = 0);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnLogin(TarnwickUser& user);
    void ShowLevel();
    void OnCoinsChanged(const OstrelConnector::CommerceWallet& wallet, bool animate);
    void OnGemsChanged(const OstrelConnector::CommerceWallet& wallet, bool animate);
    void ShowBalance(TextMesh& text, SceneObject& light, int64_t amount, bool animate);
    void LightUp(SceneObject& light);
    Sequence UpdateAfterPopups();
    Sequence UpdateAfterArrival(bool isCoin, float delay);
    Sequence ChangeLayer(std::string_view layer, float delay);
    void OnPopupWillShow(ViewController& popup);
    void OnPopupHidden(ViewController& popup);

    Ref<SceneObject> m_progressBars; // everything that the bar shows
    Ref<TextMesh> m_coinText;
    Ref<TextMesh> m_gemText;
    Ref<SceneObject> m_coinsAnimation; // a light, shown for a moment when the balance has grown
    Ref<SceneObject> m_gemsAnimation;  // the same for gems
    Ref<TextMesh> m_levelText;         // "LEVEL 12"
    Ref<TextMesh> m_levelIndicator;    // "12"
    Ref<SlicedSprite> m_levelSlicedBar;
    Ref<SceneObject> m_coinTemplate; // flies into the bar
    Ref<SceneObject> m_gemTemplate;
    Ref<Transform> m_coinTarget; // where the flying coins arrive
    Ref<Transform> m_gemTarget;
    float m_durationAnim = 1.5f;       // seconds for a flight as long as the screen is high
    float m_durationVariation = 0.25f; // by what fraction of `m_durationAnim` an icon's time may differ
    float m_minimumOnBar = 35;         // least width of the level's bar
    float m_maxOnBar = 180;            // width of the full bar
    Ref<SlicedSprite> m_background;
    Ref<EnergyBar> m_energyBar;
    std::map<const TextMesh*, RunningSequence> m_runningCounts; // by the text that they change
    RunningSequence m_lateUpdate;                               // of `UpdateAfterPopups`
    PUBLISH(TopBar, Singleton<TopBar>, m_progressBars, m_coinText, m_gemText, m_coinsAnimation, m_gemsAnimation,
            m_levelText, m_levelIndicator, m_levelSlicedBar, m_coinTemplate, m_gemTemplate, m_coinTarget, m_gemTarget,
            m_durationAnim, m_durationVariation, m_minimumOnBar, m_maxOnBar, m_background, m_energyBar)
};
