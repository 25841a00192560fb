/*
 * Checks when banners, messages and the settings appear over the match and when they go away. They
 * share a camera that counts its users, so a popup that turns it on must also turn it off once.
 * Banners end by themselves and suppress messages, while the match's result closes the settings.
 * The tests therefore run the world in measured stretches and look at the camera and the popups'
 * objects in between.
 */
#include "boosters/cards/CardToolTip.h"
#include "effects/screen/CameraEffects.h"
#include "match/clock/TimesUp.h"
#include "match/clock/TurnTimer.h"
#include "match/popups/FeedbackMessage.h"
#include "match/popups/PopupManager.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/SlicedSprite.h"
#include "realtime/schema/match_generated.h"
#include "tests/support/HudOfTest.h"

namespace {

bool PopupsAreSeen(const HudOfTest& match) { return match.table.Find("popups/camera")->IsActive(); }

} // namespace

TEST(PopupManager, KeepsItsCameraOnUntilTheLastPopupHasTurnedItOff)
{
    HudOfTest match;
    PopupManager& popups = *PopupManager::Instance();
    popups.ShowPopupCamera(true);
    popups.ShowPopupCamera(true);
    // Two users have turned the camera on and one has left. With a plain switch the other popup
    // would vanish here.
    popups.ShowPopupCamera(false);
    EXPECT_TRUE(PopupsAreSeen(match));
    popups.ShowPopupCamera(false);
    EXPECT_FALSE(PopupsAreSeen(match));
}

TEST(Banners, AnnounceEachTurnOfThePlayer)
{
    HudOfTest match;
    for (int turn = 0; turn < 10; ++turn) { // the local player has the turns 0, 2, 4, 6 and 8
        Turn coming(turn, turn % 2 == 0 ? MatchOfTest::LocalId : MatchOfTest::OpponentId);
        match.flow.OnTurnWillBegin(coming);
        match.world.Run(0.6);
        EXPECT_EQ(PopupsAreSeen(match), turn % 2 == 0);
        // Turn 8 is the player's fifth and last, which has a banner of its own without a round
        // number.
        EXPECT_EQ(match.table.Find("popups/your_turn")->IsActive(), turn % 2 == 0 && turn < 8) << turn;
        EXPECT_EQ(match.table.Find("popups/final_turn")->IsActive(), turn == 8) << turn;
        if (turn % 2 == 0 && turn < 8)
            EXPECT_EQ(match.TextAt("popups/your_turn/round"), "ROUND " + std::to_string(turn / 2 + 1) + " OF 5");
        if (turn == 0) Screen::Save("your_turn");
        // 3.1 seconds after the announcement the banner must have given the camera back, or the
        // check in the opponent's turn would find it on.
        match.world.Run(2.5);
        EXPECT_FALSE(PopupsAreSeen(match));
    }
    match.Find<TimesUp>().ShowTimesUp();
    match.Find<TimesUp>().ShowTimesUp(); // must do nothing, or the popups' camera would stay on after the banner
    match.world.Run(0.6);
    Screen::Save("times_up");
    match.world.Run(2.5);
    EXPECT_FALSE(PopupsAreSeen(match));
}

TEST(FeedbackMessage, ShowsOneMessageAtATime)
{
    using Feedback = FeedbackMessage;
    HudOfTest match;
    const auto show = [](const char* key) {
        Feedback::Instance()->ShowFeedbackMessage(key, Feedback::FeedbackType::Error,
                                                  Feedback::MessagePosition::Middle);
    };
    const std::string text = "popups/feedback/error/text";
    show("feedback.start_square");
    match.world.Run(0.3);
    EXPECT_EQ(match.TextAt(text), "COVER THE START SQUARE\nWITH THE FIRST WORD");
    Screen::Save("feedback");
    show("feedback.booster.locked");
    // The first message is 0.5 seconds old and keeps its text. A second later it is over, and the
    // next call is accepted at once.
    match.world.Run(0.2);
    EXPECT_EQ(match.TextAt(text), "COVER THE START SQUARE\nWITH THE FIRST WORD")
        << "the second message has replaced the first";
    match.world.Run(1);
    show("feedback.booster.locked");
    EXPECT_EQ(match.TextAt(text), "THIS CARD IS LOCKED");

    // No message says "Wait for your turn" while "Your turn" is shown.
    match.flow.OnTurnWillBegin(*match.flow.GetCurrentTurn());
    // A message lasts longer than this by itself, as the first one did, so it is the banner that
    // has hidden it.
    match.world.Run(0.5);
    const SceneObject& message = *match.table.Find("popups/feedback/error");
    EXPECT_FALSE(message.IsActive());
    show("feedback.tries_place_tile");
    EXPECT_FALSE(message.IsActive());
    // The announced turn begins, and from here on messages are accepted again.
    match.BeginTurn(0);
    show("feedback.start_square");
    EXPECT_TRUE(message.IsActive());
}

TEST(MatchSettings, CloseForTheResultAndLetThePlayerGiveUp)
{
    HudOfTest match;
    // When the player gives up, the game changes the state that the room has.
    match.room->UpdateState(GameState::GetGameStateId(), match.flow.GetGameState());
    const SceneObject& settings = *match.table.Find("popups/settings");
    const auto tapSettingsButton = [&match] { match.Tap(-323, 627); };
    tapSettingsButton();
    tapSettingsButton(); // the settings cover the button by now, and this tap closes them
    match.world.Run(0.5);
    EXPECT_FALSE(settings.IsActive());
    EXPECT_FALSE(PopupsAreSeen(match));

    tapSettingsButton();
    match.world.Run(0.5);
    EXPECT_TRUE(settings.IsActive());
    EXPECT_TRUE(CameraEffects::Main()->IsColorEffectVisible());
    Screen::Save("match_settings");
    // The result closes the settings without a tap. It must also take back their use of the tint,
    // which is counted like the camera's: a count above 0 would leave the match coloured.
    PopupManager::Instance()->OnResultWillShow();
    match.world.Run(0.5);
    EXPECT_FALSE(settings.IsActive());
    EXPECT_EQ(CameraEffects::Main()->GetColorizeEffectUsages(), 0) << "the match is still tinted";

    tapSettingsButton();
    match.world.Run(0.5);
    int ends = 0;
    // Counts the calls, since giving up must end the match exactly once.
    match.flow.OnGameOver.Add(&match.flow, [&ends] { ++ends; });
    match.Tap(0, -50); // the button with which the player gives up
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(match.SentState().m_player1Status, PlayerGameStatusProto::Resigned);
    match.world.Run(0.5);
    EXPECT_FALSE(settings.IsActive());
}
