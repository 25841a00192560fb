/*
 * Checks which popups the menus open when a player comes back from a match, in what order, and
 * what settles each of them. `AfterMatch` gives the player a name; its tests usually make
 * something due, for example with `ReachLevel`, and then call `ReturnToMenus`, which loads the
 * menus and gives the popups time to open. What is due is kept outside the scene, in
 * `LevelUpNote`, the preferences and the player's state, so it outlives each loading. Other tests
 * cover a level the backend hasn't heard of, the way from the stars to a store or an email, and
 * the figures of the statistics.
 */
#include "helpcentre/ZelCenterSettings.h"
#include "home/popups/LevelUpPopup.h"
#include "home/popups/RateUsPopup.h"
#include "home/records/StatsView.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/ComponentType.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/player/LevelUpNote.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/support/LevelWithoutCards.h"
#include "tests/support/PhoneOfTest.h"
#include "tests/support/PictureStrip.h"

namespace {

// The numbers by which `GetBalance` tells the currencies apart.
constexpr int Coins = 1, Gems = 10;

// The menus of a player with a name, who comes back to them after matches.
class AfterMatch : public testing::Test {
protected:
    AfterMatch()
    {
        // Without a name the menus would ask for one first, ahead of the popups tested here.
        const auto player = UserMethods::Player();
        player->userNameForTag = player->username = "Robin";
        UserMethods::UpdateUsername(player, /*receiver=*/nullptr);
        menu.world.Run(1);
    }
    // As a match does: tells the backend and the device of the level, and makes its popup due.
    void ReachLevel(int level)
    {
        // Twenty points above the minimum put the player inside the level and not on its border.
        // The same document goes to the device and to the backend, so both derive the same level
        // from it.
        const std::string document =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(level).minXp + 20});
        UserMethods::Player()->publicClientReadState = document;
        LocalPeers::Current().GetBackend()->GetPlayers().WriteDocument(UserMethods::Player()->userId,
                                                                       Players::PublicReadDocument, document);
        LevelUpNote().Write(level);
    }
    static void SetStoreAndSupport()
    {
        ZelCenterTool::ZelCenterSettings::Instance().supportEmailAddress = "help@example.org";
        // The address of the store can only be set as templates do.
        const PublishedField& store = *KestrinHost::StaticType().FindField("m_linkToAppstore");
        *static_cast<std::string*>(store.address(*KestrinHost::Instance())) = "https://example.org/tarnwick";
    }
    void ReturnToMenus(double seconds = 4)
    {
        Scenes::Load("Main");
        menu.world.Run(seconds);
    }

    ShopperOfTest menu;
};

} // namespace

TEST_F(AfterMatch, ShowsTheCardsOfANewLevelUntilTheyAreClosed)
{
    ReachLevel(8);
    ReturnToMenus();
    ASSERT_EQ(menu.View(), "level_up_popup");
    const SceneObject& cards = menu.Find("level_up_popup/new/cards");
    ASSERT_EQ(cards.GetChildCount(), 3) << "the popup doesn't show the three cards of level 8";
    EXPECT_TRUE(cards.GetChild(2).IsActive());
    Screen::Save("level_up");
    // Leaves the popup without an answer. A level with cards stays due until the player taps the
    // button to continue.
    ReturnToMenus();
    EXPECT_EQ(menu.View(), "level_up_popup") << "the popup isn't shown again though the player hasn't closed it";
    menu.Tap("level_up_popup/continue", 2);
    ReturnToMenus();
    EXPECT_NE(menu.View(), "level_up_popup");
}

TEST_F(AfterMatch, GivesGemsAndCoinsOnceForALevelWithoutCards)
{
    ReachLevel(LevelWithoutCards(GameConfigMethods::GetGameConfig()));
    // Read before the popup opens, so that the differences below are exactly what it gives.
    const int64_t gems = menu.GetBalance(Gems), coins = menu.GetBalance(Coins);
    ReturnToMenus();
    Screen::Save("level_up_reward");
    menu.Tap("level_up_popup/continue", 3);
    // This 10 is an amount of gems; that `Gems` is also 10 is a coincidence.
    EXPECT_EQ(menu.GetBalance(Gems), gems + 10);
    EXPECT_EQ(menu.GetBalance(Coins), coins + 100);
    ReturnToMenus();
    EXPECT_NE(menu.View(), "level_up_popup");
}

// Differs from a level with cards, which returns until it is closed: here having been shown is
// enough.
TEST_F(AfterMatch, ShowsALevelWithoutCardsOnlyOnce)
{
    ReachLevel(LevelWithoutCards(GameConfigMethods::GetGameConfig()));
    ReturnToMenus();
    ASSERT_EQ(menu.View(), "level_up_popup");
    ReturnToMenus(); // as if a friend's match had begun while the popup was open
    EXPECT_NE(menu.View(), "level_up_popup");
}

// The backend answers only when the menus have been loaded again.
TEST_F(AfterMatch, ShowsALevelAgainOnlyIfItsRewardIsRefused)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    // A reference, so that changing it redirects the requests that follow; the copy on the next
    // line is needed to undo this.
    std::string& address = Methods::QueueExecutor()->ApiUrl;
    const std::string rightAddress = address;
    const int64_t gems = menu.GetBalance(Gems), coins = menu.GetBalance(Coins);
    ReachLevel(LevelWithoutCards(GameConfigMethods::GetGameConfig()));
    // The order matters. The level is noted only once, before the loop, so the popup of the second
    // round exists only because the refusal in the first has made the level due again.
    for (const bool isRefused : {true, false}) {
        SCOPED_TRACE(isRefused ? "the reward is refused" : "the reward is granted");
        if (isRefused) address += "nowhere/"; // where the backend refuses all requests
        network->delay = 8;
        ReturnToMenus();
        ASSERT_EQ(menu.View(), "level_up_popup");
        menu.Tap("level_up_popup/continue", 1);
        ReturnToMenus(1);
        // About two seconds have passed since the tap and the answer takes eight, so the reward is
        // still undecided. Until then the level mustn't count as due, or the popup would offer it
        // twice.
        EXPECT_FALSE(LevelUpPopup::IsDue());
        network->delay = 0;
        menu.world.Run(30); // until the answer has come
        EXPECT_EQ(LevelUpPopup::IsDue(), isRefused);
        // Put back only after the answer has come, so that the refusal is complete before the next
        // round.
        address = rightAddress;
    }
    // Both rounds together give the reward once.
    EXPECT_EQ(menu.GetBalance(Gems), gems + 10);
    EXPECT_EQ(menu.GetBalance(Coins), coins + 100);
}

// The device has counted the second introduction match, but the game was closed before the backend knew of it.
TEST(LevelUp, WaitsUntilTheBackendKnowsTheLevel)
{
    PhoneOfTest phone;
    phone.SetPlayerName();
    TWUserState& state = UserMethods::PlayerState();
    state.TutorialPlayed = true;
    // This count reaches the backend while the network still works. The 0 below is set after the
    // network has broken, so the device is one match ahead.
    state.IntroGamesCount = 1; // left to play
    UserMethods::UpdatePlayerState();
    phone.world->Run(1);
    const auto network = std::make_shared<NetworkOfTest>();
    network->isBroken = true;
    Methods::QueueExecutor()->Executor = network;
    state.IntroGamesCount = 0;
    UserMethods::UpdatePlayerState();
    LevelUpNote().Write(2);
    phone.world->Run(1);

    // Starts the game anew. The popup and the badge in the menus must both show level 2, although
    // the backend was last told that a match was left.
    phone.Start();
    phone.world->Run(2);
    ASSERT_EQ(MenuOfTest::View(), "level_up_popup");
    EXPECT_EQ(MenuOfTest::Text("level_up_popup/star/level"), "2");
    EXPECT_EQ(MenuOfTest::Text("menu/top/bars/level/badge/number"), "2");
    Screen::Save("level_up_after_start");
}

TEST_F(AfterMatch, KeepsANewLevelForThePlayerWhoHasReachedIt)
{
    ReachLevel(8);
    // Both are copies, so raising the id of one changes neither the other nor the user that is
    // replaced.
    const auto robin = std::make_shared<TarnwickUser>(*UserMethods::Player());
    const auto other = std::make_shared<TarnwickUser>(*robin);
    ++other->userId;
    UserMethods::PersistPlayer(other); // now the device has another player
    EXPECT_FALSE(LevelUpPopup::IsDue());
    LevelUpNote().Write(8); // for the other player
    // Writing and forgetting for one player mustn't touch the note of the other, which is checked
    // once the first is back.
    LevelUpNote().Forget();
    UserMethods::PersistPlayer(robin);
    EXPECT_TRUE(LevelUpPopup::IsDue());

    LevelUpNote().Forget();
    EXPECT_FALSE(LevelUpPopup::IsDue());
    // Set directly under its own key, without `LevelUpNote`. It has to count as due as well, and
    // `Forget` has to clear it too.
    Preferences::Current().Set("levelUp", 1);
    EXPECT_TRUE(LevelUpPopup::IsDue()) << "a level that an earlier version has stored isn't due";
    LevelUpNote().Forget();
    EXPECT_FALSE(LevelUpPopup::IsDue());
}

TEST_F(AfterMatch, ShowsDuePopupsOneAfterAnother)
{
    ReachLevel(9);
    // The player's first challenge would bring the guide, so this is another one. Players with three cards or fewer
    // aren't asked to rate the game.
    UserMethods::PlayerState().ActiveChallenges = TWUserState::List{"play:0:0:0"};
    // Brings the collection above the limit for being asked to rate.
    for (const char* card : {"b_muse", "b_twin"})
        UserMethods::Player()->inventory->push_back({card, 1});
    Preferences::Current().Set("closeCallRound", 1); // as after a close victory: then the game asks for a rating
    SetStoreAndSupport();
    Time::SetUtcNow(1'774'350'000'000); // a holiday in spring
    ReturnToMenus();
    PictureStrip strip;
    std::vector<std::string> seen;
    // Notes each view before answering it. Three rounds are for the popups, the fourth for the
    // home page, where nothing is tapped. An unexpected view isn't answered either, so it turns up
    // in the list and fails the comparison.
    for (int popup = 0; popup < 4; ++popup) {
        seen.emplace_back(menu.View());
        strip.Add();
        if (menu.View() == "level_up_popup")
            menu.Tap("level_up_popup/continue", 3);
        else if (menu.View() == "rate_us_popup")
            menu.Tap("rate_us_popup/stars/later", 3);
        else if (menu.View() == "gift_popup")
            menu.Tap("gift_popup/claim", 3);
    }
    strip.Save("popup_queue");
    EXPECT_EQ(seen, (std::vector<std::string>{"level_up_popup", "rate_us_popup", "gift_popup", "home"}));
    // All conditions set above still hold or have been used up by the answers, so a second return
    // shows whether each answer was remembered.
    ReturnToMenus();
    EXPECT_EQ(menu.View(), "home") << "a popup opens though all have been answered";
}

TEST_F(AfterMatch, LeadsFromTheStarsToTheStoreOrToAnEmail)
{
    SetStoreAndSupport();
    menu.Find("rate_us_popup").GetComponent<RateUsPopup>()->ShowRateUs();
    menu.world.Run(2);
    // The stars named 1 and 2 lead to the letter and 3 leads to the store, so the limit lies
    // between 2 and 3. The player may change the choice freely until one of the buttons is tapped.
    menu.Tap("rate_us_popup/stars/row/2", 1);
    Screen::Save("rate_us");
    EXPECT_TRUE(menu.Find("rate_us_popup/stars/tell").IsActive());
    menu.Tap("rate_us_popup/stars/row/3", 1);
    EXPECT_TRUE(menu.Find("rate_us_popup/stars/store").IsActive());
    menu.Tap("rate_us_popup/stars/row/1", 1);
    menu.Tap("rate_us_popup/stars/tell", 1);
    // The ampersand is there on purpose: in a mail address it would begin another field and cut
    // the text short. It has to arrive as %26, and each space as %20.
    menu.Type("rate_us_popup/letter/text", "More frogs & fewer logs, please: the lake is full of them.");
    Screen::Save("rate_us_letter");
    menu.Tap("rate_us_popup/letter/send", 1);
    Screen::Save("rate_us_thanks");
    // Fatal, because `back` on an empty list is undefined.
    ASSERT_FALSE(RecordingDevice::Current().openedAddresses.empty());
    const std::string& email = RecordingDevice::Current().openedAddresses.back();
    EXPECT_TRUE(email.starts_with("mailto:help@example.org?")) << email;
    EXPECT_NE(email.find("More%20frogs%20%26%20fewer"), std::string::npos);
    constexpr int SentFeedback = 2;
    EXPECT_EQ(UserMethods::PlayerState().rateusPopupResponded, SentFeedback);
}

TEST_F(AfterMatch, ClosesTheStarsWithATapBesideTheirFrameHoweverLargeItIs)
{
    const auto open = [&] {
        menu.Find("rate_us_popup").GetComponent<RateUsPopup>()->ShowRateUs();
        menu.world.Run(1.5);
    };
    // Heights are measured from the middle of the screen, with negative values below it. The frame
    // ends above -300 while it shows the stars, and between -330 and -370 once it has grown for
    // the letter.
    const auto isOpenAfterTapAt = [&](float y) {
        Touch::Tap(0, y);
        menu.world.Run(1);
        return menu.View() == "rate_us_popup";
    };
    open();
    EXPECT_FALSE(isOpenAfterTapAt(-300)) << "a tap just below the frame doesn't close the popup";
    open();
    menu.Tap("rate_us_popup/stars/row/1", 0.1);
    menu.Tap("rate_us_popup/stars/tell", 1);
    EXPECT_TRUE(isOpenAfterTapAt(-330)) << "a tap on the lower part of the grown frame closes the popup";
    EXPECT_FALSE(isOpenAfterTapAt(-370));
    open();
    menu.Tap("rate_us_popup/stars/row/1", 0.1);
    // After 0.2 seconds the frame is still growing, and a tap below its final edge already has to
    // count as beside it.
    menu.Tap("rate_us_popup/stars/tell", 0.2);
    EXPECT_FALSE(isOpenAfterTapAt(-370)) << "a tap below the growing frame doesn't close the popup";
    // The popup was closed with the large frame. Opened again, it has to show the stars in the
    // small one; if the old size were kept, a tap at -300 would fall inside.
    open();
    EXPECT_TRUE(menu.Find("rate_us_popup/stars").IsActive());
    EXPECT_FALSE(isOpenAfterTapAt(-300));
}

TEST_F(AfterMatch, ShowsStatisticsAndLeaguesFromThePlayersDocuments)
{
    menu.Tap("menu/pages/home/upper/statistics", 2);
    Screen::Save("statistics_empty");
    menu.Tap("statistics_view/close", 1);

    // Changed after the view has been open once, so it has to read the numbers again when it opens
    // and not keep the empty ones.
    TWUserState& state = UserMethods::PlayerState();
    state.GamesPlayed = 141;
    state.GamesWon = 86;
    state.GamesDraw = 4;
    state.BestGameScore = 214;
    // The total is 13,536; divided by the 141 matches it gives the average of 96 that is expected
    // below.
    state.AccumulatedScore = 96 * 141; // an average of 96 in each match
    state.BestWinStreak = 7;
    state.PlayedTiles = 1840;
    state.BestWord = "HARBOUR";
    // One number for each of the seven letters.
    state.BestWordTilePoints = {4, 1, 1, 3, 1, 1, 1};
    state.BestWordScore = 64;
    state.BoosterUsageStats = {"3,mirror", "9,freeze_time", "2,meteor", "1,twin"};
    UserMethods::PublicPlayerState().trophies = 1462;
    menu.Tap("menu/pages/home/upper/statistics", 4);
    Screen::Save("statistics");
    EXPECT_TRUE(menu.Find("statistics_view/word/tiles").GetChild(0).Find("epic_dust")->IsActive())
        << "the tiles of the best word don't sparkle";
    // The lost matches aren't stored but follow from the others: 141 - 86 - 4 = 51.
    for (const auto& [name, number] : {std::pair("won_number", "86"),
                                       {"drawn_number", "4"},
                                       {"lost_number", "51"},
                                       {"best", "214"},
                                       {"average", "96"},
                                       {"streak", "7"},
                                       {"tiles", "1840"}})
        EXPECT_EQ(menu.Text("statistics_view/" + std::string(name)), number) << name;
    menu.Tap("statistics_view/close", 1);
    menu.Tap("menu/pages/home/upper/leagues", 4);
    Screen::Save("leagues");
    EXPECT_EQ(menu.Find("leagues_view/list/content").GetChildCount(), 8u);
}

TEST(Statistics, KeepsEachPartOfTheBarWideEnoughToRead)
{
    using Bar = StatsView::GamesBar;
    // The arguments are the width of the bar, the least width of a part, and the matches won, drawn and played. The
    // result has the widths of the parts for the matches won, drawn and lost.
    EXPECT_EQ(StatsView::DivideBar(300, 60, 0, 0, 0), (Bar{150, 0, 150}));
    // Six won, one drawn and so three lost of ten would be 180, 30 and 90. The 30 is below the
    // least width and becomes 60, and the widest part gives up the difference, 180 - 30 = 150.
    EXPECT_EQ(StatsView::DivideBar(300, 60, 6, 1, 10), (Bar{150, 60, 90}));
    // A part for won or lost matches keeps the least width even at zero, here 60 taken from the
    // 300 of the wins. The part for draws vanishes when there are none.
    EXPECT_EQ(StatsView::DivideBar(300, 60, 10, 0, 10), (Bar{240, 0, 60}));
    EXPECT_EQ(StatsView::DivideBar(300, 60, 0, 0, 10), (Bar{60, 0, 240}));
}
