/*
 * Plays the choice of cards for a tournament match, where a card that has been used is locked
 * until the player pays coins to recharge it. The tests write the used cards straight into the
 * player's state, open the choice, tap through the popups and then compare the chosen hand, the
 * used cards and the coins. Coins are counted twice, by the game and in the backend's books, and
 * the tests change one count without the other to bring about a lack of money or a refusal.
 */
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

namespace {

struct TournamentChoice : ChoiceOfTest {
    static constexpr int RechargePrice = 25; // in coins, for a common card such as `lucky_dice`

    // Opens the choice of cards for a match of a tournament.
    BoosterSelectionView& OpenChoice()
    {
        OpenPage(TournamentsPage);
        auto& selection = *Find("menu/selection").GetComponent<BoosterSelectionView>();
        selection.Show(BoosterSelectType::Tournament);
        // The run of 3 seconds below outlasts the delay of 0.4 seconds, so callers get a choice
        // that is already active.
        SceneObjectExtensions::CustomActivate(selection.GetObject(), /*active=*/true, /*delay=*/0.4f);
        world.Run(3);
        return selection;
    }
};

} // namespace

TEST_F(TournamentChoice, RechargesUsedCardsForCoins)
{
    UserMethods::PlayerState().TournamentBoosterUsages = {"lucky_dice", "meteor"};
    const BoosterSelectionView& selection = OpenChoice();
    Screen::Save("selection_tournament");
    // A reference, so that the later checks see the hand as it is by then.
    const auto& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament);

    TapOn(CardInList("first_aid"));
    // This card is among the used ones, so a tap opens its popup instead of choosing it.
    TapOn(CardInList("lucky_dice"), 2);
    EXPECT_EQ(View(), "card_info_popup");
    Screen::Save("card_recharge");
    const int64_t coins = CommerceMethods::AvailableCoins();
    Tap("card_info_popup/panel/recharge", 3);
    EXPECT_EQ(hand, (Hand{"first_aid", "lucky_dice", ""})) << "a recharged card must be chosen, too";
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - RechargePrice);
    EXPECT_EQ(UserMethods::PlayerState().TournamentBoosterUsages, Hand{"meteor"});
    Screen::Save("selection_recharged");

    // Takes away all coins in the game's own count, so the price of 25 can't be paid.
    CommerceMethods::LocalPredictCoinChange(-CommerceMethods::AvailableCoins());
    selection.GetScrollRect().ScrollToY(160); // to the card `meteor`
    world.Run(1);
    TapOn(CardInList("meteor"), 2);
    Tap("card_info_popup/panel/recharge", 2);
    EXPECT_EQ(View(), "out_of_currency_popup");
    Back(); // closes the offer of coins
    Back(); // closes the card's popup
    EXPECT_EQ(View(), "tournaments");
    TapOn(CardInList("meteor"), 2);
    Tap("card_info_popup/panel/recharge", 2);
    Tap("out_of_currency_popup/shop", 5);
    EXPECT_EQ(View(), "shop");
    EXPECT_FALSE(IsChoosing());
}

// The game shows more money than the player has, and the backend answers late.
TEST_F(TournamentChoice, LocksARechargedCardAgainIfTheBackendRefuses)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    TWUserState& state = UserMethods::PlayerState();
    state.ActiveTournamentTier = "iron";
    state.TournamentUUID = "r1";
    state.TournamentBoosterUsages = {"lucky_dice"};
    OpenChoice();
    const auto& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Tournament);
    const auto isUsedUp = [] { return InfoButtonOf("lucky_dice").GetParent()->Find("recharge")->IsActive(); };
    const int64_t coins = books.GetBalance(player, Coins);
    // The game isn't told of this, so it still shows the old coins and lets the player recharge.
    books.Book(player, Coins, -coins, "test", /*now=*/0);
    network->delay = 3;
    TapOn(CardInList("lucky_dice"), 1);
    Tap("card_info_popup/panel/recharge", 1);
    // Only a second has passed since the tap, so the answer is still held back: the game has
    // unlocked and chosen the card in advance.
    EXPECT_EQ(hand, (Hand{"lucky_dice", "", ""}));
    EXPECT_FALSE(isUsedUp());
    world.Run(12); // until the refusal has come
    EXPECT_EQ(View(), "out_of_currency_popup");
    Screen::Save("selection_recharge_refused");
    Back();
    EXPECT_TRUE(isUsedUp());
    EXPECT_EQ(CommerceMethods::AvailableCoins(), 0);

    network->delay = 0;
    books.Book(player, Coins, coins, "test", /*now=*/0);
    // Without this, the game would go on with its old count of 0 coins.
    CommerceMethods::UpdateAvailableCoins();
    world.Run(6);
    TapOn(InfoButtonOf("lucky_dice"), 1);
    Tap("card_info_popup/panel/recharge", 2);
    EXPECT_EQ(hand, (Hand{"lucky_dice", "", ""})) << "a card that is chosen already must not be added again";
    EXPECT_FALSE(isUsedUp());
    // The price is paid once: the refused attempt has cost nothing.
    EXPECT_EQ(books.GetBalance(player, Coins), coins - RechargePrice);
    Screen::Save("selection_recharged_late");
}
