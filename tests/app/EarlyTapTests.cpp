#include "tests/app/ButtonsOfTest.h"
#include "tests/support/Chance.h"
#include "tests/support/ClickablePositions.h"
#include "ui/tooltips/ToolTipBubble.h"

// Players who tap while a view is still opening or closing.
namespace {

constexpr int HomePage = ButtonsOfTest::HomePage;

struct EarlyTaps : testing::Test {
    EarlyTaps()
    {
        // Buys the offer now. Otherwise a tap during the test would buy it, and its card would open during the next
        // taps.
        menu.TapTwiceOn(menu.FindButton(Page::Shop, "the offer"));
        menu.world.Run(10);
        GoHome();
    }
    void GoHome()
    {
        menu.FinishRequestsAndGoHome();
        menu.OpenPage(HomePage);
        MenuOfTest::Find("menu/pages/home/carousel").SetActive(false); // its buttons change with time
        menu.world.Step();
    }
    void Tap(Vector2 point, double seconds)
    {
        Touch::Tap(point.x, point.y);
        menu.world.Run(seconds);
    }
    static bool IsChoosingCards() { return MenuOfTest::Find("menu/selection").IsActive(); }
    std::string FindWhatOpens(Vector2 button)
    {
        Tap(button, 2);
        const std::string view = IsChoosingCards() ? "choice of cards" : std::string(MenuOfTest::View());
        GoHome();
        return view;
    }
    ButtonsOfTest menu;
};

} // namespace

// Taps each button of the home page, and a moment later another button or the back key.
TEST_F(EarlyTaps, BreakNoScreenAndCostNothing)
{
    constexpr int TapsPerButton = 4; // in each run

    const std::vector<Vector2> buttons = ClickablePositions();
    std::vector<std::string> views;
    for (const Vector2 button : buttons)
        views.push_back(FindWhatOpens(button));
    for (int run = 1; run <= CountRandomRuns() && !HasFailure(); ++run) {
        Chance chance(static_cast<uint32_t>(run));
        for (size_t tap = 0; tap < TapsPerButton * buttons.size(); ++tap) {
            const size_t first = tap % buttons.size();
            const Vector2 next = buttons[chance.Below(buttons.size())];
            const bool isBack = chance.Happens(0.3);
            const double pause = chance.Between(0.02, 0.4);
            SCOPED_TRACE(testing::Message()
                         << "run " << run << ", tap " << tap << ": " << views[first] << ", after " << pause << " s "
                         << (isBack ? "the back key" : "a tap") << " at " << next.x << ", " << next.y);
            Tap(buttons[first], pause);
            if (isBack)
                Touch::PressBack();
            else
                Touch::Tap(next.x, next.y);
            menu.world.Run(2);
            EXPECT_FALSE(IsChoosingCards() && NavigationManager::Instance()->StackSize() > 1)
                << "the choice of cards is still open under another view";
            // The first button has opened no view, but may have shown a tooltip. The second tap has opened a view.
            const bool hasLeftHome = views[first] == "home" && MenuOfTest::View() != "home";
            EXPECT_FALSE(hasLeftHome && Scenes::FindComponent<ToolTipBubble>())
                << "a tooltip of the home page is still shown";
            GoHome();
            EXPECT_EQ(ClickablePositions().size(), buttons.size()) << "the home page has other buttons than before";
            ExpectSameAsBackend();
        }
        for (size_t i = 0; i < buttons.size(); ++i)
            EXPECT_EQ(FindWhatOpens(buttons[i]), views[i]) << "a button opens another view after run " << run;
    }
}

// First a claim while the list of challenges is still opening, then two claims at once.
TEST(EarlyClaims, OfChallengesLoseNoReward)
{
    struct Claims {
        double secondsAfterOpening;
        std::vector<std::string> challenges;
    };
    for (const Claims& claims : {Claims{0.2, {"long"}}, {1.5, {"daily", "long"}}}) {
        SCOPED_TRACE(claims.challenges.front());
        ButtonsOfTest menu;
        const Button dailyReward = menu.FindButton(Page::Home, "a daily challenge's reward"),
                     longReward = menu.FindButton(Page::Home, "a long challenge's reward");
        dailyReward.prepare(); // completes both
        menu.OpenPage(HomePage);
        const Possessions before = PossessionsOnBackend();
        menu.Tap("menu/pages/home/upper/challenges", claims.secondsAfterOpening);
        for (const std::string& challenge : claims.challenges)
            menu.Tap("challenges_view/" + challenge + "/challenge/done/claim", 0.05);
        menu.FinishRequestsAndGoHome();
        for (const Button& button : {dailyReward, longReward}) { // claims what is still there
            menu.TapTwiceOn(button);
            menu.FinishRequestsAndGoHome();
        }
        EXPECT_EQ(PossessionsOnBackend() - before - dailyReward.gain, longReward.gain);
    }
}

TEST(EarlyClaims, ForRecruitedFriendsCountOnce)
{
    ButtonsOfTest menu;
    const Button sixthFriendsReward = menu.FindButton(Page::AfterMatch, "the sixth recruited friend's reward");
    sixthFriendsReward.prepare();
    const Possessions before = PossessionsOnBackend();
    menu.network->delay = 0.3;
    const Vector3 claim = sixthFriendsReward.find()->GetTransform().GetPosition();
    // The button waits 0.3 s before it sends the claim, and the answer takes as long. The second tap comes before
    // the answer.
    menu.TapAt(claim, 0.45);
    menu.TapAt(claim, 3);
    menu.FinishRequestsAndGoHome();
    EXPECT_EQ(PossessionsOnBackend() - before, sixthFriendsReward.gain);
}

// The button to enter a tournament may appear where the player has clicked to open the page. Here and below, two clicks
// within half a second are a double click.
TEST(DoubleClicks, EnterNoTournament)
{
    ButtonsOfTest menu;
    const auto enter = [&](double pause) {
        menu.OpenPage(HomePage);
        menu.Tap("menu/tabs/tournaments", pause);
        menu.TapAt(TournamentOfTest::EnterButtons("FEAST OF SPRING").front()->GetTransform().GetPosition(), 1);
        return TournamentOfTest::ShowsRun();
    };
    for (const double pause : {0.1, 0.35, 0.45})
        EXPECT_FALSE(enter(pause)) << "a second click after " << pause << " s has entered the tournament";
    EXPECT_TRUE(enter(1)) << "a single click doesn't enter the tournament";
}

// A popup's shade covers the prices: the second click of a double click could land on a price.
TEST(DoubleClicks, ThatCloseAPopupBuyNothingBelow)
{
    ButtonsOfTest menu;
    const auto click = [&](const SceneObject& price, double seconds) {
        menu.TapAt(price.GetTransform().GetPosition(), seconds);
    };
    const std::pair<const char*, std::function<const SceneObject*()>> prices[] = {
        {"the offer", [&] { return menu.FindButton(Page::Shop, "the offer").find(); }},
        {"a tournament", [&] {
             menu.OpenPage(ButtonsOfTest::TournamentsPage);
             return TournamentOfTest::EnterButtons("LAKE CUP").front();
         }}};
    const auto getPurchases = [] { return std::pair(PossessionsOnBackend(), TournamentOfTest::ShowsRun()); };
    for (const auto& [name, find] : prices) {
        const SceneObject& price = *find();
        menu.world.Run(1);
        const auto before = getPurchases();
        // The seconds between the two clicks, and the length of the next frame: the game may halt at that moment.
        const std::pair<double, double> secondClicks[] = {{0.1, 0}, {0.35, 0}, {0.45, 0}, {0.45, 1}};
        for (const auto& [pause, frame] : secondClicks) {
            NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
            menu.world.Run(1);
            click(price, pause);
            EXPECT_EQ(NavigationManager::Instance()->StackSize(), 1) << "the first click hasn't closed the popup";
            click(price, 0);
            menu.world.Step(frame);
            menu.world.Run(2);
            EXPECT_EQ(getPurchases(), before)
                << "the second click, after " << pause << " s and in a frame of " << frame << " s, has bought " << name;
        }
        for (const double frame : {0.0, 3.0}) { // the first frame after a change of the focus may be long
            Scenes::SetFocus(true);
            click(price, 0);
            click(price, 0);
            menu.world.Step(frame);
            menu.world.Run(2);
            EXPECT_EQ(getPurchases(), before) << "a double click that brought the window to the front, in a frame of "
                                              << frame << " s, has bought " << name;
        }
        click(price, 2);
        EXPECT_NE(getPurchases(), before) << "a single click doesn't buy " << name;
        menu.FinishRequestsAndGoHome();
    }
}

// The button that buys a product may appear where the product was clicked in the list.
TEST(DoubleClicks, BuyAndSellNothing)
{
    ButtonsOfTest menu;
    const auto openProduct = [&](const std::string& name) {
        return [&menu, name](double seconds) {
            menu.OpenPage(ButtonsOfTest::ShopPage);
            menu.TapProduct(name, seconds);
        };
    };
    const auto openCard = [&](double seconds) {
        menu.OpenPage(ButtonsOfTest::CardsPage);
        auto& page = *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
        page.ShowCardDescription(*page.GetCardInListWithName("mirror"));
        menu.world.Run(seconds);
    };
    menu.OpenPage(ButtonsOfTest::ShopPage); // chooses the cards of the day at random
    const std::pair<const char*, std::function<void(double)>> offers[] = {
        {"product_info_popup/buy", openProduct("gem_pack_1")},
        {"product_info_popup/buy", openProduct("Refill_all_energy")},
        {"pack_open/offer/buy", openProduct("booster_pack_premium_picker")},
        {"card_reveal_popup/offer/buy", openProduct("b_" + UserMethods::PlayerState().DailyCardsInShop->front())},
        {"card_info_popup/panel/sell", openCard}};
    for (const auto& [button, open] : offers) {
        SCOPED_TRACE(button);
        const Possessions before = PossessionsOnBackend();
        open(1.5);
        const Vector3 position = MenuOfTest::Find(button).GetComponent<BoxCollider>()->GetBounds().GetCenter();
        for (const double pause : {0.1, 0.3, 0.45}) {
            menu.FinishRequestsAndGoHome();
            open(pause);
            menu.TapAt(position, 1);
            EXPECT_EQ(PossessionsOnBackend(), before) << "the second click, after " << pause << " s, counts";
        }
        menu.TapAt(position, 1); // the offer is still open
        EXPECT_NE(PossessionsOnBackend(), before) << "a single click does nothing";
        menu.FinishRequestsAndGoHome();
    }
}

struct BackKey : TournamentOfTest {
    void Press(double seconds)
    {
        Touch::PressBack();
        world.Run(seconds);
    }
};

TEST_F(BackKey, ClosesTheGameOnlyIfNothingElseIsOpen)
{
    using Case = std::pair<const char*, std::function<void()>>;
    const Case waysIntoRun[] = {{"the list", [&] { Enter("LAKE CUP", /*tier=*/0); }},
                                {"another page",
                                 [&] {
                                     OpenPage(HomePage);
                                     OpenPage(TournamentsPage);
                                 }},
                                {"a match", [&] { ReturnFromWonMatch(); }},
                                {"a start of the menus", [&] {
                                     Scenes::Load("Main");
                                     world.Run(5);
                                     OpenPage(TournamentsPage);
                                 }}};
    OpenPage(TournamentsPage);
    for (const auto& [name, enter] : waysIntoRun) {
        SCOPED_TRACE(std::string("the run was opened from ") + name);
        enter();
        for (const double pause : {0.05, 2.0}) {
            Tap(InRun("play"), pause);
            Press(2);
            EXPECT_TRUE(ShowsRun() && !IsChoosing())
                << "the back key, " << pause << " s after a tap on PLAY, doesn't lead back to the run";
        }
        Press(0.1); // a double press must leave only the run
        Press(1);
        EXPECT_FALSE(ShowsRun()) << "the back key doesn't leave the run";
        EXPECT_FALSE(world.WantsToQuit()) << "leaving the run has closed the game";
    }

    UserMethods::PlayerState().TournamentLosses = 3;
    UserMethods::UpdatePlayerState();
    OpenMenusWithoutPopups();
    EXPECT_TRUE(ShowsRun()) << "the menus don't open with the run that is over";
    Press(2);
    EXPECT_EQ(View(), "home") << "the back key doesn't lead home from a run that is over";

    const Case taps[] = {
        {"a balance", [&] { Tap("menu/top/bars/gems", 1); }},
        {"PLAY", [&] { Tap("menu/pages/home/play/button", 0.5); }},
        // The doors behind PLAY close within 1.2 s, then the choice opens.
        {"PLAY, while the choice of cards is opening", [&] { Tap("menu/pages/home/play/button", 1.22); }},
        {"the settings, and a first press of the back key", [&] {
             Tap("menu/pages/home/upper/settings");
             Press(0.1);
         }}};
    for (const auto& [name, tap] : taps) {
        tap();
        Press(5);
        EXPECT_TRUE(View() == "home" && !IsChoosing()) << "the back key doesn't lead home after a tap on " << name;
        EXPECT_FALSE(world.WantsToQuit()) << "the back key closes the game after a tap on " << name;
    }

    OpenPage(FriendsTab);
    Tap("menu/pages/friends/list/content/search", 0.5);
    Press(0.1); // closes the keyboard
    Press(1);   // goes to the home page
    EXPECT_FALSE(world.WantsToQuit());
    Press(0.1);
    EXPECT_TRUE(world.WantsToQuit()) << "the back key doesn't close the game on the home page";
}
