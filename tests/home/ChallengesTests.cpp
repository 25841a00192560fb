/*
 * Checks the challenges on the home page: their progress, the claim of a reward, the wait for the
 * next one and the exchange. Each test writes two challenges into the player's state as text,
 * opens the list by a tap and compares both the view and the state with what is expected. The time
 * after a tap is often the point of a test, as it decides whether an animation or a request is
 * still under way when the next tap comes.
 */
#include "home/challenges/DailyChallengeUI.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "services/challenges/DailyChallengeController.h"
#include "tests/collection/PackOfTest.h"

namespace {

constexpr int Coins = 1, Gems = 10;

// A player who has two challenges: a daily one, and a long one that asks for three wins and gives a card pack.
class Challenges : public testing::Test {
protected:
    // The values are those of the player's document: "time of the end:progress:matches played".
    void SetChallenges(const std::string& daily, const std::string& dailyValues, const std::string& longValues)
    {
        // Joins each name with its values: "lay_tiles" and "0:42:3" give "lay_tiles:0:42:3", a
        // progress of 42 after 3 matches. The daily one comes first, which gives it the index 0.
        // The list read earlier is cleared, so the new text is what counts.
        TWUserState& state = UserMethods::PlayerState();
        state.ActiveChallenges = TWUserState::List{daily + ":" + dailyValues, "long_daily_quest:" + longValues};
        state.m_activeDailyChallenges.clear();
        state.GetActiveDailyChallenges(); // reads `ActiveChallenges` anew
        UserMethods::UpdatePlayerState();
    }
    // Expects the home page to be in front. The 1.5 seconds outlast the opening, after which the
    // buttons can be tapped.
    void Open() { menu.Tap("menu/pages/home/upper/challenges", 1.5); }
    static void TapBesidePopup() { Touch::Tap(0, -400); } // closes the popup
    static bool IsShown(std::string_view path) { return MenuOfTest::Find(path).IsActive(); }
    // The daily challenge has the index 0, the long one 1.
    static DailyChallengeProgress& Challenge(int index) { return UserMethods::PlayerState().GetDailyChallenge(index); }

    PackOfTest menu;
    Challenges()
    {
        menu.OpenPage(PackOfTest::HomePage);
        Screen::DrawOffscreen();
    }
};

} // namespace

TEST_F(Challenges, ShowTheirProgress)
{
    SetChallenges("lay_tiles", "0:42:3", "0:2:4");
    Open();
    Screen::Save("challenges");
    EXPECT_EQ(menu.Text("challenges_view/daily/challenge/running/amount"), "42/60");
    EXPECT_EQ(menu.Text("challenges_view/long/challenge/running/amount"), "2/3");
    EXPECT_FALSE(IsShown("challenges_view/daily/challenge/done"));
}

TEST_F(Challenges, ReplaceOneThatNoLongerExistsWithoutKeepingItsProgress)
{
    // No challenge has this name, so another takes its place. Its progress of 75 would complete
    // one that asks for 60, and the reward would be had for nothing if it were kept.
    SetChallenges("gone", "0:75:3", "0:0:0");
    Open();
    EXPECT_FALSE(IsShown("challenges_view/daily/challenge/done"));
    EXPECT_TRUE(Challenge(0).ChallengeConfig);
    EXPECT_EQ(Challenge(0).CompletedAmountOnChallenge + Challenge(0).GamesPlayed, 0);
}

TEST_F(Challenges, CanBeClaimedOnceAndReturnAfterEightHours)
{
    SetChallenges("lay_tiles", "0:75:3", "0:0:0"); // 60 tiles are enough, so the challenge is done
    const int64_t coins = menu.GetBalance(Coins);
    Open();
    Screen::Save("challenges_done");
    // No time passes between the two taps, as in a double click. The balance below shows that the
    // reward is paid once.
    menu.Tap("challenges_view/daily/challenge/done/claim", 0);
    menu.Tap("challenges_view/daily/challenge/done/claim", 4);
    Screen::Save("challenges_reward");
    EXPECT_EQ(menu.View(), "daily_reward_popup");
    TapBesidePopup();
    menu.world.Run(2);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.GetBalance(Coins), coins + 40); // the reward
    Open();
    EXPECT_TRUE(IsShown("challenges_view/daily/wait"));
    // The eight hours began with the claim, some seconds ago, so the last full minute is already
    // missing.
    EXPECT_EQ(menu.Text("challenges_view/daily/wait/time"), "7h 59min");
    Screen::Save("challenges_waiting");

    // All nine hours pass in a single step, one more than the wait needs. The list notices this at
    // its next look, for which the run below leaves more than a minute.
    menu.world.Step(9 * 3600); // nine hours
    menu.world.Run(61);        // the list looks once a minute whether the next challenge is due
    EXPECT_TRUE(IsShown("challenges_view/daily/challenge/running")) << "the next challenge doesn't begin by itself";
    EXPECT_NE(Challenge(0).ActiveChallenge, "lay_tiles");
}

TEST_F(Challenges, KeepTheLongOneUntilItsPackIsGranted)
{
    SetChallenges("lay_tiles", "0:2:1", "0:3:5");
    Open();
    Screen::Save("challenges_long_done");
    const SceneObject& pack = MenuOfTest::Find("challenges_view/long/challenge/box/pack/pack");
    EXPECT_EQ(pack.Find("shake/turn/parts/whole/book/face")->GetComponent<Sprite>()->GetSprite(), "pack_book_common")
        << "the free pack has the cover of another one";
    // The claim can't get through now. The challenge has to stay until the pack is there, or the
    // player would lose the reward.
    menu.network->isBroken = true;
    menu.Tap("challenges_view/long/challenge/done/claim", 3);
    EXPECT_EQ(Challenge(1).ActiveChallenge, "long_daily_quest") << "the challenge is over before its pack has come";
    menu.network->isBroken = false;
    // The claim isn't tapped again: the request has to succeed by itself after the network
    // returns. Just then may the challenge end.
    menu.WaitFor([&] { return menu.Cards().size() == 9; });
    EXPECT_EQ(Challenge(1).ActiveChallenge, "");
    Screen::Save("challenges_pack");
    menu.world.Run(1.5);
    menu.Pick(menu.NewCard());
    menu.Tap("pack_open/bottom/bar/keep", 4);
    EXPECT_EQ(menu.View(), "home");
    Open();
    EXPECT_TRUE(IsShown("challenges_view/long/wait"));
    Screen::Save("challenges_long_waiting");
}

TEST_F(Challenges, OpenOnlyOneRewardHoweverEarlyTheyAreTapped)
{
    SetChallenges("lay_tiles", "0:75:3", "0:3:5");
    menu.Tap("menu/pages/home/upper/challenges", 0.25); // the view is still opening
    // Both rewards can be claimed, and the second tap follows after 0.05 seconds, before the pack
    // can cover the list. The first tap wins.
    menu.Tap("challenges_view/long/challenge/done/claim", 0.05);
    menu.Tap("challenges_view/daily/challenge/done/claim", 3);
    EXPECT_EQ(menu.View(), "pack_open");
    EXPECT_EQ(NavigationManager::Instance()->StackSize(), 2u) << "another view covers the pack";
    EXPECT_EQ(Challenge(0).ActiveChallenge, "lay_tiles") << "the daily challenge was claimed, too";
}

// While the list opens, the box of the reward grows for half a second. Then it shakes.
TEST_F(Challenges, ShakeTheBoxOfARewardUntilItIsClaimed)
{
    SetChallenges("lay_tiles", "0:75:3", "0:3:5");
    const Transform& box = MenuOfTest::Find("challenges_view/daily/challenge/box").GetTransform();
    // The box at rest, read before the list opens. Growing and shaking are measured against it,
    // and both have to end in it.
    const Vector3 position = box.GetLocalPosition(), scale = box.GetLocalScale();
    menu.Tap("menu/pages/home/upper/challenges", 0.05);
    EXPECT_LT(box.GetLocalScale().x, scale.x / 2);
    // Now 0.4 of the 0.5 seconds have passed, so the box is still short of its full size. The list
    // is then closed in the middle of the growth.
    menu.world.Run(0.35);
    EXPECT_LT(box.GetLocalScale().x, scale.x);
    menu.Tap("challenges_view/close", 1);
    EXPECT_EQ(menu.View(), "home");
    // Just past the half second, so the box has its full size and the shaking has begun.
    menu.Tap("menu/pages/home/upper/challenges", 0.55);
    EXPECT_NE(box.GetLocalPosition(), position) << "the box doesn't shake";
    menu.Tap("challenges_view/daily/challenge/done/claim", 0.1);
    // The claim stops the shaking, and the box must be back exactly at rest, not where the last
    // shake left it.
    EXPECT_EQ(box.GetLocalPosition(), position);
    EXPECT_EQ(box.GetLocalScale(), scale);
}

TEST_F(Challenges, OpenNoRewardAfterThePlayerHasLeft)
{
    SetChallenges("lay_tiles", "0:75:3", "0:0:0");
    UserMethods::PlayerState().HasLinkedDevice = true; // it may have claimed the reward, so the game asks first
    // The answer takes a second, but the list is closed 0.2 seconds after the claim. It arrives
    // during the three seconds that follow, when no reward may open over the home page.
    menu.network->delay = 1;
    Open();
    menu.Tap("challenges_view/daily/challenge/done/claim", 0.2);
    menu.Tap("challenges_view/close", 3);
    EXPECT_EQ(menu.View(), "home");
    Open();
    // The reward isn't lost by leaving: a second claim, with enough time for the answer, still
    // opens it.
    menu.Tap("challenges_view/daily/challenge/done/claim", 3);
    EXPECT_EQ(menu.View(), "daily_reward_popup");
}

TEST_F(Challenges, LetThePlayerReplaceAnOldOne)
{
    SetChallenges("lay_tiles", "0:42:3", "0:2:4"); // the time 0 lies far more than a day back
    Open();
    menu.Tap("challenges_view/daily/challenge/other", 1.5);
    Screen::Save("challenges_exchange");
    // The first button of the question agrees. It is found by its index, so it is tapped by
    // position instead of by path.
    const Vector3 yes = MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition();
    Touch::Tap(yes.x, yes.y);
    menu.world.Run(1.5);
    EXPECT_NE(Challenge(0).ActiveChallenge, "lay_tiles");
    // The new challenge starts from nothing, without the 42 of the old one, and can't be exchanged
    // again right away.
    EXPECT_EQ(Challenge(0).CompletedAmountOnChallenge, 0);
    EXPECT_FALSE(IsShown("challenges_view/daily/challenge/other"));
}

TEST_F(Challenges, ShowNewPlayersOnlyTheirFirst)
{
    SetChallenges("first_matches", "0:1:1", "0:0:0");
    Open();
    Screen::Save("challenges_first");
    EXPECT_FALSE(IsShown("challenges_view/long"));
    // Changes the state behind the view. The list is closed and opened again below, so that it
    // shows the new progress.
    UserMethods::PlayerState().GetDailyChallenge(0).CompletedAmountOnChallenge = 2; // all that the challenge asks for
    menu.Tap("challenges_view/close");
    Open();
    menu.Tap("challenges_view/first/row/challenge/done/claim", 3);
    TapBesidePopup();
    menu.world.Run(2);
    // Unlike the daily ones, which return after eight hours, the second challenge takes the place
    // of the first without a wait.
    EXPECT_EQ(Challenge(0).ActiveChallenge, "staged_play") << "the second challenge doesn't follow at once";
    EXPECT_EQ(menu.GetBalance(Gems), PackOfTest::StartGems + 60); // the reward
}
