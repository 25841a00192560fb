/*
 * Taps its way from the home page through the choice of three cards into a match, on a simulated
 * clock. Each step is a tap or a press of back followed by a stretch of simulated time, after
 * which the open view, the hand and the player's energy are compared. The tests share one way in,
 * a tap on the home page, and cover the full road, leaving it at various moments, a popup that
 * gets in between, and a lack of energy or of cards.
 */
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "menus/MenuScroller.h"
#include "menus/ShopNavigation.h"
#include "services/boosters/BoosterHelper.h"
#include "services/player/CommonHelper.h"
#include "tests/collection/ChoiceOfTest.h"

namespace {

struct RoadToMatch : ChoiceOfTest {
    // The tap goes to a fixed position, so the home page must be in front. Three seconds are
    // enough for the choice to be ready, while after 1.4 it is still coming.
    void Play()
    {
        Touch::Tap(0, -44);
        world.Run(3);
    }
    static Hand& GetHand() { return BoosterHelper::GetSelectedHand(BoosterSelectType::Classic); }
};

} // namespace

TEST_F(RoadToMatch, LeadsThroughTheChoiceOfThreeCards)
{
    Play();
    ASSERT_TRUE(IsChoosing());
    EXPECT_FALSE(Find("menu/tabs").IsActive());
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "7");

    TapOn(CardInList("mirror"));
    // A tap on a chosen card takes it out but leaves its place empty, so the others don't move up.
    // The next card chosen, spark, fills that gap.
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "", "meteor"}));
    Screen::Save("selection_incomplete");
    Tap("menu/selection/lower/go");
    EXPECT_EQ(View(), "home") << "two cards aren't enough";
    TapOn(CardInList("spark"));
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "meteor"}));

    // A fourth one takes the place of another.
    TapOn(CardInList("lucky_dice"), 2);
    EXPECT_EQ(View(), "card_info_popup");
    Screen::Save("selection_card");
    Tap("card_info_popup/panel/use", 1.5);
    Screen::Save("selection_swap");
    // Child 2 is the third place, so lucky_dice replaces meteor and the other two stay where they
    // are.
    TapOn(Find("menu/selection/upper/hand/cards").GetChild(2), 2);
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "lucky_dice"}));
    EXPECT_EQ(View(), "home");
    Screen::Save("selection_swapped");
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "5");

    // Read before the two quick taps below. The match must cost 5 in the end, not 10.
    const int32_t energy = UserMethods::PlayerState().currentEnergy;
    Tap("menu/selection/lower/go", 0.1);
    Tap("menu/selection/lower/go", 0.5);
    Screen::Save("selection_pays");
    TapOn(CardInList("spark"), 2);
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "lucky_dice"})) << "it is paid for";
    EXPECT_EQ(View(), "pregame_view");
    // Loading takes a varying time, so this looks once per simulated second, up to 40 times. The
    // players and their cards are read only once the board is there.
    for (int second = 0; second < 40 && Scenes::GetCurrent() != "Board"; ++second)
        world.Run(1);
    ASSERT_EQ(Scenes::GetCurrent(), "Board");
    world.Run(3);
    Hand played;
    for (const auto& card : BoosterCardManager::Of(GameFlow::Instance()->GetLocalPlayer()).GetAllBoosterCards())
        played.push_back(card->GetBooster()->boosterInternalName);
    EXPECT_EQ(played, (Hand{"freeze_time", "spark", "lucky_dice"}));
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, energy - 5);
}

TEST_F(RoadToMatch, CanBeLeftAtEachStep)
{
    const auto isHome = [] {
        return !IsChoosing() && Find("menu/tabs").IsActive() && Find("menu/pages/home/play").IsActive() &&
               MenuScroller::Instance()->IsEnabled() && MenuScroller::Instance()->IsInteractionEnabled();
    };
    for (const double seconds : {1.4, 3.0}) { // while it comes, and once it is there
        Touch::Tap(0, -44);
        world.Run(seconds);
        Back();
        EXPECT_TRUE(isHome());
        world.Run(3);
    }
    Play();
    ASSERT_TRUE(IsChoosing()) << "the doors have opened again";

    TapOn(InfoOf("new_hand"), 0.1);
    Back(); // while the card flies
    EXPECT_TRUE(IsChoosing());
    // Back may have met the card before or after its popup opened. A second press with no popup
    // open would leave the choice itself.
    if (View() != "home") Back();
    EXPECT_EQ(View(), "home");
    EXPECT_TRUE(CardInList("new_hand").GetParent()->GetParent()) << "it is in its list again";
    EXPECT_EQ(CardInList("new_hand").GetLayer(), "Default");

    TapOn(InfoOf("new_hand"), 1.5);
    Tap("card_info_popup/panel/use", 1);
    Back(); // while one of the three is to make way
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "mirror", "meteor"}));
    // The first tap takes meteor out of the third place and the second puts it back there, so the
    // hand ends as it began.
    TapOn(CardInList("meteor"));
    TapOn(CardInList("meteor"));
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "mirror", "meteor"})) << "cards can be chosen as before";

    Tap("menu/selection/lower/go", 0.5);
    Back(); // while the energy flies
    EXPECT_TRUE(isHome());
    // Longer than the 2.9 seconds after which the next start shows pregame_view, so a start that
    // was still under way would be noticed.
    world.Run(4);
    EXPECT_EQ(View(), "home");

    Play();
    Tap("menu/selection/lower/go", 2.9);
    ASSERT_EQ(View(), "pregame_view");
    // Read with pregame_view already open: going back from there must leave the energy as it is.
    const int32_t energy = UserMethods::PlayerState().currentEnergy;
    Back();
    world.Run(1);
    EXPECT_EQ(View(), "home");
    ASSERT_TRUE(IsChoosing());
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, energy);
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "7");
    Screen::Save("selection_after_search");
    Tap("menu/selection/lower/back", 1);
    EXPECT_TRUE(isHome());
    EXPECT_EQ(UserMethods::PlayerState().SelectedBoosters, (Hand{"freeze_time", "mirror", "meteor"}));
}

TEST_F(RoadToMatch, EndsWhereAPopupCameFirst)
{
    Touch::Tap(0, -44);
    world.Run(0.5); // the doors shut
    Tap("menu/pages/home/upper/settings", 3);
    ASSERT_EQ(View(), "settings_view");
    Back();
    EXPECT_FALSE(IsChoosing());
    Play();
    EXPECT_TRUE(IsChoosing());
}

TEST_F(RoadToMatch, NeedsEnergyAndCards)
{
    TWUserState& state = UserMethods::PlayerState();
    // Less than the 7 that the first hand costs.
    state.currentEnergy = 3;
    state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
    Play();
    Screen::Save("selection_too_dear");
    Tap("menu/selection/lower/go", 1);
    EXPECT_EQ(View(), "out_of_energy_popup");
    Back();
    EXPECT_TRUE(IsChoosing());
    Tap("menu/selection/lower/go", 1);
    ASSERT_EQ(View(), "out_of_energy_popup") << "it can be tried again";
    ShopNavigation::Open(ShopSection::Coins);
    world.Run(3);
    EXPECT_FALSE(IsChoosing());
    EXPECT_EQ(View(), "shop");

    OpenPage(2);
    Play();
    UserMethods::Player()->inventory->push_back({"b_tide", 1});
    UserMethods::UpdatePlayerState();
    world.Run(1);
    EXPECT_TRUE(CardInList("tide").IsActive()) << "it has come meanwhile";
    Back();
    // Drops tide again. Three cards just fill the three places, so the same tap now skips the
    // choice.
    UserMethods::Player()->inventory->resize(3);
    world.Run(3);
    Play();
    EXPECT_EQ(View(), "pregame_view") << "there is nothing to choose";
}
