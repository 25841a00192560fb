#include "platform/touch/ClickableItem.h"
#include "tests/tournaments/TournamentOfTest.h"
#include "tournaments/TournamentPrizeLadderCell.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/tooltips/ToolTip.h"

namespace {

struct TournamentScreens : TournamentOfTest {
    // Draws the home page and the tournaments, first without a run, then in the middle of one with all that opens
    // there.
    void Draw(const std::string& name)
    {
        UserMethods::PlayerState().ActiveTournamentTier = "";
        SetDate("2026-09-16T10:00:00");
        Scenes::Load("Main");
        world.Run(4);
        Screen::Save("home_with_slides" + name);
        world.Run(5.2); // until the home page shows its next slide
        Screen::Save("home_second_slide" + name);
        OpenPage(TournamentsPage);
        Screen::Save("tournament" + name);

        TWUserState& state = UserMethods::PlayerState();
        state.ActiveTournamentTier = "wood";
        state.TournamentWins = 8;
        state.TournamentLosses = 1;
        state.SetTournamentHighestWins({{8, "wood_2026"}});
        Scenes::Load("Main");
        world.Run(9.5); // until the home page shows its second slide
        Screen::Save("home_in_run" + name);
        OpenPage(TournamentsPage);
        Screen::Save("tournament_run" + name);
        TapOn(Find(InRun("wick/chests")).GetChild(3)); // the chest of the ninth win, which isn't reached yet
        Screen::Save("tournament_chest_bubble" + name);
        Touch::Tap(0, 0);
        world.Run(1);
        Tap(InRun("head/info"), 1);
        EXPECT_EQ(View(), "tournament_prize_ladder");
        Screen::Save("tournament_ladder" + name);
        Find("tournament_prize_ladder/list").GetComponent<ScrollRectWithBounce>()->ScrollToY(500);
        world.Run(1);
        Screen::Save("tournament_ladder_below" + name);
        const auto rows = Scenes::FindComponents<TournamentPrizeLadderCell>();
        // The fifth row has the first tile back, and a button that explains one-time rewards.
        rows.at(4)->GetObject().Find("once/info")->GetComponent<ClickableItem>()->OnClick();
        world.Run(1);
        EXPECT_TRUE(ToolTip::Instance()->GetObject().IsActive());
        Screen::Save("tournament_ladder_tooltip" + name);
        Back();
    }
};

} // namespace

TEST_F(TournamentScreens, FitEachWindowAndLanguage)
{
    Draw("");
    Screen::SetSize({1080, 2400});
    Draw("_tall");
    Screen::SetSize({600, 1334});
    Draw("_narrow");
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    Screen::SetSize({750, 1334});
    Draw("_de");
}

TEST_F(TournamentOfTest, FollowsTheLanguage)
{
    OpenPage(TournamentsPage);
    OpenPage(HomePage);
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    Screen::Save("home_after_language");
    OpenPage(TournamentsPage);
    EXPECT_NO_THROW(FindTournament("SEEPOKAL"));
}

TEST_F(TournamentOfTest, IsLockedForNewPlayers)
{
    UserMethods::Player()->publicClientReadState = {}; // without experience, the player is on level 1
    OpenPage(TournamentsPage);
    Screen::Save("tournament_locked");
    TapOn(*FindTournament("LAKE CUP").Find("tiers")->GetChild(1).Find("enter"));
    EXPECT_EQ(State().ActiveTournamentTier, "");
    OpenPage(HomePage);
    EXPECT_EQ(View(), "home");
}
