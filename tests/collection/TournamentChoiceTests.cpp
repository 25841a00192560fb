#include "collection/BoosterSelectionView.h"
#include "menus/BoosterMenuCard.h"
#include "peers/backend/Books.h"
#include "services/Methods.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "tests/collection/ChoiceOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

TEST_F(ChoiceOfTest, OfATournamentHasCardsThatAreUsedUp)
{
    UserMethods::PlayerState().TournamentBoosterUsages = {"lucky_dice", "meteor"};
    OpenPage(4);
    auto& selection = *Find("menu/selection").GetComponent<BoosterSelectionView>();
    selection.Show(BoosterSelectType::Tournament);
    SceneObjectExtensions::CustomActivate(selection.GetObject(), true, 0.4f);
    world.Run(3);
    Screen::Save("selection_tournament");
    const auto& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament);

    TapOn(CardInList("first_aid"));
    TapOn(CardInList("lucky_dice"), 2);
    EXPECT_EQ(View(), "card_info_popup");
    Screen::Save("card_recharge");
    const int64_t coins = CommerceMethods::AvailableCoins();
    Tap("card_info_popup/panel/recharge", 3);
    EXPECT_EQ(hand, (Hand{"first_aid", "lucky_dice", ""})) << "it is chosen as well";
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 25);
    EXPECT_EQ(UserMethods::PlayerState().TournamentBoosterUsages, Hand{"meteor"});
    Screen::Save("selection_recharged");

    CommerceMethods::LocalPredictCoinChange(-CommerceMethods::AvailableCoins());
    selection.GetScrollRect().ScrollToY(160);
    world.Run(1);
    TapOn(CardInList("meteor"), 2);
    Tap("card_info_popup/panel/recharge", 2);
    EXPECT_EQ(View(), "out_of_currency_popup");
    Back();
    Back();
    EXPECT_EQ(View(), "tournaments");
    TapOn(CardInList("meteor"), 2);
    Tap("card_info_popup/panel/recharge", 2);
    Tap("out_of_currency_popup/shop", 5);
    EXPECT_EQ(View(), "shop");
    EXPECT_FALSE(IsChoosing());
}

// The answer comes late, and the game showed more money than there was.
TEST_F(ChoiceOfTest, ARechargedCardIsThereUntilItIsRefused)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    TWUserState& run = UserMethods::PlayerState();
    run.ActiveTournamentTier = "iron";
    run.TournamentUUID = "r1";
    run.TournamentBoosterUsages = {"lucky_dice"};
    OpenPage(4);
    auto& selection = *Find("menu/selection").GetComponent<BoosterSelectionView>();
    selection.Show(BoosterSelectType::Tournament);
    SceneObjectExtensions::CustomActivate(selection.GetObject(), true, 0.4f);
    world.Run(3);
    const auto& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament);
    const auto hasPadlock = [] { return InfoOf("lucky_dice").GetParent()->Find("recharge")->IsActive(); };
    const int64_t coins = books.GetBalance(player, 1);
    books.Book(player, 1, -coins, "test", 0);
    network->delay = 3;
    TapOn(CardInList("lucky_dice"), 1);
    Tap("card_info_popup/panel/recharge", 1);
    EXPECT_EQ(hand, (Hand{"lucky_dice", "", ""}));
    EXPECT_FALSE(hasPadlock());
    world.Run(12);
    EXPECT_EQ(View(), "out_of_currency_popup");
    Screen::Save("selection_recharge_refused");
    Back();
    EXPECT_TRUE(hasPadlock());
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 0);

    network->delay = 0;
    books.Book(player, 1, coins, "test", 0);
    CommerceMethods::UpdateAvailableCoins();
    world.Run(6);
    TapOn(InfoOf("lucky_dice"), 1);
    Tap("card_info_popup/panel/recharge", 2);
    EXPECT_EQ(hand, (Hand{"lucky_dice", "", ""})) << "it lies there already";
    EXPECT_FALSE(hasPadlock());
    EXPECT_EQ(books.GetBalance(player, 1), coins - 25);
    Screen::Save("selection_recharged_late");
}
