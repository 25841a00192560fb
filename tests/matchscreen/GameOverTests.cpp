/*
 * Ends a match in different ways and checks the result screen, the rewards and the progress that
 * is stored for the player. The fixture prepares a player with a known experience and known level
 * limits, so that each number on the screen can be worked out. ShowResult then hands over the end
 * of the match as the popup manager receives it, and the tests run the world until the screen has
 * built itself up. Taps on the background must only lead to the menus once the rewards have
 * appeared and no list of phrases is open.
 */
#include "connector/Settings.h"
#include "match/popups/PopupManager.h"
#include "match/state/EndState.h"
#include "matchscreen/screens/GameOverPopup.h"
#include "matchscreen/widgets/Emote.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "platform/device/AdService.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Renderer.h"
#include "platform/files/Preferences.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "tests/support/HudOfTest.h"
#include "tests/support/PictureStrip.h"
#include "ui/texts/LanguageProvider.h"

namespace {

using Status = PlayerEndGameStatusProto;

struct EndOfMatch : HudOfTest {
    EndOfMatch()
    {
        // Without the help centre, whose terms of use would cover the screen.
        SceneObject::Instantiate("game_system").Find("help_centre")->Destroy();
        const auto settings = std::make_shared<OstrelConnector::Settings>();
        // The values are steps, not totals: level 2 begins at 400 points and level 3 at 400 + 300
        // = 700. The player's 500 points are therefore 100 of the 300 in level 2.
        settings->properties = std::vector<OstrelConnector::Settings::SettingProperty>{
            {"GameConfig1", R"({"maxLevel": 3, "levels": [{"level": 1, "deltaXP": 400},
                                                  {"level": 2, "deltaXP": 300}, {"level": 3, "deltaXP": 500}]})"}};
        // Must be stored before a result is shown, since the experience bar takes its total from
        // these levels.
        Methods::Persistence()->Put("client_settings", settings);
        ShowPortraits();
        player.GetUser()->publicClientReadState = R"({"userExperience": 500})";
        // The state was changed in the user object only; this hands it to the stored player, so it
        // has to come after the change.
        UserMethods::PersistPlayer(player.GetUser());
        UserMethods::PlayerState().TutorialPlayed = true;
        Preferences::Current().Set("rankedGame", "true"); // the trophies are at stake
        player.SetScore(186);
        opponent.SetScore(171);
    }

    // The local player is player 1 here. The gain of 60 points is the same for each result, so
    // what differs on the screen comes from the two statuses, the coins and the stored progress.
    void ShowResult(Status own, Status theirs, int32_t coins = 0)
    {
        EndState end;
        end.m_player1EndState.m_status = own;
        end.m_player1EndState.m_gainedCoins = coins;
        end.m_player1EndState.m_prevPublicClientUserState =
            std::make_shared<TWPublicUserState>(TWPublicUserState{/*userExperience=*/500});
        end.m_player1EndState.m_newPublicClientUserState =
            std::make_shared<TWPublicUserState>(TWPublicUserState{/*userExperience=*/560});
        // Repeats the new state as text; both forms must name the same experience.
        end.m_player1EndState.m_newPublicClientStringState = R"({"userExperience": 560})";
        end.m_player2EndState.m_status = theirs;
        PopupManager::Instance()->ShowGameOverPopup(end);
    }
    // Also used for parts that should be hidden, so Find has to return objects that aren't active,
    // too.
    bool Shows(const std::string& part) const { return table.Find("popups/game_over/" + part)->IsActive(); }
    // Returns the name of the reward that is shown in this slot, or "".
    std::string RewardIn(const std::string& slot) const
    {
        const SceneObject* row = table.Find("popups/game_over/slots/" + slot);
        // A slot holds its reward as a child, whose name tells the kind, such as "coins". An empty
        // slot has no child.
        return row->GetChildCount() == 0 ? "" : row->GetChild(0).GetName();
    }
    bool HasOpenedMenus() const { return Scenes::GetCurrent() == "Main"; }
};

// Claims that an advertisement is ready at any time, so that only the player's level and purchases
// decide whether one is shown. The place stays empty if none was.
struct AdsOfTest : AdService {
    bool Exists() override { return true; }
    bool IsInterstitialReady() override { return true; }
    void ShowInterstitial(std::string_view place) override { shownAt = place; }
    std::string shownAt;
};

} // namespace

TEST(GameOver, ShowsTheResultAndTheRewards)
{
    EndOfMatch match;
    Screen::DrawOffscreen();
    match.ShowResult(Status::Won, Status::Lost, /*coins=*/45);
    match.world.Run(1);
    match.Tap(0, -600); // the background
    match.world.Run(0.5);
    EXPECT_FALSE(match.HasOpenedMenus()) << "the screen closes before all rewards have appeared";
    // The early tap must be dropped rather than remembered: the screen still has to be open after
    // these five seconds.
    match.world.Run(5);
    Screen::Save("victory");
    EXPECT_TRUE(match.Shows("score"));
    EXPECT_FALSE(match.Shows("message"));
    EXPECT_EQ(match.RewardIn("first"), "coins");
    EXPECT_EQ(match.RewardIn("second"), "trophies");
    EXPECT_EQ(match.RewardIn("third"), "experience");
    EXPECT_EQ(match.TextAt("popups/game_over/slots/first/coins/gain"), "+45 COINS");
    EXPECT_EQ(match.TextAt("popups/game_over/slots/third/experience/bar/total"), "160/300"); // 560, less 400 of level 1
    EXPECT_EQ(UserMethods::PublicPlayerState().trophies, 16); // the first ones, won against an equal opponent
    EXPECT_EQ(UserMethods::Player()->GetExperience(), 560);
    EXPECT_EQ(UserMethods::PlayerState().RecentOpponents,
              std::vector<std::string>{std::to_string(EndOfMatch::OpponentId)});

    // The players can still send emotes.
    match.Tap(0, -540); // the emote button
    match.world.Run(0.8);
    // The phrases lie over the background, so this one tap could do two things. It may only close
    // the list; the next tap on the background is the one that leaves.
    match.Tap(0, 600); // beside the phrases
    match.world.Run(0.5);
    EXPECT_FALSE(match.HasOpenedMenus()) << "a tap that closes the phrases also closes the screen";
    EXPECT_EQ(Audio::CountPosted("EMOTE_CLOSE_ALL"), 1);
    match.Tap(0, -540);
    match.world.Run(0.8);
    const auto phrases = match.table.Find("popups/game_over/emotes")->GetComponentsInChildren<TextMesh>();
    const Vector3 phrase = phrases.at(0)->GetBounds().GetCenter();
    match.Tap(phrase.x, phrase.y);
    match.world.Run(0.5);
    Screen::Save("victory_emote");
    // The list belongs to the result screen, but the phrase still appears in the speech bubble of
    // the match.
    EXPECT_EQ(match.TextAt("hud/top/player/speech"), "Well played!");

    match.Tap(0, -630); // the background
    match.world.Run(1);
    EXPECT_TRUE(match.HasOpenedMenus());
}

// The board is blurred only after a moment. Until then nothing may cover it, not even for one frame.
TEST(GameOver, ShowsNothingBeforeTheBoardIsBlurred)
{
    // In a view 750 wide, such a screen is 750 * 20 / 9 = 1667 high, and half of that lies above
    // the centre.
    constexpr float TopOfHighestScreen = 834; // of a 9:20 screen; the tiles of the result's word wait above it
    for (const auto& [own, theirs] : {std::pair(Status::Won, Status::Lost), {Status::Resigned, Status::Won}}) {
        EndOfMatch match;
        match.ShowResult(own, theirs, /*coins=*/45);
        const SceneObject& popup = *match.table.Find("popups/game_over");
        // Looks before each step, so the very first frame after the call is checked as well. The
        // limit of 60 frames ends the loop if the blur never comes, which the check after it then
        // reports.
        for (int frame = 0; !match.Shows("blur") && frame < 60; ++frame) {
            for (const Renderer* part : popup.GetComponentsInChildren<Renderer>()) {
                const Transform& transform = part->GetTransform();
                // A part may be hidden in three ways: transparent, squeezed to no height, or
                // waiting above the screen. One of them is enough.
                const bool isVisible = part->GetAlpha() > 0 && transform.GetScale().y > 0 &&
                                       transform.GetPosition().y < TopOfHighestScreen;
                EXPECT_FALSE(isVisible) << part->GetObject().GetName() << " is visible in frame " << frame;
            }
            match.world.Step();
        }
        EXPECT_TRUE(match.Shows("blur"));
        // Makes sure that the screen does build up afterwards; otherwise a popup that stays
        // invisible would pass.
        match.world.Run(1);
        EXPECT_TRUE(match.Shows("emotes"));
    }
    EndOfMatch match;
    Screen::DrawOffscreen();
    match.ShowResult(Status::Won, Status::Lost, /*coins=*/45);
    PictureStrip strip;
    // Only makes pictures for the eye: six moments, from 0.3 to 1.8 seconds after the result.
    for (int moment = 0; moment < 6; ++moment) {
        match.world.Step(0.3);
        strip.Add();
    }
    strip.Save("result_comes");
}

TEST(GameOver, SaysWhoHasLeftOrResigned)
{
    struct Case {
        Status own, theirs;
        const char* message;
        const char* sound;
    };
    // A message appears if either player has left or resigned, and takes the place of the score. A
    // draw sounds like a win. The long name of the opponent is cut after nine letters.
    for (const Case& expected : {
             Case{Status::Resigned, Status::Won, "YOU HAVE GIVEN UP", "PLAYER_RESIGN"},
             Case{Status::Left, Status::Won, "YOU HAVE LEFT THE MATCH", "PLAYER_RESIGN"},
             Case{Status::Won, Status::Left, "BARTHOLOM... HAS LEFT THE MATCH", "PLAYER_WON"},
             Case{Status::Won, Status::Resigned, "BARTHOLOM... HAS GIVEN UP", "PLAYER_WON"},
             Case{Status::Draw, Status::Draw, "", "PLAYER_WON"},
             Case{Status::Lost, Status::Won, "", "PLAYER_LOST"},
         }) {
        EndOfMatch match;
        // For the pictures that are saved below.
        if (expected.own == Status::Lost || expected.theirs == Status::Left) Screen::DrawOffscreen();
        match.ShowResult(expected.own, expected.theirs);
        match.world.Run(5);
        const bool hasMessage = *expected.message;
        EXPECT_EQ(match.TextAt("popups/game_over/message"), expected.message);
        EXPECT_EQ(match.Shows("message"), hasMessage);
        EXPECT_EQ(match.Shows("score"), !hasMessage);
        const bool hasGivenUp = expected.own == Status::Resigned || expected.own == Status::Left;
        EXPECT_EQ(match.Shows("header"), !hasGivenUp)
            << "who has given up gets no rewards but trophies, which need no header";
        // "PLAYER_WON" is expected in three of the cases, each time once, so the count has to
        // start anew with each match.
        EXPECT_EQ(Audio::CountPosted(expected.sound), 1);
        // These results bring no coins, so the trophies move up from the second slot to the first.
        // They are also shown after a defeat or a resignation.
        EXPECT_EQ(match.RewardIn("first"), "trophies");
        if (expected.own == Status::Lost) Screen::Save("defeat");
        if (expected.theirs == Status::Left) Screen::Save("opponent_left");
    }
}

TEST(GameOver, ShowsNoRewardsAfterTheTutorialAndRecordsThatItIsPlayed)
{
    EndOfMatch match;
    // The fixture makes a player who has finished the tutorial, so both the experience and the
    // flag are set back before the result comes.
    match.player.GetUser()->publicClientReadState = {}; // no experience yet
    UserMethods::PlayerState().TutorialPlayed = false;
    match.ShowResult(Status::Won, Status::Lost, /*coins=*/45);
    match.world.Run(5);
    // The result does bring 45 coins and 60 points, but after the tutorial none of it may be
    // shown.
    EXPECT_EQ(match.RewardIn("first"), "");
    EXPECT_FALSE(match.Shows("header"));
    EXPECT_TRUE(match.Shows("tap")) << "the text \"Tap to continue\" is missing";
    const TWUserState& progress = UserMethods::PlayerState();
    EXPECT_TRUE(progress.TutorialPlayed);
    EXPECT_TRUE(progress.StoreLocked);
    EXPECT_EQ(progress.IntroGamesCount, 2) << "two introductory matches must follow";
    EXPECT_TRUE(progress.RecentOpponents.empty());
}

TEST(GameOver, ShowsTheGuidesFarewellIfTheTutorialIsSkipped)
{
    EndOfMatch match;
    Screen::DrawOffscreen();
    match.player.GetUser()->publicClientReadState = {}; // no experience yet
    UserMethods::PlayerState().TutorialPlayed = false;
    // Lasts 10 seconds, while the checks come after 5.5. The bubble therefore still exists when
    // its layer is looked up, and it must have been moved out of the popup's layer or never put
    // there.
    match.Find<EmoteDisplay>("hud/top/player/speech").QueueEmote("emote.hello", /*duration=*/10);
    match.world.Run(0.5);
    match.ShowResult(Status::Resigned, Status::Won);
    match.world.Run(5);
    Screen::Save("tutorial_skipped");
    // Outside the tutorial, the same resignation shows "YOU HAVE GIVEN UP" and the trophies.
    EXPECT_FALSE(match.Shows("message") || match.Shows("score") || match.Shows("header") || match.Shows("emotes"));
    EXPECT_NE(match.Find<Emote>("hud/top/player/speech").GetObject().GetLayer(), "_BoardPopup")
        << "a phrase of the match is shown over the farewell";
    EXPECT_EQ(match.TextAt("popups/game_over/result"),
              LanguageProvider::GetNamedTextImmediate("tutorial.match.skipped"));
    EXPECT_TRUE(match.Shows("tap"));
    EXPECT_TRUE(UserMethods::PlayerState().TutorialPlayed);
}

TEST(GameOver, CountsADrawAsAWinInATournament)
{
    EndOfMatch match;
    // Has to be set before the result is shown, as the result is counted within that call: the
    // world isn't run before the checks.
    OstrelRTP::RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::Tournament;
    match.ShowResult(Status::Draw, Status::Draw);
    EXPECT_EQ(UserMethods::PlayerState().TournamentWins, 1);
    EXPECT_TRUE(TournamentMethods::m_previousTournamentGameWasWon.Get());
    EXPECT_EQ(Preferences::Current().Get("tournamentGame", ""), "false") << "the tournament match still counts as open";
}

TEST(GameOver, ShowsAnAdvertisementUnlessThePlayerIsNewOrHasPaid)
{
    struct Case {
        int32_t experience; // 1100 is level 3, where advertisements begin; 500 is level 2
        int64_t adsFree;    // -1: for ever
        std::string shownAt;
    };
    // With 700 points needed for level 3, 1100 is enough and 500 isn't. The second case has the
    // level but has paid, the third hasn't paid but lacks the level, so each condition is tested
    // alone.
    for (const Case& expected : {Case{1100, 0, "Game_Over"}, {1100, -1, ""}, {500, 0, ""}}) {
        EndOfMatch match;
        const auto ads = std::make_shared<AdsOfTest>();
        AdService::Use(ads);
        UserMethods::PlayerState().AdsFreeTimestamp = expected.adsFree;
        match.player.GetUser()->publicClientReadState = WriteJson(TWPublicUserState{expected.experience});
        // The fixture has already stored 500 points, so the player must be stored again to replace
        // them.
        UserMethods::PersistPlayer(match.player.GetUser());
        match.ShowResult(Status::Won, Status::Lost, /*coins=*/45);
        // Long enough for all rewards to appear, because an earlier tap wouldn't close the screen.
        match.world.Run(7);
        match.Tap(0, -630); // the background
        match.world.Run(2);
        EXPECT_EQ(ads->shownAt, expected.shownAt)
            << "with experience " << expected.experience << " and ads-free " << expected.adsFree;
        // The menus must open in all three cases, whether or not an advertisement was shown on the
        // way.
        EXPECT_TRUE(match.HasOpenedMenus());
    }
}
