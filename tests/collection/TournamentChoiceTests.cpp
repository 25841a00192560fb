#include "collection/BoosterSelectionView.h"
#include "menus/BoosterMenuCard.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "tests/collection/ChoiceOfTest.h"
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
