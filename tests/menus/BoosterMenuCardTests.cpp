/*
 * Sets up menu cards in different modes and checks their grey tint, glow and badge for new cards.
 * The fixture starts the menus, hides them and lays the cards out in a grid, so that one saved
 * picture shows all variants. Whether a card is new comes from the player's state, which the card
 * also changes when its badge is hidden.
 */
#include "menus/BoosterMenuCard.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "services/boosters/BoosterLoader.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MenuOfTest.h"

namespace {

using Mode = BoosterMenuCard::DisplayMode;
// Names for the boolean arguments of SetUp, so that a call can say !ShowCost instead of a bare
// false.
constexpr bool IsOwned = true, ShowCost = true, MarkIfNew = true;
constexpr int FirstInHand = 0, NotInHand = -1;

struct MenuCards : testing::Test {
    MenuOfTest menu;
    int count = 0; // cards in the picture, three in a row

    MenuCards()
    {
        UserMethods::PlayerState().TutorialPlayed = true;
        // Only the cards are to be seen in the picture.
        for (const std::string_view other : {"menu", "tutorial_guide"})
            MenuOfTest::Find(other).SetActive(false);
    }
    BoosterMenuCard& Add()
    {
        auto& card = *SceneObject::Instantiate("booster_menu_card").GetComponent<BoosterMenuCard>();
        // Columns are 250 apart and rows 380. The fourth card, with a count of 3, starts the
        // second row at (-250, 20).
        card.GetTransform().SetLocalPosition({-250 + 250 * (count % 3), 400 - 380 * (count / 3), 0});
        ++count;
        return card;
    }
    static std::shared_ptr<const Booster> Named(std::string_view name)
    {
        return BoosterLoader::Instance()->GetBoosterWithName(name);
    }
    // 0: coloured, 1: grey
    static float Grey(const BoosterMenuCard& card)
    {
        // The alpha of the tint holds the degree of grey, not the transparency of the picture.
        return card.GetObject()
            .Find("content/picture")
            ->GetComponent<Sprite>()
            ->GetSharedMaterial()
            .GetColor("_Tint")
            .a;
    }
};

} // namespace

TEST_F(MenuCards, ShowWhatThePlayerOwnsAndWhatIsNew)
{
    // The player's document may list a card twice.
    UserMethods::PlayerState().NewlyUnlockedBoosters = {"freeze_time", "meteor", "freeze_time"};
    BoosterMenuCard& fresh = Add();
    fresh.SetUp(Named("freeze_time"), IsOwned, Mode::List, NotInHand, ShowCost, MarkIfNew);
    BoosterMenuCard& inHand = Add();
    // Asks for the badge like the card before, so only the display mode can keep it away.
    inHand.SetUp(Named("freeze_time"), IsOwned, Mode::Hand, FirstInHand, !ShowCost, MarkIfNew);
    BoosterMenuCard& epic = Add();
    // The meteor is listed as new, so only the missing MarkIfNew can keep its badge away.
    epic.SetUp(Named("meteor"), IsOwned, Mode::List, NotInHand, ShowCost, !MarkIfNew);
    BoosterMenuCard& notOwned = Add();
    notOwned.SetUp(Named("mirror"), !IsOwned, Mode::List, NotInHand, ShowCost, MarkIfNew);
    BoosterMenuCard& chosen = Add(); // only for the picture
    chosen.SetUp(Named("lucky_dice"), IsOwned, Mode::List, NotInHand, ShowCost, MarkIfNew);
    chosen.SetSelected(true);
    BoosterMenuCard& unknown = Add();
    constexpr const char* KeepPicture = "";
    unknown.SetUpWithoutBooster(RarityLevel::Rare, KeepPicture, /*forceGlow=*/true);
    // No time has passed since SetUp, so the fade must still be at its start. Two seconds later it
    // has to be complete.
    EXPECT_EQ(Grey(notOwned), 0) << "the card turns grey without animation";
    menu.world.Run(2);
    Screen::Save("menu_cards");

    EXPECT_EQ(Grey(notOwned), 1);
    EXPECT_EQ(Grey(fresh), 0);
    EXPECT_TRUE(fresh.NewBadgeVisible());
    EXPECT_FALSE(inHand.NewBadgeVisible()) << "a new card is marked in the hand, too";
    EXPECT_FALSE(epic.NewBadgeVisible()) << "a card is marked that should show no badge";
    const auto glows = [](BoosterMenuCard& card) {
        return card.GetObject().Find("content/glow")->GetComponent<Sprite>()->GetAlpha() > 0;
    };
    // This card glows without being forced to, unlike the rare one below.
    EXPECT_TRUE(glows(epic));
    EXPECT_TRUE(glows(unknown)) << "a rare card doesn't glow though it is forced to";
    EXPECT_FALSE(glows(notOwned));

    fresh.HideUnlockBadge();
    EXPECT_FALSE(fresh.NewBadgeVisible());
    // Hiding the badge has to remove both entries of freeze_time and leave the other new card
    // alone.
    EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, std::vector<std::string>{"meteor"});
    notOwned.SetOwningBooster();
    // Checked without another step of the world, so the colour has to return at once and not by a
    // fade.
    EXPECT_EQ(Grey(notOwned), 0);
}
