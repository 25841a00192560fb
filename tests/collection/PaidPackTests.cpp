#include "collection/packs/UnfinishedPack.h"
#include "menus/TabBar.h"
#include "services/commerce/Purchases.h"
#include "tests/collection/PackOfTest.h"
#include "tests/support/PhoneOfTest.h"

namespace {

constexpr int Coins = 1, Gems = 10;

struct PaidPacks : testing::Test, PackOfTest {
    void Spend(int currency, int64_t amount)
    {
        GetBooks().Book(UserMethods::Player()->userId, currency, -amount, "test", 0);
        CommerceMethods::UpdateAvailableCoins();
        CommerceMethods::UpdateAvailableGems();
        world.Run(1);
    }
    void Restart()
    {
        OpenQuietMenus();
        Methods::QueueExecutor()->Executor = network;
        world.Run(1);
    }
    // Beside the cards.
    void Leave()
    {
        Touch::Tap(0, 600);
        world.Run(1);
    }
    // Picks a card that the player doesn't have yet.
    std::shared_ptr<const Booster> PickNewCard()
    {
        RevealCardEffect& card = NewCard();
        Pick(card);
        return card.GetBooster();
    }
    void KeepNewCard()
    {
        const auto wanted = PickNewCard();
        Tap("pack_open/bottom/bar/keep", 3);
        EXPECT_EQ(Owns(*wanted), 1);
        EXPECT_EQ(View(), "shop");
    }
};

} // namespace

// With too few gems for another pick, and too few coins for more gems.
TEST_F(PaidPacks, GiveTheirCardToWhoLeavesForTheShop)
{
    Spend(Gems, 20);
    Spend(Coins, 1100);
    OpenAndDeal();
    const auto picked = PickNewCard();
    Tap("pack_open/bottom/bar/again", 1);
    Tap("pack_open/bottom/gems/0", 1);
    ASSERT_EQ(View(), "out_of_currency_popup");
    Touch::PressBack();
    world.Run(1);
    EXPECT_EQ(Find("menu/top/bars").GetLayer(), "_MainPopup") << "the purse stays in sight";
    Tap("pack_open/bottom/gems/0", 1);
    Tap("out_of_currency_popup/shop", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(Owns(*picked), 1);
    Restart();
    EXPECT_EQ(View(), "home");
    EXPECT_EQ(Owns(*picked), 1);
    EXPECT_EQ(Has(Gems), 4);
    EXPECT_EQ(Has(Coins), 150);
}

TEST_F(PaidPacks, GiveTheirCardAfterAnOutage)
{
    OpenAndDeal();
    const auto picked = PickNewCard();
    network->isRefusing = true;
    Tap("pack_open/bottom/bar/keep", 60);
    ASSERT_EQ(View(), "alert");
    Touch::PressBack();
    world.Run(1);
    Touch::PressBack();
    world.Run(60); // tried once more, and refused
    EXPECT_EQ(View(), "shop");
    Restart();
    world.Run(60);
    EXPECT_EQ(Owns(*picked), 0);

    OpenPage(0);
    TapProduct("booster_pack_premium_picker"); // any pack leads to the card that still waits
    WaitFor([] { return Find("pack_open/bottom/bar").IsActive(); });
    world.Run(1);
    Screen::Save("pack_card_that_waits");
    network->isRefusing = false;
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(Owns(*picked), 1);
    EXPECT_EQ(Has(Gems), 24);
}

// Without a new start in between.
TEST_F(PaidPacks, CanBeKeptWhenTheOutageIsOver)
{
    OpenAndDeal();
    const auto picked = PickNewCard();
    network->isRefusing = true;
    Tap("pack_open/bottom/bar/keep", 60);
    Touch::PressBack();
    world.Run(1);
    Touch::PressBack();
    world.Run(60); // tried once more, and refused
    ASSERT_EQ(View(), "shop");
    network->isRefusing = false;
    TapProduct("booster_pack_premium_picker");
    world.Run(4);
    ASSERT_EQ(View(), "pack_open");
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(View(), "shop");
    EXPECT_EQ(Owns(*picked), 1);
}

TEST_F(PaidPacks, DealAgainWhatWasPaidWhenTheGameEnded)
{
    OpenAndDeal();
    const auto unwanted = PickNewCard();
    network->delay = 5;
    Tap("pack_open/bottom/bar/again", 0.1);
    network->delay = 0;
    Restart();
    WaitFor([] { return Cards().size() == 9; });
    world.Run(1.5);
    EXPECT_EQ(Owns(*unwanted), 0);
    EXPECT_EQ(Has(Gems), 14);
    const auto wanted = PickNewCard();
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(Owns(*wanted), 1);
}

TEST_F(PaidPacks, ComeBackWhenNothingElseIsOpen)
{
    Open();
    network->isBroken = true;
    Buy();
    world.Run(9);
    Leave();
    EXPECT_EQ(View(), "shop");
    OpenPage(2);
    Tap("menu/pages/home/upper/settings", 1);
    network->isBroken = false;
    world.Run(60);
    EXPECT_EQ(View(), "settings_view") << "the player is busy";
    Touch::PressBack();
    WaitFor([] { return Cards().size() == 9; });
    world.Run(1.5);
    Touch::Tap(0, 640); // beside the cards
    world.Run(1);
    const auto wanted = PickNewCard();
    Tap("pack_open/bottom/bar/keep", 3);
    EXPECT_EQ(Owns(*wanted), 1);
    EXPECT_EQ(Has(Gems), 24);
}

// The player continues with the pack before it comes back by itself.
TEST_F(PaidPacks, GoOnAtTheNextTapOnAnyPack)
{
    OpenAndDeal();
    const auto unwanted = PickNewCard();
    network->isBroken = true;
    Tap("pack_open/bottom/bar/again", 9);
    Leave();
    EXPECT_EQ(View(), "shop");
    TapProduct("booster_pack_premium_picker");
    EXPECT_EQ(View(), "pack_open");
    network->isBroken = false;
    WaitFor([] { return Cards().size() == 8; });
    world.Run(4);
    KeepNewCard();
    EXPECT_EQ(Owns(*unwanted), 0);
    EXPECT_EQ(Has(Gems), 14);
}

// The game showed more money than there was, and ended before the answer. The player mustn't pick a card that never
// comes.
TEST(UnpaidPack, IsNotOpenedAtTheNextStart)
{
    PhoneOfTest phone;
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState();
    PhoneOfTest::HaveAName();
    phone.world->Run(1);
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    const auto pack = CommerceMethods::GetBoosterPackProduct();
    CommerceMethods::LocalPredictGemChange(100);
    Purchases::Buy(*pack, pack->prices.front(), 1, nullptr, UnfinishedPack().Save(*pack, nullptr));
    phone.world->Run(1);
    EXPECT_TRUE(UnfinishedPack().GetPack());
    phone.Start();
    EXPECT_FALSE(UnfinishedPack().GetPack());
    EXPECT_EQ(MenuOfTest::View(), "home");
}
