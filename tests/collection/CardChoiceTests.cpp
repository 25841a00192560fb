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

struct CardChoice : ChoiceOfTest {
    // Taps the home page's play button, which opens the choice of cards.
    void TapPlay(double seconds = 3)
    {
        Touch::Tap(0, -44);
        world.Run(seconds);
    }
    // The hand that the player is choosing. A slot without a card is empty.
    static Hand& GetHand() { return BoosterHelper::GetSelectedHand(BoosterSelectType::Classic); }
};

} // namespace

TEST_F(CardChoice, LeadsToAMatchWithTheChosenCards)
{
    TapPlay();
    ASSERT_TRUE(IsChoosing());
    EXPECT_FALSE(Find("menu/tabs").IsActive());
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "7"); // the energy that the hand costs

    TapOn(CardInList("mirror")); // removes it from the hand
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "", "meteor"}));
    Screen::Save("selection_incomplete");
    Tap("menu/selection/lower/go");
    EXPECT_EQ(View(), "home") << "a match began with only two cards";
    TapOn(CardInList("spark"));
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "meteor"}));

    // With a full hand, a fourth card replaces the one that is tapped next.
    TapOn(CardInList("lucky_dice"), 2);
    EXPECT_EQ(View(), "card_info_popup");
    Screen::Save("selection_card");
    Tap("card_info_popup/panel/use", 1.5);
    Screen::Save("selection_swap");
    TapOn(Find("menu/selection/upper/hand/cards").GetChild(2), 2); // the meteor
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "lucky_dice"}));
    EXPECT_EQ(View(), "home");
    Screen::Save("selection_swapped");
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "5");

    const int32_t energy = UserMethods::PlayerState().currentEnergy;
    Tap("menu/selection/lower/go", 0.1);
    Tap("menu/selection/lower/go", 0.5); // a double click must pay only once
    Screen::Save("selection_pays");
    TapOn(CardInList("spark"), 2);
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "spark", "lucky_dice"}))
        << "the hand has changed after the click on play";
    EXPECT_EQ(View(), "pregame_view");
    // The search ends with a match against a bot.
    for (int second = 0; second < 40 && Scenes::GetCurrent() != "Board"; ++second)
        world.Run(1);
    ASSERT_EQ(Scenes::GetCurrent(), "Board");
    world.Run(3);
    Hand played;
    for (const auto& card : BoosterCardManager::Of(GameFlow::Instance()->GetLocalPlayer()).GetAllBoosterCards())
        played.push_back(card->GetBooster()->boosterInternalName);
    EXPECT_EQ(played, (Hand{"freeze_time", "spark", "lucky_dice"}));
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, energy - 5); // the cost of the hand
}

TEST_F(CardChoice, CanBeLeftAtEachStep)
{
    const auto isHome = [] {
        return !IsChoosing() && Find("menu/tabs").IsActive() && Find("menu/pages/home/play").IsActive() &&
               MenuScroller::Instance()->IsEnabled() && MenuScroller::Instance()->IsInteractionEnabled();
    };
    for (const double seconds : {1.4, 3.0}) { // while the panel opens, and once it is open
        TapPlay(seconds);
        Back();
        EXPECT_TRUE(isHome());
        world.Run(3);
    }
    TapPlay();
    ASSERT_TRUE(IsChoosing()) << "the play button no longer works after the panel was left";

    TapOn(InfoButtonOf("new_hand"), 0.1);
    Back(); // while the card flies
    EXPECT_TRUE(IsChoosing());
    if (View() != "home") Back(); // the popup may have opened all the same
    EXPECT_EQ(View(), "home");
    EXPECT_TRUE(CardInList("new_hand").GetParent()->GetParent()) << "the card isn't back in its list";
    EXPECT_EQ(CardInList("new_hand").GetLayer(), "Default");

    TapOn(InfoButtonOf("new_hand"), 1.5);
    Tap("card_info_popup/panel/use", 1);
    Back(); // while the card waits for the one that it should replace
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "mirror", "meteor"}));
    TapOn(CardInList("meteor")); // removes it
    TapOn(CardInList("meteor")); // chooses it again
    EXPECT_EQ(GetHand(), (Hand{"freeze_time", "mirror", "meteor"}))
        << "a card can't be removed and chosen again after a cancelled swap";

    Tap("menu/selection/lower/go", 0.5);
    Back(); // while the energy flies
    EXPECT_TRUE(isHome());
    world.Run(4);
    EXPECT_EQ(View(), "home");

    TapPlay();
    Tap("menu/selection/lower/go", 2.9); // until the search for an opponent has begun
    ASSERT_EQ(View(), "pregame_view");
    const int32_t energy = UserMethods::PlayerState().currentEnergy;
    Back();
    world.Run(1);
    EXPECT_EQ(View(), "home");
    ASSERT_TRUE(IsChoosing());
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, energy) << "a cancelled search has cost energy";
    EXPECT_EQ(Text("menu/selection/lower/go/label/power/number"), "7");
    Screen::Save("selection_after_search");
    Tap("menu/selection/lower/back", 1);
    EXPECT_TRUE(isHome());
    EXPECT_EQ(UserMethods::PlayerState().SelectedBoosters, (Hand{"freeze_time", "mirror", "meteor"}));
}

TEST_F(CardChoice, DoesNotOpenBehindAPopup)
{
    TapPlay(0.5); // the doors of the play button are closing
    Tap("menu/pages/home/upper/settings", 3);
    ASSERT_EQ(View(), "settings_view");
    Back();
    EXPECT_FALSE(IsChoosing());
    TapPlay();
    EXPECT_TRUE(IsChoosing());
}

TEST_F(CardChoice, NeedsEnergyAndMoreThanThreeCards)
{
    TWUserState& state = UserMethods::PlayerState();
    state.currentEnergy = 3;                                                // the hand costs 7
    state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks(); // so that none is added soon
    TapPlay();
    Screen::Save("selection_too_dear");
    Tap("menu/selection/lower/go", 1);
    EXPECT_EQ(View(), "out_of_energy_popup");
    Back();
    EXPECT_TRUE(IsChoosing());
    Tap("menu/selection/lower/go", 1);
    ASSERT_EQ(View(), "out_of_energy_popup") << "the play button does nothing after the offer of energy was closed";
    ShopNavigation::Open(ShopSection::Coins);
    world.Run(3);
    EXPECT_FALSE(IsChoosing());
    EXPECT_EQ(View(), "shop");

    OpenPage(HomePage);
    TapPlay();
    UserMethods::Player()->inventory->push_back({"b_tide", 1});
    UserMethods::UpdatePlayerState();
    world.Run(1);
    EXPECT_TRUE(CardInList("tide").IsActive()) << "a card that the player got meanwhile is missing";
    Back();
    UserMethods::Player()->inventory->resize(3);
    world.Run(3);
    TapPlay();
    EXPECT_EQ(View(), "pregame_view") << "a player with three cards must not have to choose";
}
