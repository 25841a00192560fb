#include "home/SpinnerViewCell.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "services/KestrinHost.h"
#include "services/tournaments/TournamentHelper.h"
#include "tests/collection/ChoiceOfTest.h"
#include "ui/texts/LanguageSelection.h"

#include <functional>
#include <set>

namespace {

// The home page's slides in June, when the tournament of the summer is still to come.
struct Carousel : ChoiceOfTest {
    Carousel()
    {
        Preferences::Current().Set("forceLocalTime", 1); // the game then goes by this device's clock
        Time::SetUtcNow(*ReadDate("2026-06-16T10:00:00"));
        OpenMenus();
    }
    void OpenMenus()
    {
        Scenes::Load("Main");
        world.Run(3);
    }
    static SceneObject& Shown()
    {
        SceneObject& slides = Find("menu/pages/home/carousel/window/incoming");
        for (size_t i = 0; i < slides.GetChildCount(); ++i)
            if (slides.GetChild(i).IsActive()) return slides.GetChild(i);
        throw std::runtime_error("there is no slide");
    }
    // Takes as long as the three slides are shown.
    std::vector<std::string> NamesOfAllSlides()
    {
        std::vector<std::string> names;
        for (int i = 0; i < 3; ++i, world.Run(5.6))
            names.push_back(Shown().GetName());
        return names;
    }
    void WaitForSlide(std::string_view name)
    {
        for (int second = 0; Shown().GetName() != name && second < 20; ++second)
            world.Run(1);
        world.Run(0.6); // until the slide has moved in
    }
    // Taps the button that enters the tournament, then waits.
    void TapEnter(double seconds) { TapOn(*Shown().Find("tiers")->GetChild(0).Find("enter"), seconds); }
    using Slides = std::vector<std::string>;
};

} // namespace

TEST_F(Carousel, ShowsTheTournamentsThatConcernThePlayer)
{
    EXPECT_EQ(NamesOfAllSlides(), (Slides{"SlideUpcomingTournament", "SlideFreeTournament", "HintSlide"}));
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    OpenMenus();
    EXPECT_EQ(NamesOfAllSlides(), (Slides{"SlideUpcomingTournament", "SlideCurrentTournament", "HintSlide"}));
    UserMethods::PlayerState().ActiveTournamentTier = "";
    UserMethods::Player()->publicClientReadState = {}; // the player's level is 1 again, too low for tournaments
    OpenMenus();
    EXPECT_EQ(NamesOfAllSlides(), (Slides{"HintSlide", "HintSlide", "HintSlide"}));
}

TEST_F(Carousel, LetsThePlayerEnterATournamentForItsFee)
{
    OpenPage(CardsPage);
    Tap("menu/tabs/home", 0.25);
    TapOn(Shown(), 1); // the page still moves, so this tap must do nothing, not even later
    TapOn(Shown(), 2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    OpenPage(HomePage);
    WaitForSlide("SlideFreeTournament"); // has a fee, despite its name
    const int64_t coins = CommerceMethods::AvailableCoins();
    Touch::Tap(0, -44); // PLAY
    world.Run(0.3);
    TapEnter(1);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins)
        << "the fee was paid while the doors of the play button were closing";
    Back();
    NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
    world.Run(0.5);
    TapEnter(0.4); // closes the popup
    TapEnter(0.5);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins) << "the second click of a double click has paid the fee";
    TapEnter(0.05);
    TapEnter(2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "iron")
        << "not the most expensive tier that the player can pay for";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 400); // the fee, paid once
}

TEST_F(Carousel, ContinuesATournamentWithTheClickThatRaisesTheWindow)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    OpenMenus();
    WaitForSlide("SlideCurrentTournament");
    Scenes::SetFocus(true); // the window's first click follows at once
    TapEnter(2);
    EXPECT_EQ(View(), "tournaments");
}

TEST_F(Carousel, TakesNoFeeOnASlideThatStillShowsAnEndedRun)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    OpenMenus();
    WaitForSlide("SlideCurrentTournament");
    UserMethods::PlayerState().ActiveTournamentTier = ""; // another device has claimed its prize
    UserMethods::PlayerState().SetTournamentHighestWins({{/*highestWin=*/2, "wood_2026"}});
    const int64_t coins = CommerceMethods::AvailableCoins();
    TapEnter(2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
}

TEST_F(Carousel, ShowsTheBackgroundOfTheCurrentSlideWhateverInterruptsTheChange)
{
    const auto& background = *Find("menu/pages/home/carousel/above_2").GetComponent<SlicedSprite>();
    const std::pair<const char*, std::function<void()>> interruptions[] = {
        {"without an interruption", [] {}},
        {"after the texts were loaded again", [] { LanguageSelection::SetLocaliseFileFromLanguage(); }},
        {"after a visit to another page", [this] {
             OpenPage(CardsPage);
             OpenPage(HomePage);
         }}};
    std::set<std::string_view> backgrounds;
    for (const auto& [name, interrupt] : interruptions) {
        SCOPED_TRACE(name);
        for (int frame = 0; background.GetColor().a == 1 && frame < 600; ++frame)
            world.Step();
        EXPECT_LT(background.GetColor().a, 0.5f) << "the new background doesn't fade in";
        world.Run(0.1);
        interrupt();
        world.Run(0.6);
        EXPECT_EQ(background.GetColor().a, 1);
        EXPECT_EQ(background.GetSprite(), Shown().GetComponent<SpinnerViewCell>()->GetTopBackground());
        EXPECT_FALSE(Find("menu/pages/home/carousel/above_1").IsActive())
            << "the background of the slide before is still shown";
        backgrounds.insert(background.GetSprite());
    }
    EXPECT_EQ(backgrounds.size(), 2) << "tournaments and hints must have different backgrounds";
}

// If the home page were active, its slides would still show the run whose prize is being claimed.
TEST_F(Carousel, IsInactiveWhileTheMenusOpenAtATournamentThatIsOver)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;     // the last of which ends the tournament
    KestrinHost::Instance()->m_startedFromSplash = true; // as when the game has just started
    OpenMenus();
    EXPECT_EQ(View(), "tournaments");
    EXPECT_FALSE(Find("menu/pages/home").IsActive());
}
