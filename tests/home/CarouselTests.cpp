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

// The home page's slides, in June: the summer feast is still to come.
struct Carousel : ChoiceOfTest {
    Carousel()
    {
        Preferences::Current().Set("forceLocalTime", 1);
        Time::SetUtcNow(*ReadDate("2026-06-16T10:00:00"));
        Start();
    }
    void Start()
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
    std::vector<std::string> Names()
    {
        std::vector<std::string> names;
        for (int i = 0; i < 3; ++i, world.Run(5.6))
            names.push_back(Shown().GetName());
        return names;
    }
    using Slides = std::vector<std::string>;
};

} // namespace

TEST_F(Carousel, TellsOfTheTournamentsThatConcernThePlayer)
{
    EXPECT_EQ(Names(), (Slides{"SlideUpcomingTournament", "SlideFreeTournament", "HintSlide"}));
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    Start();
    EXPECT_EQ(Names(), (Slides{"SlideUpcomingTournament", "SlideCurrentTournament", "HintSlide"}));
    UserMethods::PlayerState().ActiveTournamentTier = "";
    UserMethods::Player()->publicClientReadState = {};
    Start();
    EXPECT_EQ(Names(), (Slides{"HintSlide", "HintSlide", "HintSlide"}));
}

TEST_F(Carousel, LeadsIntoThem)
{
    OpenPage(1);
    Tap("menu/tabs/home", 0.25);
    TapOn(Shown(), 1); // the page still moves: that tap counts for nothing, also later
    TapOn(Shown(), 2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    OpenPage(2);
    for (int second = 0; Shown().GetName() != "SlideFreeTournament" && second < 20; ++second)
        world.Run(1);
    world.Run(0.6);
    const int64_t coins = CommerceMethods::AvailableCoins();
    const auto tapEnter = [this](double seconds) { TapOn(*Shown().Find("tiers")->GetChild(0).Find("enter"), seconds); };
    Touch::Tap(0, -44);
    world.Run(0.3);
    tapEnter(1);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins) << "the doors of the play button shut";
    Back();
    NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
    world.Run(0.5);
    tapEnter(0.4); // closes it
    tapEnter(0.5);
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins) << "the second of two quick clicks";
    tapEnter(0.05);
    tapEnter(2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "iron") << "the dearest that they can pay";
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins - 400);
}

TEST_F(Carousel, GoesOnWithARunAtTheClickThatBringsTheWindowToTheFront)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    Start();
    for (int second = 0; Shown().GetName() != "SlideCurrentTournament" && second < 20; ++second)
        world.Run(1);
    world.Run(0.6);
    Scenes::SetFocus(true);
    TapOn(*Shown().Find("tiers")->GetChild(0).Find("enter"), 2);
    EXPECT_EQ(View(), "tournaments");
}

TEST_F(Carousel, TakesNoFeeWhereARunSeemsToGoOn)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    Start();
    for (int second = 0; Shown().GetName() != "SlideCurrentTournament" && second < 20; ++second)
        world.Run(1);
    world.Run(0.6);
    UserMethods::PlayerState().ActiveTournamentTier = ""; // another device has claimed its prize
    UserMethods::PlayerState().SetTournamentHighestWins({{2, "wood_2026"}});
    const int64_t coins = CommerceMethods::AvailableCoins();
    TapOn(*Shown().Find("tiers")->GetChild(0).Find("enter"), 2);
    EXPECT_EQ(View(), "tournaments");
    EXPECT_EQ(UserMethods::PlayerState().ActiveTournamentTier, "");
    EXPECT_EQ(CommerceMethods::AvailableCoins(), coins);
}

TEST_F(Carousel, LaysEachSlideOnItsOwnGroundWhateverInterruptsIt)
{
    const auto& ground = *Find("menu/pages/home/carousel/above_2").GetComponent<SlicedSprite>();
    const std::function<void()> interruptions[] = {[] {}, [] { LanguageSelection::SetLocaliseFileFromLanguage(); },
                                                   [this] {
                                                       OpenPage(1);
                                                       OpenPage(2);
                                                   }};
    std::set<std::string_view> grounds;
    for (size_t i = 0; i < std::size(interruptions); ++i) {
        for (int frame = 0; ground.GetColor().a == 1 && frame < 600; ++frame)
            world.Step();
        EXPECT_LT(ground.GetColor().a, 0.5f) << "it fades in";
        world.Run(0.1);
        interruptions[i]();
        world.Run(0.6);
        EXPECT_EQ(ground.GetColor().a, 1) << i;
        EXPECT_EQ(ground.GetSprite(), Shown().GetComponent<SpinnerViewCell>()->GetTopBackground()) << i;
        EXPECT_FALSE(Find("menu/pages/home/carousel/above_1").IsActive()) << i;
        grounds.insert(ground.GetSprite());
    }
    EXPECT_EQ(grounds.size(), 2) << "cups and hints";
}

// Its slides would still tell of the run whose prize is claimed there.
TEST_F(Carousel, SleepsWhileTheMenusBeginAtARunThatIsOver)
{
    UserMethods::PlayerState().ActiveTournamentTier = "wood";
    UserMethods::PlayerState().TournamentLosses = 3;
    KestrinHost::Instance()->m_startedFromSplash = true;
    Start();
    EXPECT_EQ(View(), "tournaments");
    EXPECT_FALSE(Find("menu/pages/home").IsActive());
}
