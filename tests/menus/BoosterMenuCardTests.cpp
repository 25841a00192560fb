#include "menus/BoosterMenuCard.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "services/boosters/BoosterLoader.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MenuOfTest.h"

namespace {

using Mode = BoosterMenuCard::DisplayMode;

struct MenuCards : testing::Test {
    MenuOfTest menu;
    int count = 0;

    MenuCards()
    {
        UserMethods::PlayerState().TutorialPlayed = true;
        for (const std::string_view other : {"menu", "tutorial_guide"})
            MenuOfTest::Find(other).SetActive(false);
    }
    BoosterMenuCard& Add()
    {
        auto& card = *SceneObject::Instantiate("booster_menu_card").GetComponent<BoosterMenuCard>();
        card.GetTransform().SetLocalPosition({-250 + 250 * (count % 3), 400 - 380 * (count / 3), 0});
        ++count;
        return card;
    }
    static std::shared_ptr<const Booster> Named(std::string_view name)
    {
        return BoosterLoader::Instance()->GetBoosterWithName(name);
    }
    static float Grey(const BoosterMenuCard& card)
    {
        return card.GetObject()
            .Find("content/picture")
            ->GetComponent<Sprite>()
            ->GetSharedMaterial()
            .GetColor("_Tint")
            .a;
    }
};

} // namespace

TEST_F(MenuCards, TellWhatThePlayerHasAndWhatIsNew)
{
    UserMethods::PlayerState().NewlyUnlockedBoosters = {"freeze_time", "meteor", "freeze_time"};
    BoosterMenuCard& fresh = Add();
    fresh.SetUp(Named("freeze_time"), true, Mode::List, -1, true, true);
    BoosterMenuCard& inHand = Add();
    inHand.SetUp(Named("freeze_time"), true, Mode::Hand, 0, false, true);
    BoosterMenuCard& epic = Add();
    epic.SetUp(Named("meteor"), true, Mode::List, -1, true, false);
    BoosterMenuCard& missing = Add();
    missing.SetUp(Named("mirror"), false, Mode::List, -1, true, true);
    BoosterMenuCard& chosen = Add();
    chosen.SetUp(Named("lucky_dice"), true, Mode::List, -1, true, true);
    chosen.SetSelected(true);
    BoosterMenuCard& unknown = Add();
    unknown.SetUpWithoutBooster(RarityLevel::Rare, "", true);
    EXPECT_EQ(Grey(missing), 0);
    menu.world.Run(2);
    Screen::Save("menu_cards");

    EXPECT_EQ(Grey(missing), 1);
    EXPECT_EQ(Grey(fresh), 0);
    EXPECT_TRUE(fresh.NewBadgeVisible());
    EXPECT_FALSE(inHand.NewBadgeVisible());
    EXPECT_FALSE(epic.NewBadgeVisible());
    const auto glows = [](BoosterMenuCard& card) {
        return card.GetObject().Find("content/glow")->GetComponent<Sprite>()->GetAlpha() > 0;
    };
    EXPECT_TRUE(glows(epic));
    EXPECT_TRUE(glows(unknown));
    EXPECT_FALSE(glows(missing));

    fresh.HideUnlockBadge();
    EXPECT_FALSE(fresh.NewBadgeVisible());
    EXPECT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters, std::vector<std::string>{"meteor"});
    missing.SetOwningBooster();
    EXPECT_EQ(Grey(missing), 0);
}
