/*
 * Plays the guide of a player's first days with simulated touches and checks what he says and
 * which view is open. `Beginner` brings the menus into the state after the tutorial; most tests
 * then type and confirm a name and move on with `PlayMatches`, which sets the progress of the
 * first challenge and loads the menus again. Player state, touches and scenes are reached through
 * static calls, so each step builds on what the steps before have left there. Simulated time
 * passes while `world` runs, also in the seconds given to `Tap`, and the checks depend on these
 * waits. `MenusWithoutQueue` swaps a part of the main scene for two tests and has to exist before
 * the menus do.
 */
#include "collection/BoosterView.h"
#include "menus/BoosterMenuCard.h"
#include "menus/MenuScroller.h"
#include "platform/drawing/Camera.h"
#include "platform/text/Text.h"
#include "platform/touch/Keyboard.h"
#include "services/player/LevelUpNote.h"
#include "shop/ShopView.h"
#include "social/accounts/SelectUsernamePopup.h"
#include "tests/collection/PackOfTest.h"
#include "tests/support/AuthoredFiles.h"
#include "tests/support/Chance.h"
#include "tests/support/ClickablePositions.h"
#include "tests/support/PictureStrip.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

#include <fstream>
#include <iterator>
#include <regex>

namespace {

// Somebody who has just played the tutorial.
struct Beginner : MenuOfTest {
    // Language and screen size are set before the world first runs, while the player's state is
    // filled in after the welcome has been pictured. The closing `PlayMatches(1)` passes this
    // state on and loads the menus again, so that a test starts from menus that have been opened
    // with it.
    explicit Beginner(Language language = Language::en, Vector2 screen = {750, 1334}) : language(language)
    {
        LanguageSelection::SetAppLanguage(language);
        LanguageSelection::SetLocaliseFileFromLanguage();
        Screen::SetSize(screen);
        world.Run(1);
        AddPicture(); // of the guide's welcome
        TWUserState& state = UserMethods::PlayerState();
        // The result is dropped because the call is made for its effect: `PlayMatches` needs a
        // challenge at index 0.
        state.GetActiveDailyChallenges(); // the tutorial gives the first one
        // `StoreLocked` stays true until something is bought; two tests below check that the
        // purchase clears it.
        state.TutorialPlayed = state.StoreLocked = true;
        state.GamesPlayed = 1;
        PlayMatches(1);
    }
    // Returns to the menus with `count` matches of the first challenge played.
    void PlayMatches(int count)
    {
        // No match is really played. `count` is the total and not an increase: after the
        // constructor's 1, `PlayMatches(2)` means two matches in all, and `PlayMatches(0)` takes
        // the progress back to nothing.
        UserMethods::PlayerState().GetDailyChallenge(0).CompletedAmountOnChallenge = count;
        UserMethods::PlayerState().DailyChallengesUpdated();
        UserMethods::UpdatePlayerState();
        world.Run(1);
        // Loading the scene makes the menus start over with the progress just set. Callers check
        // the guide's text right after this method, so the five seconds must be enough for him to
        // appear.
        Scenes::Load("Main");
        world.Run(5);
    }
    void GiveGems(int amount)
    {
        constexpr int32_t Gems = 10;
        // The gems are booked in the backend and not on the device, so the device has to update
        // its own number afterwards.
        LocalPeers::Current().GetBackend()->GetPlayers().GetBooks().Book(UserMethods::Player()->userId, Gems, amount,
                                                                         "test", /*now=*/0);
        CommerceMethods::UpdateAvailableGems();
    }
    // Adds the screen to the strip of pictures that shows the whole test.
    void AddPicture()
    {
        // Saving after each picture means that a test that stops early still leaves the strip up
        // to that point. The language in the name keeps the English and German runs apart.
        strip.Add();
        strip.Save("first_days_" + std::string(EnumeratorName(language)));
    }
    // Whether the guide says the text with this key. Also adds a picture, as does `IsSilent`.
    bool Says(std::string_view key)
    {
        // The picture is taken before the comparison, so the strip also shows the screen of a
        // check that fails.
        AddPicture();
        // The text counts only while the guide speaks. It is compared with the name filled in as
        // ROBIN, which is why the tests call their player Robin.
        return TutorialTiler::Instance()->IsSpeaking() &&
               Text("tutorial_guide/tiler/all/speech/text") ==
                   FillText(LanguageProvider::GetNamedTextImmediate(key), {"ROBIN"});
    }
    bool IsSilent()
    {
        AddPicture();
        return !TutorialTiler::Instance()->IsSpeaking();
    }
    // A tap on nothing in particular, which closes a text of the guide unless the player has to follow it.
    void TapBesideGuide() { Touch::Tap(300, -100); }
    // Moves in eight equal steps with one frame each, so that the menus see a drag and not a jump:
    // the default distance of 240 gives 30 units upwards per frame. The two seconds after the
    // release let a scroll or a change of page come to rest before the next check.
    void Swipe(Vector3 from, Vector2 distance = {0, 240})
    {
        Touch::Press(from.x, from.y);
        for (int frame = 1; frame <= 8; ++frame) {
            Touch::Move(from.x + distance.x * static_cast<float>(frame) / 8,
                        from.y + distance.y * static_cast<float>(frame) / 8);
            world.Step();
        }
        Touch::Release();
        world.Run(2);
    }
    void WaitFor(const std::function<bool()>& condition)
    {
        // A condition that isn't met in time is a fatal failure, but `ASSERT_TRUE` returns from
        // this helper only, and the calling test goes on.
        ASSERT_TRUE(world.RunUntil(condition, 60));
        world.Run(1.5);
    }
    void ClaimReward()
    {
        // Needs a finished challenge in the first row, which the tests get from `PlayMatches(2)`.
        // Afterwards the reward is closed and the guide has had five seconds to go on to his next
        // text.
        Tap("menu/pages/home/upper/challenges", 1.5);
        AddPicture();
        Tap("challenges_view/first/row/challenge/done/claim", 4);
        AddPicture();
        Touch::Tap(0, -400); // closes the reward
        world.Run(5);
    }
    // Buys the shop's pack, and keeps one of its cards.
    void OpenPack()
    {
        TapAt(Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack().GetTransform().GetPosition(), 3);
        AddPicture();
        // No wait is needed after this tap because the next line waits for the nine cards
        // themselves.
        Tap("pack_open/offer/buy", 0);
        WaitFor([] { return PackOfTest::Cards().size() == 9; });
        // The camera gives positions from a corner of the screen, but touches are measured from
        // its middle, so half the size is taken off. On a screen of 750 x 1334 the point (375,
        // 667) becomes (0, 0). Index 4 is the fifth of the nine cards.
        const Vector2 fifth =
            Camera::ForLayer("_MainPerspective")->WorldToScreen(PackOfTest::Cards()[4]->GetTransform().GetPosition()) -
            Screen::GetSize() / 2.0f;
        Touch::Tap(fifth.x, fifth.y);
        WaitFor([] { return Find("pack_open/bottom/bar").IsActive(); });
        AddPicture();
        Tap("pack_open/bottom/bar/keep", 5);
    }
    static const BoosterMenuCard& NewCard()
    {
        // Takes the first of the newly unlocked boosters, so a pack must have been opened before,
        // and dereferences what the list returns, so the card must already be in the list of the
        // cards page.
        return *Find("menu/pages/cards")
                    .GetComponent<BoosterView>()
                    ->GetCardInListWithName(UserMethods::PlayerState().NewlyUnlockedBoosters.at(0));
    }
    const Language language;
    PictureStrip strip;
};

} // namespace

class FirstDays : public testing::TestWithParam<std::pair<Language, Vector2>> {};

// One walk through the whole guide, in which every part needs the one before: the name, the first
// challenge, its reward, the shop, the pack, the new card and the next match.
TEST_P(FirstDays, LeadFromANameOverTheFirstRewardToANewCardAndTheNextMatch)
{
    Beginner menu(GetParam().first, GetParam().second);
    // Fatal, because the name below is typed into this popup.
    ASSERT_EQ(menu.View(), "username_popup");
    menu.AddPicture();
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    EXPECT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    menu.TapBesideGuide();
    menu.world.Run(2);
    EXPECT_TRUE(menu.IsSilent());

    // The second match completes the challenge, so the guide now asks the player to claim the
    // reward instead of pointing at the challenge.
    menu.PlayMatches(2);
    EXPECT_TRUE(menu.Says("tutorial.claim_daily_challenge"))
        << "the guide doesn't speak, or the player is asked for a name again";
    // Unlike the first text, this one has to be followed, so the tap mustn't end it. `ClaimReward`
    // then shows that the button still works after the tap and the swipe.
    menu.TapBesideGuide();
    menu.world.Run(1);
    // This swipe must not change the page.
    menu.Swipe(menu.Find("menu/pages/home/upper/challenges").GetTransform().GetPosition(), {-400, 0});
    menu.ClaimReward();

    EXPECT_TRUE(menu.Says("tutorial.shop.player_unlocked_shop"));
    Touch::Tap(0, 0); // anywhere else, which must do nothing
    menu.Tap("menu/tabs/shop", 3);
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_buy_first_booster"));
    StoreCell& cell = menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack();
    menu.Swipe(cell.GetTransform().GetPosition()); // must not scroll the shop
    menu.OpenPack();

    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_click_on_booster_view"));
    menu.Tap("menu/tabs/cards", 3);
    EXPECT_TRUE(menu.Says("tutorial.booster_view"));
    // `NewCard` reads the first entry, so an empty list has to stop the test here.
    ASSERT_EQ(UserMethods::PlayerState().NewlyUnlockedBoosters.size(), 1u);
    const BoosterMenuCard& card = menu.NewCard();
    menu.Swipe(card.GetTransform().GetPosition()); // must not scroll the list
    menu.TapAt(card.GetTransform().GetPosition(), 2);
    menu.AddPicture();
    EXPECT_EQ(menu.View(), "card_info_popup");
    EXPECT_EQ(card.GetObject().GetLayer(), "_MainPopup") << "the popup covers the card";
    Touch::PressBack();
    menu.world.Run(3);
    // The same text is expected twice: on the cards page, from which the player has to go home,
    // and on the home page, where the button for playing is.
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_play_again"));
    menu.Tap("menu/tabs/home", 3);
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_play_again"));
    LevelUpNote().Write(1); // its popup must wait until the player is back from choosing cards
    menu.Tap("menu/pages/home/play/button", 6);
    EXPECT_TRUE(menu.Says("tutorial.shop.booster_select"));
    // The guide still speaks, yet the tutorial already counts as finished.
    EXPECT_FALSE(TutorialTiler::IsRunningTutorial());
    Touch::PressBack();
    menu.world.Run(3);
    EXPECT_EQ(menu.View(), "level_up_popup");
}

// The second screen is as high as the first but narrower, 600 instead of 750, and goes with the
// German texts. The empty first argument leaves the suite without a prefix.
INSTANTIATE_TEST_SUITE_P(, FirstDays,
                         testing::Values(std::pair(Language::en, Vector2(750, 1334)),
                                         std::pair(Language::de, Vector2(600, 1334))));

// The two texts react differently: the first may be ignored and ends at the back key, the second
// has to be followed and stays. In both cases the key is used up by the guide and mustn't count as
// a wish to quit.
TEST(FirstDaysGuide, StopsSpeakingAtTheBackKeyWhichDoesntCloseTheGame)
{
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    ASSERT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    Touch::PressBack();
    menu.world.Run(2);
    EXPECT_TRUE(menu.IsSilent());
    EXPECT_FALSE(menu.world.WantsToQuit());
    menu.PlayMatches(2);
    ASSERT_TRUE(menu.Says("tutorial.claim_daily_challenge"));
    Touch::PressBack();
    menu.world.Run(2);
    EXPECT_TRUE(menu.Says("tutorial.claim_daily_challenge"))
        << "the back key ends a text that the player has to follow";
    EXPECT_FALSE(menu.world.WantsToQuit());
}

TEST(FirstDaysGuide, WelcomesPlayersOnTheHomePageOnly)
{
    // `Beginner` would mark the tutorial as played, so the welcome is tested with the plain menus.
    MenuOfTest menu;
    // Goes by position and not by whether the object is active: a part that has slid more than 700
    // units to the side is outside the screen, whose edges are 375 from the middle.
    const auto isVisible = [](std::string_view part) {
        return std::abs(MenuOfTest::Find("tutorial_guide/" + std::string(part)).GetTransform().GetPosition().x) < 700;
    };
    EXPECT_TRUE(isVisible("tiler") && isVisible("languages"));
    // After 0.15 seconds the guide is still on his way out, which the picture is meant to show.
    menu.Tap("menu/tabs/friends", 0.15);
    Screen::Save("welcome_leaves");
    menu.world.Run(2);
    EXPECT_FALSE(isVisible("tiler") || isVisible("languages"));
    Screen::Save("welcome_gone");
    menu.Tap("menu/tabs/home", 2);
    EXPECT_TRUE(isVisible("tiler") && isVisible("languages"));
}

TEST(FirstDaysGuide, ChangesTheLanguageOfPagesThatWereOpenBefore)
{
    MenuOfTest menu;
    const auto initial = [] { return MenuOfTest::Text("menu/pages/home/tile/float/turn/face/letter"); };
    // Opens the page as well as reading it. The first call therefore makes sure that the page has
    // been open in English before the language changes, and the menus have to go home before the
    // language buttons can be tapped.
    const auto readLockedPage = [&] {
        menu.Tap("menu/tabs/tournaments", 2);
        return MenuOfTest::Text("menu/pages/tournaments/tournaments_locked/text");
    };
    EXPECT_EQ(initial(), "Y") << "not the initial of \"You\"";
    EXPECT_EQ(readLockedPage(), "Cups open at level 5.");
    menu.Tap("menu/tabs/home", 2);
    // Taps on until German is reached, so the order of the languages doesn't matter as long as
    // German is among them.
    while (LanguageSelection::GetAppLanguage() != Language::de)
        menu.Tap("tutorial_guide/languages/next", 0.3);
    EXPECT_EQ(initial(), "D");
    EXPECT_EQ(readLockedPage(), "Turniere gibt es ab Stufe 5.");
}

TEST(FirstDaysGuide, LeavesWhenTheChallengesOpen)
{
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    EXPECT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    // Here the player follows the guide instead of tapping beside him, and that has to end the
    // text as well.
    menu.Tap("menu/pages/home/upper/challenges", 2);
    EXPECT_EQ(menu.View(), "challenges_view");
    EXPECT_TRUE(menu.IsSilent());
    Screen::Save("challenges_after_guide");
}

// The backend confirms the name after a second. The guide then appears at once or, if the player has just tapped PLAY,
// after the search for an opponent.
TEST(FirstDaysGuide, WaitsUntilAPlayerWhoTapsPlayIsBack)
{
    int searches = 0;
    // The three times lie around the answer after one second. A press at 0.7 is released at 0.8,
    // before the answer; one at 0.95 is released at 1.05, so the answer comes during the touch;
    // one at 1.1 begins after it.
    for (const double secondsBeforePlay : {0.7, 0.95, 1.1}) {
        SCOPED_TRACE(secondsBeforePlay);
        Beginner menu;
        const auto network = std::make_shared<NetworkOfTest>();
        network->delay = 1;
        // Installed after the menus have loaded and before the name is confirmed, so that the
        // delay applies to the confirmation and doesn't hold up the constructor.
        Methods::QueueExecutor()->Executor = network;
        menu.Type("username_popup/name", "Robin");
        menu.Tap("username_popup/confirm", secondsBeforePlay);
        const Vector3 play =
            menu.Find("menu/pages/home/play/button").GetComponent<BoxCollider>()->GetBounds().GetCenter();
        // Pressed and released by hand, because the finger has to stay down for a tenth of a
        // second in which the answer may arrive.
        Touch::Press(play.x, play.y);
        menu.world.Run(0.1);
        Touch::Release();
        menu.world.Run(3);
        const bool isSearching = menu.View() == "pregame_view";
        searches += isSearching;
        // Exactly one of the two must have happened: either a search runs and the guide keeps
        // silent, or no search runs and he speaks.
        EXPECT_EQ(menu.IsSilent(), isSearching);
        if (!isSearching) continue;
        menu.Tap("pregame_view/cancel/button", 4);
        EXPECT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    }
    // Without this check the test would also pass if no touch had ever reached the button, and the
    // wait for the guide would go untested.
    EXPECT_GT(searches, 0) << "no tap on PLAY has started a search";
}

TEST(FirstDaysGuide, DoesntLeadToASecondPackOnceOneIsPaidFor)
{
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    menu.TapBesideGuide();
    // A pack costs 60, so after the purchase there is enough left for another, and the gems alone
    // would be a reason to lead the player to the shop again.
    menu.GiveGems(120); // enough for two packs
    menu.world.Run(2);
    menu.Tap("menu/tabs/shop", 3);
    menu.TapAt(
        menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack().GetTransform().GetPosition(), 3);
    // The menus are loaded again only a tenth of a second after the purchase, before the pack has
    // been opened. The shop must be unlocked by then, and the new menus have to open the pack by
    // themselves.
    menu.Tap("pack_open/offer/buy", 0.1);
    EXPECT_FALSE(UserMethods::PlayerState().StoreLocked);
    Scenes::Load("Main");
    menu.world.Run(8);
    EXPECT_TRUE(menu.IsSilent());
    EXPECT_EQ(menu.View(), "pack_open") << "the pack that is paid for isn't open";
}

// Taps and swipes at random, mostly on buttons, from the moment when the guide points at the first reward. Each seed
// gives another sequence of touches: --gtest_shuffle --gtest_repeat=200 tries many.
TEST(FirstDaysGuide, NeverLocksInAPlayerWhoTouchesAnything)
{
    constexpr int Touches = 150;
    constexpr int MostInVain = 80; // touches in a row that change nothing

    // Taking the seed from the test framework makes a failing sequence repeatable with
    // `--gtest_random_seed`.
    Chance chance(static_cast<uint32_t>(testing::UnitTest::GetInstance()->random_seed()));
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 1);
    menu.PlayMatches(2);
    // Describes what the player sees as one string: the scene, the view, the page and the guide's
    // text if he speaks. Two equal strings in a row mean that a touch has changed nothing of
    // these.
    const auto shown = [&] {
        return Scenes::GetCurrent() + " " + std::string(menu.View()) + " " +
               std::to_string(MenuScroller::Instance()->GetCurrentPage()) +
               (TutorialTiler::Instance()->IsSpeaking() ? menu.Text("tutorial_guide/tiler/all/speech/text") : "");
    };
    std::string last;
    for (int touch = 0, inVain = 0, matches = 2; touch < Touches; ++touch) {
        // The ranges are half of the 750 x 1334 screen on each side of its middle. In seven of ten
        // cases, if there is something to click, its position replaces the random point.
        Vector2 point(chance.Between(-375, 375), chance.Between(-667, 667));
        const std::vector<Vector2> items = ClickablePositions();
        if (!items.empty() && chance.Happens(0.7)) point = items[chance.Below(items.size())];
        Touch::Press(point.x, point.y);
        // Some touches are swipes, the others taps.
        for (int frame = chance.Happens(0.3) ? 6 : 0; frame > 0; --frame) {
            point += Vector2(chance.Between(-90, 90), chance.Between(-30, 30));
            Touch::Move(point.x, point.y);
            menu.world.Step(1.0 / 30);
        }
        Touch::Release();
        // A touch may have opened a text field, and without typing the player couldn't get past
        // the choice of a name.
        if (Keyboard::IsOpen()) Keyboard::Type("Robin");
        if (chance.Happens(0.05)) Touch::PressBack();
        // A random rest of up to a second lets the next touch fall into movements and transitions
        // as well as into quiet moments.
        for (double rest = chance.Between(0, 1); rest > 0; rest -= 1.0 / 30)
            menu.world.Step(1.0 / 30);
        // Returns from a match or the search for one. Two matches count as played before the loop,
        // so the first return makes it three.
        if (Scenes::GetCurrent() != "Main" || menu.View() == "pregame_view") menu.PlayMatches(++matches);
        // `last` starts empty, so the first touch always counts as a change. The count can thus
        // reach 80 at the 81st touch at the earliest, and the 69 touches left then can't reach it
        // a second time.
        inVain = shown() == last ? inVain + 1 : 0;
        last = shown();
        if (inVain < MostInVain) continue;
        // The touches so far may have missed the only button that works.
        for (const Vector2 button : ClickablePositions()) {
            // The positions were collected before the loop, so it stops at the first change, after
            // which they may be out of date.
            if (shown() != last) break;
            Touch::Tap(button.x, button.y);
            menu.world.Run(3);
        }
        ASSERT_NE(shown(), last) << "no button changes anything";
        inVain = 0;
    }
}

TEST(FirstDaysGuide, LeadsToThePackTwiceIfThePlayerDoesntBuyIt)
{
    Beginner menu;
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    // With the price in hand the guide goes straight to the shop, although no reward has been
    // claimed.
    menu.GiveGems(60); // the price of a pack
    menu.TapBesideGuide();
    menu.world.Run(2);
    EXPECT_TRUE(menu.Says("tutorial.shop.player_unlocked_shop"));
    menu.PlayMatches(0); // only opens the menus anew
    EXPECT_TRUE(menu.Says("tutorial.shop.player_unlocked_shop"))
        << "the tutorial doesn't start again after the game was closed";
    menu.Tap("menu/tabs/shop", 3);
    // The guide returns once after the player has closed the pack without buying. After the second
    // refusal he gives up, as the check below the loop shows.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_TRUE(menu.Says("tutorial.shop.player_should_buy_first_booster"));
        const Vector3 pack =
            menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack().GetTransform().GetPosition();
        Touch::Tap(pack.x, pack.y);
        menu.world.Run(3);
        EXPECT_EQ(menu.View(), "pack_open");
        Touch::Tap(0, 620); // beside the pack, which closes the view
        menu.world.Run(3);
    }
    EXPECT_TRUE(menu.IsSilent());
    menu.Tap("menu/tabs/friends", 2);
    EXPECT_EQ(menu.View(), "friends") << "the tabs are still blocked";
}

namespace {

// Replaces the queue of popups by a `TilerTutorial`, whose guide appears by himself.
class MenusWithoutQueue {
public:
    // The scene and templates are read from the folder of `m_files`, so the game's own are linked
    // into it. The templates go into a subfolder because `templates` itself holds the authored
    // file. In the copied scene every mention of the queue becomes the name of that template.
    MenusWithoutQueue()
    {
        std::filesystem::create_directory_symlink(m_game / "clips", Resources::Folder() / "clips");
        std::filesystem::create_directory_symlink(m_game / "templates", Resources::Folder() / "templates/game");
        std::ifstream file(m_game / "scenes/Main.json");
        const std::string scene{std::istreambuf_iterator<char>(file), {}};
        m_files.Write("scenes/Main.json", std::regex_replace(scene, std::regex("popup_queue"), "guide_alone"));
    }

private:
    // Must be declared before `m_files`, which makes `Resources::Folder()` point elsewhere. The
    // path is canonical because a relative target of a link would be looked up from the link's own
    // folder.
    const std::filesystem::path m_game = std::filesystem::canonical(Resources::Folder());
    const AuthoredFiles m_files{{"templates/guide_alone.json", R"({"components": [
        {"type": "TilerTutorial", "m_challengesButton": "/menu/pages/home/upper/challenges",
         "m_shopTabUIItem": "/menu/tabs/shop", "m_boosterTabUIItem": "/menu/tabs/cards",
         "m_shopView": "/menu/pages/shop", "m_boosterView": "/menu/pages/cards", "m_boosterInfoView": "/card_info_popup",
         "m_fingerTemplate": "template:guide_finger", "m_tilerMiddlePosition": [-90, 0, 0],
         "m_tilerBottomPosition": [-90, -330, 0], "m_levelUpView": "/level_up_popup",
         "m_changeUsername": "/username_popup", "m_dailyRewardClaimView": "/daily_reward_popup",
         "m_boosterCardReveal": "/card_reveal_popup"}]})"}};
};

} // namespace

TEST(FirstDaysGuide, AppearsByHimselfWithoutAQueueOfPopups)
{
    // Declared before the menus, so that they load the changed scene and are gone before its files
    // are.
    const MenusWithoutQueue scene;
    Beginner menu;
    EXPECT_TRUE(menu.IsSilent()) << "the guide speaks before the player has a name";
    // Without the queue nothing opens this popup, so the test does it.
    SelectUsernamePopup::Instance()->ShowSelectUserName();
    menu.world.Run(1);
    menu.Type("username_popup/name", "Robin");
    menu.Tap("username_popup/confirm", 5);
    EXPECT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    menu.TapBesideGuide();
    menu.PlayMatches(2);
    EXPECT_TRUE(menu.Says("tutorial.claim_daily_challenge"));
    menu.ClaimReward();
    EXPECT_TRUE(menu.Says("tutorial.shop.player_unlocked_shop"));
    menu.Tap("menu/tabs/shop", 3);
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_buy_first_booster"));
    menu.OpenPack();
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_click_on_booster_view"));
    menu.Tap("menu/tabs/cards", 3);
    EXPECT_TRUE(menu.Says("tutorial.booster_view"));
    menu.TapAt(menu.NewCard().GetTransform().GetPosition(), 2);
    EXPECT_EQ(menu.View(), "card_info_popup");
    EXPECT_TRUE(TutorialTiler::IsRunningTutorial());
    Touch::PressBack();
    menu.world.Run(3);
    // With the queue the guide would now send the player to the next match; alone he is finished
    // once the card has been closed.
    EXPECT_TRUE(menu.IsSilent()) << "the guide leads on to the next match";
    EXPECT_FALSE(TutorialTiler::IsRunningTutorial());
}

TEST(FirstDaysGuide, AlsoLeadsToACardThatIsSoldWithoutAPack)
{
    const MenusWithoutQueue scene;
    Beginner menu;
    UserMethods::Player()->username = "Robin"; // chosen in an earlier run of the game
    // Loads the menus again so that the guide finds the name. No popup asks for it this time.
    menu.PlayMatches(1);
    EXPECT_TRUE(menu.Says("tutorial.highlight_daily_quest"));
    menu.PlayMatches(2);
    menu.ClaimReward();
    menu.Tap("menu/tabs/shop", 3);
    StoreCell& cell = menu.Find("menu/pages/shop").GetComponent<ShopView>()->GetRandomBoosterPack();
    // Puts another product into the cell that the guide points at but keeps its type. Buying it
    // goes through `card_reveal_popup` instead of `pack_open`, and the guide has to notice this
    // purchase too.
    cell.SetupCell(CommerceMethods::GetProductWithName("StarterPack"), StoreCellType::RandomBooster);
    menu.TapAt(cell.GetTransform().GetPosition(), 2);
    menu.Tap("card_reveal_popup/offer/buy", 6);
    for (int tap = 0; tap < 2; ++tap) { // the first turns the card over, the second closes the view
        // Checked before both taps: the guide mustn't speak while the card is being revealed.
        EXPECT_TRUE(menu.IsSilent());
        Touch::Tap(0, 190);
        menu.world.Run(4);
    }
    EXPECT_TRUE(menu.Says("tutorial.shop.player_should_click_on_booster_view"));
    EXPECT_FALSE(UserMethods::PlayerState().StoreLocked);
    menu.Tap("menu/tabs/cards", 3);
    EXPECT_TRUE(menu.Says("tutorial.booster_view"));
}
