#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "platform/drawing/Camera.h"
#include "platform/touch/Keyboard.h"
#include "shop/ShopView.h"
#include "tests/collection/PackOfTest.h"
#include "tests/support/PictureStrip.h"
#include "ui/shades/TutorialTiler.h"

namespace {

// Somebody who has just played the tutorial.
struct Beginner : MenuOfTest {
    Beginner()
    {
        TWUserState& state = UserMethods::PlayerState();
        state.GetActiveDailyChallenges(); // the tutorial gives the first one
        state.TutorialPlayed = state.StoreLocked = true;
        state.GamesPlayed = 1;
        PlayMatches(1);
    }
    void PlayMatches(int count)
    {
        UserMethods::PlayerState().GetDailyChallenge(0).CompletedAmountOnChallenge = count;
        UserMethods::PlayerState().DailyChallengesUpdated();
        UserMethods::UpdatePlayerState();
        world.Run(1);
        Scenes::Load("Main");
        world.Run(5);
    }
    std::string Says()
    {
        strip.Add();
        strip.Save("first_days");
        return TutorialTiler::Instance()->IsSpeaking() ? Text("tutorial_guide/tiler/all/speech/text") : "";
    }
    void WaitFor(const std::function<bool()>& condition)
    {
        ASSERT_TRUE(world.RunUntil(condition, 60));
        world.Run(1.5);
    }
    PictureStrip strip;
};

} // namespace

TEST(FirstDays, LeadFromANameOverTheFirstRewardToANewCardAndTheNextMatch)
{
    Beginner menu;
    ASSERT_EQ(menu.View(), "username_popup");
    menu.strip.Add();
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    EXPECT_TRUE(menu.Says().starts_with("Look, ROBIN"));
    Touch::Tap(300, -100);
    menu.world.Run(2);
    EXPECT_EQ(menu.Says(), "");

    menu.PlayMatches(2);
    EXPECT_TRUE(menu.Says().starts_with("You've done it")) << "asked for no name again";
    Touch::Tap(300, -100);
    menu.world.Run(1);
    menu.Tap("menu/pages/home/upper/challenges", 1.5);
    menu.strip.Add();
    menu.Tap("challenges_view/first/row/challenge/done/claim", 4);
    menu.strip.Add();
    Touch::Tap(0, -400);
    menu.world.Run(5);

    EXPECT_TRUE(menu.Says().starts_with("The shop is open"));
    Touch::Tap(0, 0); // astray
    menu.Tap("menu/tabs/shop", 3);
    EXPECT_TRUE(menu.Says().starts_with("You have enough gems"));
    StoreCell& cell = menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack();
    const Vector3 pack = cell.GetTransform().GetPosition();
    Touch::Tap(pack.x, pack.y);
    menu.world.Run(3);
    menu.strip.Add();
    menu.Tap("pack_open/offer/buy", 0);
    menu.WaitFor([] { return PackOfTest::Cards().size() == 9; });
    const Vector2 card =
        Camera::ForLayer("_MainPerspective")->WorldToScreen(PackOfTest::Cards()[4]->GetTransform().GetPosition()) -
        Screen::GetSize() / 2.0f;
    Touch::Tap(card.x, card.y);
    menu.WaitFor([] { return MenuOfTest::Find("pack_open/bottom/bar").IsActive(); });
    menu.strip.Add();
    menu.Tap("pack_open/bottom/bar/keep", 5);

    EXPECT_TRUE(menu.Says().starts_with("Your new card"));
    menu.Tap("menu/tabs/cards", 3);
    EXPECT_TRUE(menu.Says().starts_with("Here it is"));
    Screen::Save("guide_card");
    const auto owned = UserMethods::PlayerState().NewlyUnlockedBoosters;
    ASSERT_EQ(owned.size(), 1u);
    const Vector3 place = menu.Find("menu/pages/cards")
                              .GetComponent<BoosterView>()
                              ->GetCardInListWithName(owned[0])
                              ->GetTransform()
                              .GetPosition();
    Touch::Tap(place.x, place.y);
    menu.world.Run(2);
    menu.strip.Add();
    EXPECT_EQ(menu.View(), "card_info_popup");
    Touch::PressBack();
    menu.world.Run(3);
    EXPECT_TRUE(menu.Says().starts_with("Shall we try"));
    menu.Tap("menu/tabs/home", 3);
    EXPECT_TRUE(menu.Says().starts_with("Shall we try"));
    Screen::Save("guide_play");
    menu.Tap("menu/pages/home/play/button", 6);
    EXPECT_TRUE(menu.Says().starts_with("Choose three"));
    Screen::Save("guide_choice");
    EXPECT_FALSE(TutorialTiler::IsRunningTutorial());
}

TEST(FirstDays, WhoeverDoesNotWantThePackIsLedBackOnceAndThenLetGo)
{
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    LocalPeers::Current().GetBackend()->GetPlayers().GetBooks().Book(UserMethods::Player()->userId, 10, 60, "test", 0);
    CommerceMethods::UpdateAvailableGems();
    Touch::Tap(300, -100);
    menu.world.Run(2);
    EXPECT_TRUE(menu.Says().starts_with("The shop is open"));
    menu.PlayMatches(0);
    EXPECT_TRUE(menu.Says().starts_with("The shop is open")) << "the game was closed on the way";
    menu.Tap("menu/tabs/shop", 3);
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(menu.Says().starts_with("You have enough gems"));
        const Vector3 pack =
            menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack().GetTransform().GetPosition();
        Touch::Tap(pack.x, pack.y);
        menu.world.Run(3);
        EXPECT_EQ(menu.View(), "pack_open");
        Touch::Tap(0, 620);
        menu.world.Run(3);
    }
    EXPECT_EQ(menu.Says(), "");
    menu.Tap("menu/tabs/friends", 2);
    EXPECT_EQ(menu.View(), "friends") << "the menus are free again";
}
