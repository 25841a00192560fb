/*
 * Taps through the list of phrases and feeds in received emotes, then looks at which phrase stands
 * in the speech bubble of each player. A picked phrase goes straight to the player's own bubble,
 * while a received one is assigned by the id of its sender. Phrases for the same bubble wait in a
 * queue. Since lists and bubbles take time to come and go, the tests run the world between a tap
 * and the next look.
 */
#include "match/state/MatchBroadcasts.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "matchscreen/widgets/EmotePicker.h"
#include "tests/support/HudOfTest.h"

namespace {

constexpr std::string_view OwnSpeech = "hud/top/player/speech", OtherSpeech = "hud/top/opponent_speech";

struct EmoteMatch : HudOfTest {
    // Returns the text key of the phrase that is shown there, or "" if there is no speech bubble.
    std::string PhraseShownAt(std::string_view speech) const
    {
        const SceneObject* display = table.Find(speech);
        const auto* bubble =
            display->GetChildCount() > 0 ? display->GetChild(0).GetComponentInChildren<Emote>() : nullptr;
        return bubble ? bubble->GetKey() : "";
    }
    // Returns the middle of a phrase in the open list.
    Vector3 PositionOfPhrase(size_t index) const
    {
        const auto phrases = table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>();
        // If the list is closed or too short, at() throws, which fails the test instead of tapping
        // at a random place.
        return phrases.at(index)->GetBounds().GetCenter();
    }
    // Opens or closes the list of phrases.
    void TapEmoteButton()
    {
        Tap(-239, 451);
        world.Run(1);
    }
    void ReceiveEmote(const std::string& key, int64_t from = OpponentId)
    {
        SendEmoteBroadcast emote;
        emote.m_key = key;
        emote.m_sentFromId = from;
        // The broadcast must also reach this device, as it stands in for one that came from
        // elsewhere; the sender's id alone decides which bubble shows it.
        room->Broadcast(SendEmoteBroadcast::GetSendEmoteBroadcastId(), emote, /*excludeMyself=*/false);
    }
};

} // namespace

TEST(Emotes, ArePickedFromAListAndShownBesideTheirPlayer)
{
    EmoteMatch match;
    std::string picked;
    match.player.OnEmote.Add(&match.player, [&picked](const std::string& key) { picked = key; });
    match.ShowPortraits();
    match.TapEmoteButton();
    Screen::Save("emote_fan");
    match.TapEmoteButton();
    EXPECT_TRUE(match.table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>().empty())
        << "the list is still open";
    EXPECT_TRUE(match.room->broadcasts.empty()) << "an emote was sent though none was picked";

    match.TapEmoteButton();
    const Vector3 phrase = match.PositionOfPhrase(1);
    match.Tap(phrase.x, phrase.y);
    EXPECT_EQ(picked, "emote.good_luck");
    // The world isn't run after the tap, so the player's own phrase has to appear without waiting
    // for an answer from the room.
    EXPECT_EQ(match.PhraseShownAt(OwnSpeech), "emote.good_luck");
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "");
    match.ReceiveEmote("emote.wow");
    match.world.Run(0.5);
    Screen::Save("emotes");

    match.TapEmoteButton();
    EXPECT_EQ(match.PhraseShownAt(OwnSpeech), "") << "the player's own bubble covers the open list";
    Screen::Save("emote_fan_again");
    match.ReceiveEmote("emote.oops", EmoteMatch::LocalId); // sent earlier, but only received now
    match.world.Run(0.5);
    EXPECT_EQ(match.PhraseShownAt(OwnSpeech), "emote.oops");
    // The list must still be open here: a phrase that arrives meanwhile shows its bubble but
    // doesn't close the list.
    const Vector3 first = match.PositionOfPhrase(0);
    match.Tap(first.x, first.y);
    EXPECT_EQ(picked, "emote.hello");
}

TEST(Emotes, APressElsewhereClosesTheListAndAlsoWorksThere)
{
    EmoteMatch match;
    match.BeginTurn(0);
    match.Lay(4, 4, u'X'); // no word
    ActiveLetterTile& tile = match.Deal(u'E');
    match.world.Run(1);
    // Taken after a second, when the tile has come to rest. The shuffle, which may move it, is
    // only pressed after the tile.
    const Vector3 tileInHand = tile.GetTransform().GetPosition();
    struct Case {
        const char* pressed;
        Vector2 position;
        const char* sound; // of what was pressed
    };
    // The cases share one match, so their order matters: the invalid word has to stay on the board
    // until the shuffle button takes the X back. Each case must also leave the list closed,
    // because the next one opens it with the same button.
    for (const Case& test :
         {Case{"the submit button", {279, -585}, "WORD_SUBMIT_INVALID"},
          Case{"a tile in the hand", Vector2(tileInHand), "TILE_PICK_UP"},
          Case{"the shuffle button", {-295, -585}, "TILE_RELEASE"}, // returns the X to the hand
          Case{"the emote button", {-239, 451}, "EMOTE_CLOSE_ALL"}, Case{"nothing", {0, 600}, "EMOTE_CLOSE_ALL"}}) {
        SCOPED_TRACE(test.pressed);
        match.TapEmoteButton();
        // Counted after the list has opened, so that the differences below come from the press
        // alone. For the last two cases both counts are of the same sound, which must be heard
        // just once.
        const int before = Audio::CountPosted(test.sound), closed = Audio::CountPosted("EMOTE_CLOSE_ALL");
        match.Tap(test.position.x, test.position.y);
        match.world.Run(0.5);
        EXPECT_EQ(Audio::CountPosted(test.sound), before + 1);
        EXPECT_EQ(Audio::CountPosted("EMOTE_CLOSE_ALL"), closed + 1);
        EXPECT_TRUE(match.table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>().empty());
    }
}

TEST(Emotes, AreShownOneAfterTheOtherAndCloseWhenTapped)
{
    EmoteMatch match;
    // If it were queued, it would come first and "emote.hello" couldn't be visible after 0.2
    // seconds.
    match.ReceiveEmote("Not a phrase of the game"); // must be ignored
    match.ReceiveEmote("emote.hello");
    match.ReceiveEmote("emote.oops");
    match.world.Run(0.2);
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "emote.hello");
    EXPECT_EQ(match.PhraseShownAt(OwnSpeech), "");
    // Now 3.4 seconds have passed: the first phrase is gone and the next hasn't come yet, as there
    // is a gap between two bubbles. At 3.9 seconds the second one is there.
    match.world.Run(3.2); // a phrase stays for 3 seconds
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "");
    match.world.Run(0.5);
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "emote.oops");

    bool isClosed = false;
    auto& display = match.Find<EmoteDisplay>(OtherSpeech);
    // Far longer than the test runs, so that these phrases can only end by being removed, never by
    // themselves.
    constexpr float LongTime = 100; // seconds
    display.QueueEmote("emote.thanks", LongTime, [&isClosed] { isClosed = true; });
    const Vector3 bubble = match.table.Find(OtherSpeech)->GetComponentInChildren<TextMesh>()->GetBounds().GetCenter();
    match.Tap(bubble.x, bubble.y); // closes "emote.oops"
    match.world.Run(0.8);
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "emote.thanks");
    EXPECT_FALSE(isClosed);
    bool isDropped = false;
    display.QueueEmote("emote.wow", LongTime, [&isDropped] { isDropped = true; });
    display.RemoveCurrentEmote(); // also drops those that wait
    EXPECT_TRUE(isDropped) << "the callback of a phrase that still waits isn't called";
    match.world.Run(0.4); // the callback comes half a second after the bubble has closed
    EXPECT_FALSE(isClosed);
    // In all 0.7 seconds after the removal, which is past the half second that the callback waits.
    match.world.Run(0.3);
    EXPECT_TRUE(isClosed);
    // Now 1.2 seconds after the removal, more than the next phrase needed to appear above. If
    // "emote.wow" were still queued, it would be visible.
    match.world.Run(0.5);
    EXPECT_EQ(match.PhraseShownAt(OtherSpeech), "");
}
