/*
 * Opens the popup for a player who lacks the energy to play, and checks what each offer gives and
 * takes. The fixture's constructor does the whole way from the home page to the popup, so a test
 * begins with the popup open and taps its offers by path. Purchases, flying bolts and closing
 * views need time, so the tests let the world run before they compare the view, the energy and the
 * balances. Several tests change the player's state behind the open popup, because an offer has to
 * be judged when it is tapped, not when it was shown.
 */
#include "menus/EnergyBar.h"
#include "menus/OutOfEnergyPopup.h"
#include "menus/TopBar.h"
#include "platform/device/AdService.h"
#include "services/ads/AdManager.h"
#include "services/commerce/EnergyMethods.h"
#include "tests/shop/ShopperOfTest.h"

namespace {

constexpr int Coins = ShopperOfTest::Coins, Gems = ShopperOfTest::Gems;
constexpr int StartEnergy = 2;

// Counts the videos that the player has started.
struct VideosOfTest : AdService {
    bool Exists() override { return true; }
    bool IsRewardedVideoReady() override { return true; }
    // Only counts. No callback follows from here, so the test itself has to report through
    // `AdManager` how a video ended.
    void ShowRewardedVideo() override { ++shown; }
    int shown = 0;
};

// A player who has just clicked on play, but has only 2 energy for a hand of cards that costs 9.
class PlayerShortOfEnergy : public ShopperOfTest {
public:
    // `money` maps each currency to its balance. The steps build on each other: the cards are
    // owned, then selected, then the energy is lowered, and only then can the shortage be computed
    // and the popup be reached.
    explicit PlayerShortOfEnergy(const std::map<int32_t, int64_t>& money) : ShopperOfTest(money)
    {
        // The inventory knows the cards with the prefix `b_`, the selection below without it.
        for (const char* card : {"b_crown", "b_mirror", "b_twin"})
            UserMethods::Player()->inventory->push_back({card, 1});
        TWUserState& state = UserMethods::PlayerState();
        state.SelectedBoosters = {"crown", "mirror", "twin"};
        state.SelectedBoostersLocal.reset();
        state.currentEnergy = StartEnergy;
        // Has to follow the selection and the energy, from which it is computed: 9 - 2 = 7. It
        // keeps this value while the tests change the energy.
        missing = EnergyMethods::AdditionalEnergyNeededForSelection();
        Touch::Tap(0, -44); // the home page's play button
        world.Run(3);
        Tap("menu/selection/lower/go", 1.5);
    }
    int GetEnergy() const { return UserMethods::PlayerState().currentEnergy; }

    int missing = 0; // how much energy the player needs to play
};

} // namespace

TEST(EnergyOffer, SellsTheMissingEnergy)
{
    PlayerShortOfEnergy menu({{Coins, 200}, {Gems, 0}});
    ASSERT_EQ(menu.View(), "out_of_energy_popup");
    Screen::Save("out_of_energy");
    menu.Tap("out_of_energy_popup/missing", 0.1);
    menu.Tap("out_of_energy_popup/missing", 1); // a double click must buy only once
    Screen::Save("energy_flies");
    menu.world.Run(3);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetEnergy(), StartEnergy + menu.missing);
    // Rounds up to whole parts: 7 missing energy gives (7 + 4) / 5 = 2 parts, so 30 coins are
    // paid. The player still gets just the 7, not 10.
    const int partsOfFive = (menu.missing + 4) / 5; // 15 coins each
    EXPECT_EQ(menu.GetBalance(Coins), 200 - 15 * partsOfFive);
}

TEST(EnergyOffer, FillsTheBarOnceTheBoltsFly)
{
    PlayerShortOfEnergy menu({{Coins, 1000}, {Gems, 0}});
    const EnergyBar& bar = TopBar::Instance()->GetEnergyBar();
    // The filling for 2 energy. The bar must show it again at the end, when a purchase has failed.
    const float percentBefore = bar.GetPercentFilled();
    // Brings the player back to 2 energy and opens the popup again. `pause` decides how far the
    // bar has settled from the last popup before the next one opens.
    const auto openAgain = [&](double pause) {
        EnergyMethods::TakeBackEnergy(menu.GetEnergy() - StartEnergy);
        menu.world.Run(pause);
        menu.Tap("menu/selection/lower/go", 1.5);
        ASSERT_EQ(menu.View(), "out_of_energy_popup");
        EXPECT_EQ(bar.GetObject().Find("move")->GetLayer(), "_MainPopup") << "the popup's shade covers the energy bar";
    };
    menu.Tap("out_of_energy_popup/all", 0.4);
    EXPECT_EQ(bar.GetPercentFilled(), percentBefore) << "the bar was filled before the bolts flew";
    menu.world.Run(4);
    EXPECT_EQ(bar.GetPercentFilled(), 1);

    openAgain(1);
    menu.Tap("out_of_energy_popup/all", 0.1);
    // The popup closes before its animation has begun. The energy is bought all the same, so the
    // bar must fill without the bolts.
    Touch::PressBack(); // before the bolts fly
    menu.world.Run(1);
    EXPECT_EQ(bar.GetPercentFilled(), 1);

    openAgain(1);
    Touch::PressBack();
    // A pause of 0.4 seconds is too short for the move to end. The end of the old move must not
    // put the bar back below the shade once the new popup is open.
    openAgain(0.4); // the bar is still moving back below the shade
    // From here on the backend answers purchases with an error, so the popup must show an alert
    // and the bar must fall back.
    LocalPeers::Current().GetBackend()->Answer<OstrelConnector::RequestPurchase2>(
        [](const auto&, BackendCall&) -> OstrelConnector::Purchase2Response { throw BackendError("not now"); });
    menu.Tap("out_of_energy_popup/all", 4);
    EXPECT_EQ(menu.View(), "alert");
    EXPECT_EQ(bar.GetPercentFilled(), percentBefore);
}

TEST(EnergyOffer, AcceptsGemsInPlaceOfMissingCoins)
{
    // The missing energy is sold in two parts for 15 coins each. A gem replaces the coins of the second one.
    PlayerShortOfEnergy menu({{Coins, 16}, {Gems, 3}});
    // 16 coins pay for one part of 15, but not for both, so this tap leads to the offer with gems
    // and buys nothing yet.
    menu.Tap("out_of_energy_popup/missing", 1.5);
    Screen::Save("energy_for_gems");
    menu.Tap("out_of_energy_popup/gems", 4);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetEnergy(), StartEnergy + menu.missing);
    // 16 - 15 = 1. The gem stands for the whole second part, so the odd coin stays with the
    // player.
    EXPECT_EQ(menu.GetBalance(Coins), 1);
    EXPECT_EQ(menu.GetBalance(Gems), 2);
}

TEST(EnergyOffer, SellsNoEnergyThatHasComeBackMeanwhile)
{
    PlayerShortOfEnergy menu({{Coins, 16}, {Gems, 3}});
    // All the missing energy comes back while the popup is open. The tap then has nothing to sell,
    // and just closes the popup.
    EnergyMethods::RefillEnergyAmount(menu.missing, /*withOverShoot=*/false);
    menu.Tap("out_of_energy_popup/missing", 1);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetBalance(Coins), 16);

    UserMethods::PlayerState().currentEnergy = StartEnergy;
    menu.Tap("menu/selection/lower/go", 1.5);
    menu.Tap("out_of_energy_popup/missing", 1.5);
    // Only 1 energy is missing now. The player has enough coins for that, and needs no gems.
    EnergyMethods::RefillEnergyAmount(menu.missing - 1, /*withOverShoot=*/false);
    // The offer on the screen was made for 7 energy, so the price has to be computed anew at the
    // tap: (1 + 4) / 5 = 1 part, for 15 of the 16 coins.
    menu.Tap("out_of_energy_popup/gems", 4);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetEnergy(), StartEnergy + menu.missing);
    EXPECT_EQ(menu.GetBalance(Coins), 1);
    EXPECT_EQ(menu.GetBalance(Gems), 3);
}

TEST(EnergyOffer, SellsNothingIfEnergyIsUnlimitedMeanwhile)
{
    PlayerShortOfEnergy menu({{Coins, 200}, {Gems, 3}});
    TWUserState& state = UserMethods::PlayerState();
    for (const char* offer : {"missing", "all"}) {
        ASSERT_EQ(menu.View(), "out_of_energy_popup");
        CommerceMethods::PurchaseUnlimitedEnergy(*CommerceMethods::GetProductWithName("Unlimited_energy_small"));
        menu.Tap(std::string("out_of_energy_popup/") + offer, 1);
        EXPECT_EQ(menu.View(), "home");
        EXPECT_EQ(menu.GetBalance(Coins), 200);
        // Ends the unlimited energy, so that the popup opens again for the next offer.
        state.UnlimitedEnergyTimestamp = 0;
        menu.Tap("menu/selection/lower/go", 1.5);
    }
}

TEST(EnergyOffer, SellsNothingWhileThePopupCloses)
{
    PlayerShortOfEnergy menu({{Coins, 200}, {Gems, 0}});
    // After 0.1 seconds the popup is still on its way out, so its button can still be hit.
    Touch::PressBack();
    menu.world.Run(0.1);
    menu.Tap("out_of_energy_popup/missing/button", 3); // the cell around the button reacts to taps, too
    EXPECT_EQ(menu.GetBalance(Coins), 200);
}

TEST(EnergyOffer, GivesTheMissingEnergyForAVideo)
{
    PlayerShortOfEnergy menu({{Coins, 3}, {Gems, 0}});
    // The video service is exchanged while the popup is closed, so that the popup finds it when it
    // opens again.
    Touch::PressBack();
    menu.world.Run(1);
    const auto videos = std::make_shared<VideosOfTest>();
    AdService::Use(videos);
    menu.Tap("menu/selection/lower/go", 1.5);
    Screen::Save("energy_for_video");
    menu.Tap("out_of_energy_popup/video");
    AdManager& ads = *AdManager::Instance();
    ads.OnRewardedVideoFail("no film");
    menu.Tap("out_of_energy_popup/video");
    EXPECT_EQ(videos->shown, 2) << "after a video has failed, the player must be able to start another";
    ads.OnRewardedVideoSuccess(AdManager::placementRewardedVideo);
    ads.OnRewardedClosed();
    menu.Tap("out_of_energy_popup/video", 4); // does nothing, since the popup is closing
    EXPECT_EQ(videos->shown, 2);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetEnergy(), StartEnergy + menu.missing);
}

TEST(EnergyOffer, LeadsToTheShopIfThePlayerHasTooLittleMoney)
{
    // 3 coins don't pay for a single part, and there are no gems to replace the rest.
    PlayerShortOfEnergy menu({{Coins, 3}, {Gems, 0}});
    menu.Tap("out_of_energy_popup/all", 1);
    ASSERT_EQ(menu.View(), "out_of_currency_popup");
    Screen::Save("out_of_coins_for_energy");
    Touch::PressBack();
    menu.world.Run(1);
    Screen::Save("out_of_energy_again");
    menu.Tap("out_of_energy_popup/missing", 1); // the popup must still react
    ASSERT_EQ(menu.View(), "out_of_currency_popup");
    menu.Tap("out_of_currency_popup/shop", 5);
    EXPECT_EQ(menu.View(), "shop");
    Screen::Save("shop_for_coins");
}
