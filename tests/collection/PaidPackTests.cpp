#include "collection/packs/UnfinishedPack.h"
#include "menus/TabBar.h"
#include "services/commerce/Purchases.h"
#include "tests/collection/PackOfTest.h"
#include "tests/support/PhoneOfTest.h"

namespace {

struct PaidPacks : testing::Test, PackOfTest {
    // Takes money from the player, as if it was spent before.
    void Spend(int currency, int64_t amount)
    {
        GetBooks().Book(UserMethods::Player()->userId, currency, -amount, "test", /*now=*/0);
        CommerceMethods::UpdateAvailableCoins();
        CommerceMethods::UpdateAvailableGems();
        world.Run(1);
    }
    // Opens the menus anew, as at the next start of the game.
    void Restart()
    {
        OpenMenusWithoutPopups();
        Methods::QueueExecutor()->Executor = network;
        world.Run(1);
    }
    // Taps beside the cards, which closes the view.
    void Leave()
    {
        Touch::Tap(0, 600);
        world.Run(1);
    }
    // Picks a card that the player doesn't own yet.
    std::shared_ptr<const Booster> PickNewCard()
    {
        RevealCardEffect& card = NewCard();
        Pick(card);
        return card.GetBooster();
    }
    void PickAndKeepNewCard()
    {
        const auto wanted = PickNewCard();
        Tap("pack_open/bottom/bar/keep", 3);
        EXPECT_EQ(CountOwned(*wanted), 1);
        EXPECT_EQ(View(), "shop");
    }
};

} // namespace

// The player has too few gems for another pick, and too few coins to buy gems.
TEST_F(PaidPacks, GiveTheirCardIfThePlayerLeavesForTheShop)
{
    constexpr int SpentGems = 20, SpentCoins = 1100;
    Spend(Gems, SpentGems);
    Spend(Coins, SpentCoins);
    OpenAndDeal();
    const auto picked = PickNewCard();
    Tap("pack_open/bottom/bar/again", 1);
    Tap("pack_open/bottom/gems/0", 1); // tries to buy gems for coins
    ASSERT_EQ(View(), "out_of_currency_popup");
    Touch::PressBack();
    world.Run(1);
    EXPECT_EQ(Find("menu/top/bars").GetLayer(), "_MainPopup") << "the balances must stay visible";
    Tap("pack_open/bottom/gems/0", 1);
    Tap("out_of_currency_popup/shop", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(CountOwned(*picked), 1);
    Restart();
    EXPECT_EQ(View(), "home");
    EXPECT_EQ(CountOwned(*picked), 1);
    EXPECT_EQ(GetBalance(Gems), StartGems - SpentGems - PackPrice);
    EXPECT_EQ(GetBalance(Coins), StartCoins - SpentCoins);
}

TEST_F(PaidPacks, GiveTheirCardAfterAnOutage)
{
    OpenAndDeal();
    const auto picked = PickNewCard();
    network->failsPurchases = true;
    Tap("pack_open/bottom/bar/keep", 60); // until the game gives up
    ASSERT_EQ(View(), "alert");
    Touch::PressBack();
    world.Run(1);
    Touch::PressBack(); // leaves, so the game tries once more to keep the card
    world.Run(60);
    EXPECT_EQ(View(), "shop");
    Restart();
    world.Run(60); // the game tries again, in vain
    EXPECT_EQ(CountOwned(*picked), 0);

    OpenPage(ShopPage);
    TapProduct("booster_pack_premium_picker"); // a tap on any pack continues with the unfinished one
    WaitFor([] { return Find("pack_open/bottom/bar").IsActive(); });
    world.Run(1);
    Screen::Save("pack_card_that_waits");
    network->failsPurchases = false;
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(CountOwned(*picked), 1);
    EXPECT_EQ(GetBalance(Gems), StartGems - PackPrice);
}

TEST_F(PaidPacks, GiveTheirCardAfterAnOutageWithoutARestart)
{
    OpenAndDeal();
    const auto picked = PickNewCard();
    network->failsPurchases = true;
    Tap("pack_open/bottom/bar/keep", 60); // until the game gives up
    Touch::PressBack();                   // closes the alert
    world.Run(1);
    Touch::PressBack(); // leaves, so the game tries once more to keep the card
    world.Run(60);
    ASSERT_EQ(View(), "shop");
    network->failsPurchases = false;
    TapProduct("booster_pack_premium_picker");
    world.Run(4);
    ASSERT_EQ(View(), "pack_open");
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(CountOwned(*picked), 1);
}

TEST_F(PaidPacks, DealNewCardsIfTheGameWasClosedWhileThePlayerPaidForAnotherPick)
{
    OpenAndDeal();
    const auto unwanted = PickNewCard();
    network->delay = 5; // the game is closed before the answer
    Tap("pack_open/bottom/bar/again", 0.1);
    network->delay = 0;
    Restart();
    WaitForCards();
    world.Run(1.5);
    EXPECT_EQ(CountOwned(*unwanted), 0) << "the card that the player gave up was kept";
    EXPECT_EQ(GetBalance(Gems), StartGems - PackPrice - RepickPrice);
    const auto wanted = PickNewCard();
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(CountOwned(*wanted), 1);
}

TEST_F(PaidPacks, ReopenOnceNothingElseIsOpen)
{
    Open();
    network->isBroken = true;
    Buy();
    world.Run(9); // after 8 seconds without an answer, the view can be closed
    Leave();
    EXPECT_EQ(View(), "shop");
    OpenPage(HomePage);
    Tap("menu/pages/home/upper/settings", 1);
    network->isBroken = false;
    world.Run(60); // until the game has tried again
    EXPECT_EQ(View(), "settings_view") << "the pack has opened over the settings";
    Touch::PressBack();
    WaitForCards();
    world.Run(1.5);
    Touch::Tap(0, 640); // beside the cards; must not close the view now
    world.Run(1);
    const auto wanted = PickNewCard();
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(CountOwned(*wanted), 1);
    EXPECT_EQ(GetBalance(Gems), StartGems - PackPrice);
}

// The player continues with the pack before it reopens by itself.
TEST_F(PaidPacks, ContinueAtTheNextTapOnAnyPack)
{
    OpenAndDeal();
    const auto unwanted = PickNewCard();
    network->isBroken = true;
    Tap("pack_open/bottom/bar/again", 9); // after 8 seconds without an answer, the view can be closed
    Leave();
    EXPECT_EQ(View(), "shop");
    TapProduct("booster_pack_premium_picker");
    EXPECT_EQ(View(), "pack_open");
    network->isBroken = false;
    WaitForCards(8);
    world.Run(4);
    PickAndKeepNewCard();
    EXPECT_EQ(CountOwned(*unwanted), 0);
    EXPECT_EQ(GetBalance(Gems), StartGems - PackPrice - RepickPrice);
}

// The game showed more money than the player had, and was closed before the backend refused the purchase. The player
// must not pick a card that the backend won't give.
TEST(UnpaidPack, IsNotOpenedAtTheNextStart)
{
    PhoneOfTest phone;
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState();
    PhoneOfTest::SetPlayerName();
    phone.world->Run(1);
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    const auto pack = CommerceMethods::GetBoosterPackProduct();
    CommerceMethods::LocalPredictGemChange(100); // only the game believes in these gems
    Purchases::Buy(*pack, pack->prices.front(), /*count=*/1, /*receiver=*/nullptr,
                   UnfinishedPack().Save(*pack, /*picked=*/nullptr));
    phone.world->Run(1);
    EXPECT_TRUE(UnfinishedPack().GetProduct());
    phone.Start();
    EXPECT_FALSE(UnfinishedPack().GetProduct()) << "the game still believes that the pack is paid for";
    EXPECT_EQ(MenuOfTest::View(), "home");
}
