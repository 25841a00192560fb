#include "tests/app/ButtonsOfTest.h"
#include "tests/support/Chance.h"
#include "tests/support/PlacesToTouch.h"
#include "ui/tooltips/ToolTipBubble.h"

// Fingers that don't wait until a screen has come or gone.
namespace {

constexpr int HomePage = 2;

struct EarlyTaps : testing::Test {
    EarlyTaps()
    {
        menu.Press(menu.On(Page::Shop).back()); // the offer: one tap buys it, and its card comes seconds later
        menu.world.Run(10);
        ComeHome();
    }
    void ComeHome()
    {
        menu.TakeWhatIsThere();
        menu.OpenPage(HomePage);
        MenuOfTest::Find("menu/pages/home/carousel").SetActive(false); // it changes by itself
        menu.world.Step();
    }
    void Tap(Vector2 place, double seconds)
    {
        Touch::Tap(place.x, place.y);
        menu.world.Run(seconds);
    }
    static bool IsChoosingCards() { return MenuOfTest::Find("menu/selection").IsActive(); }
    std::string FindWhatOpens(Vector2 place)
    {
        Tap(place, 2);
        const std::string view = IsChoosingCards() ? "choice of cards" : std::string(MenuOfTest::View());
        ComeHome();
        return view;
    }
    ButtonsOfTest menu;
};

} // namespace

// Each button of the home page, and a moment later any other or the back key.
TEST_F(EarlyTaps, LeaveTheMenusWhole)
{
    constexpr int Rounds = 4;

    const std::vector<Vector2> places = PlacesToTouch();
    std::vector<std::string> views;
    for (const Vector2 place : places)
        views.push_back(FindWhatOpens(place));
    for (int walk = 1; walk <= CountWalks() && !HasFailure(); ++walk) {
        Chance chance(static_cast<uint32_t>(walk));
        for (size_t tap = 0; tap < Rounds * places.size(); ++tap) {
            const size_t first = tap % places.size();
            const Vector2 next = places[chance.Below(places.size())];
            const bool isBack = chance.Happens(0.3);
            const double pause = chance.Between(0.02, 0.4);
            SCOPED_TRACE(testing::Message()
                         << "walk " << walk << ", tap " << tap << ": " << views[first] << ", after " << pause << " s "
                         << (isBack ? "the back key" : "a tap") << " at " << next.x << ", " << next.y);
            Tap(places[first], pause);
            if (isBack)
                Touch::PressBack();
            else
                Touch::Tap(next.x, next.y);
            menu.world.Run(2);
            EXPECT_FALSE(IsChoosingCards() && NavigationManager::Instance()->StackSize() > 1) << "one lies behind";
            const bool hasLeft = views[first] == "home" && MenuOfTest::View() != "home";
            EXPECT_FALSE(hasLeft && Scenes::FindComponent<ToolTipBubble>()) << "it tells of what was there";
            ComeHome();
            EXPECT_EQ(PlacesToTouch().size(), places.size());
            ExpectAsInBooks();
        }
        for (size_t i = 0; i < places.size(); ++i)
            EXPECT_EQ(FindWhatOpens(places[i]), views[i]) << "after walk " << walk;
    }
}

// One while the list still comes, then both at once.
TEST(EarlyClaims, OfTasksCostNoReward)
{
    struct Claims {
        double afterOpening;
        std::vector<std::string> tasks;
    };
    for (const Claims& claims : {Claims{0.2, {"long"}}, {1.5, {"daily", "long"}}}) {
        SCOPED_TRACE(claims.tasks.front());
        ButtonsOfTest menu;
        const std::vector<Button> buttons = menu.On(Page::Home);
        const Button &box = buttons[0], &pack = buttons[1];
        box.prepare();
        menu.OpenPage(HomePage);
        const Things before = ThingsInBooks();
        menu.Tap("menu/pages/home/upper/challenges", claims.afterOpening);
        for (const std::string& task : claims.tasks)
            menu.Tap("challenges_view/" + task + "/challenge/done/claim", 0.05);
        menu.TakeWhatIsThere();
        for (const Button& button : {box, pack}) { // whatever is still to be had
            menu.Press(button);
            menu.TakeWhatIsThere();
        }
        EXPECT_EQ(ThingsInBooks() - before - box.brings, pack.brings);
    }
}

TEST(EarlyClaims, OfInvitedFriendsCountOnce)
{
    ButtonsOfTest menu;
    const Button sixth = menu.On(Page::AfterMatch).back();
    sixth.prepare();
    const Things before = ThingsInBooks();
    menu.network->delay = 0.3;
    const Vector3 claim = sixth.find()->GetTransform().GetPosition();
    menu.TapAt(claim, 0.45); // the answer is on its way
    menu.TapAt(claim, 3);
    menu.TakeWhatIsThere();
    EXPECT_EQ(ThingsInBooks() - before, sixth.brings);
}

// A price may lie where the player has clicked to open the page.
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
        EXPECT_FALSE(enter(pause)) << pause;
    EXPECT_TRUE(enter(1));
}

// The shade lies on every price.
TEST(DoubleClicks, ThatCloseAPopupBuyNothingBelow)
{
    ButtonsOfTest menu;
    const auto click = [&](const SceneObject& price, double seconds) {
        menu.TapAt(price.GetTransform().GetPosition(), seconds);
    };
    const std::pair<const char*, std::function<const SceneObject*()>> prices[] = {
        {"the offer", [&] { return menu.On(Page::Shop).back().find(); }},
        {"a cup", [&] {
             menu.OpenPage(4);
             return TournamentOfTest::EnterButtons("LAKE CUP").front();
         }}};
    const auto bought = [] { return std::pair(ThingsInBooks(), TournamentOfTest::ShowsRun()); };
    for (const auto& [name, find] : prices) {
        const SceneObject& price = *find();
        menu.world.Run(1);
        const auto before = bought();
        for (const double pause : {0.1, 0.35, 0.45}) {
            NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
            menu.world.Run(1);
            click(price, pause);
            EXPECT_EQ(NavigationManager::Instance()->StackSize(), 1) << "closed by the first click";
            click(price, 2);
            EXPECT_EQ(bought(), before) << name << ", after " << pause;
        }
        for (const double halt : {0.0, 3.0}) {
            Scenes::SetFocus(true);
            click(price, 0);
            click(price, 0);
            menu.world.Step(halt);
            menu.world.Run(2);
            EXPECT_EQ(bought(), before) << name
                                        << ", by a double click that brings the window to the front, after a halt of "
                                        << halt;
        }
        click(price, 2);
        EXPECT_NE(bought(), before) << name << ": a click that is meant";
        menu.TakeWhatIsThere();
    }
}

// The button of an offer may appear where its price was clicked in the list.
TEST(DoubleClicks, BuyAndSellNothing)
{
    ButtonsOfTest menu;
    const auto openProduct = [&](const std::string& name) {
        return [&menu, name](double seconds) {
            menu.OpenPage(0);
            menu.TapProduct(name, seconds);
        };
    };
    const auto openCard = [&](double seconds) {
        menu.OpenPage(1);
        auto& page = *MenuOfTest::Find("menu/pages/cards").GetComponent<BoosterView>();
        page.ShowCardDescription(*page.GetCardInListWithName("mirror"));
        menu.world.Run(seconds);
    };
    menu.OpenPage(0);
    const std::pair<const char*, std::function<void(double)>> offers[] = {
        {"product_info_popup/buy", openProduct("gem_pack_1")},
        {"product_info_popup/buy", openProduct("Refill_all_energy")},
        {"pack_open/offer/buy", openProduct("booster_pack_premium_picker")},
        {"card_reveal_popup/offer/buy", openProduct("b_" + UserMethods::PlayerState().DailyCardsInShop->front())},
        {"card_info_popup/panel/sell", openCard}};
    for (const auto& [button, open] : offers) {
        SCOPED_TRACE(button);
        const Things before = ThingsInBooks();
        open(1.5);
        const Vector3 place = MenuOfTest::Find(button).GetComponent<BoxCollider>()->GetBounds().GetCenter();
        for (const double pause : {0.1, 0.3, 0.45}) {
            menu.TakeWhatIsThere();
            open(pause);
            menu.TapAt(place, 1);
            EXPECT_EQ(ThingsInBooks(), before) << pause;
        }
        menu.TapAt(place, 1);
        EXPECT_NE(ThingsInBooks(), before) << "a click that is meant";
        menu.TakeWhatIsThere();
    }
}

struct BackKey : TournamentOfTest {
    void Press(double seconds)
    {
        Touch::PressBack();
        world.Run(seconds);
    }
};

// With nothing left to close, the key closes the game.
TEST_F(BackKey, FirstTakesBackWhatWasTappedLast)
{
    using Way = std::pair<const char*, std::function<void()>>;
    const Way waysIntoRun[] = {{"the list", [&] { Enter("LAKE CUP", 0); }},
                               {"another page",
                                [&] {
                                    OpenPage(HomePage);
                                    OpenPage(4);
                                }},
                               {"a match", [&] { ReturnFromMatch(true); }},
                               {"a start", [&] {
                                    Scenes::Load("Main");
                                    world.Run(5);
                                    OpenPage(4);
                                }}};
    OpenPage(4);
    for (const auto& [name, enter] : waysIntoRun) {
        SCOPED_TRACE(std::string("from ") + name);
        enter();
        for (const double pause : {0.05, 2.0}) {
            Tap(InRun("play"), pause);
            Press(2);
            EXPECT_TRUE(ShowsRun() && !IsChoosing()) << pause;
        }
        Press(0.1);
        Press(1);
        EXPECT_FALSE(ShowsRun() || world.WantsToQuit());
    }

    UserMethods::PlayerState().TournamentLosses = 3;
    UserMethods::UpdatePlayerState();
    OpenQuietMenus();
    EXPECT_TRUE(ShowsRun()) << "it is over, and can't be left for the list";
    Press(2);
    EXPECT_EQ(View(), "home");

    const Way taps[] = {{"a balance", [&] { Tap("menu/top/bars/gems", 1); }},
                        {"PLAY", [&] { Tap("menu/pages/home/play/button", 0.5); }},
                        {"PLAY, and the choice of cards comes", [&] { Tap("menu/pages/home/play/button", 1.22); }},
                        {"the settings, and the key twice", [&] {
                             Tap("menu/pages/home/upper/settings");
                             Press(0.1);
                         }}};
    for (const auto& [name, tap] : taps) {
        tap();
        Press(5);
        EXPECT_TRUE(View() == "home" && !IsChoosing()) << name;
        EXPECT_FALSE(world.WantsToQuit()) << name;
    }

    OpenPage(FriendsTab);
    Tap("menu/pages/friends/list/content/search", 0.5);
    Press(0.1); // ends the typing
    Press(1);
    EXPECT_FALSE(world.WantsToQuit());
    Press(0.1);
    EXPECT_TRUE(world.WantsToQuit());
}
