#include "match/state/MatchBroadcasts.h"
#include "matchscreen/widgets/EmoteDisplay.h"
#include "matchscreen/widgets/EmotePicker.h"
#include "tests/support/HudOfTest.h"

namespace {

constexpr std::string_view OwnSpeech = "hud/top/player/speech", OtherSpeech = "hud/top/opponent_speech";

struct EmoteMatch : HudOfTest {
    // What the bubble there says; empty while there is none.
    std::string Said(std::string_view speech) const
    {
        const SceneObject* place = table.Find(speech);
        const auto* bubble = place->GetChildCount() > 0 ? place->GetChild(0).GetComponentInChildren<Emote>() : nullptr;
        return bubble ? bubble->GetKey() : "";
    }
    Vector3 PlaceOfPhrase(size_t index) const
    {
        const auto phrases = table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>();
        return phrases.at(index)->GetBounds().GetCenter();
    }
    void OpenFan()
    {
        Tap(-239, 451);
        world.Run(1);
    }
    void Hear(const std::string& key, int64_t from = OpponentId)
    {
        SendEmoteBroadcast emote;
        emote.m_key = key;
        emote.m_sentFromId = from;
        room->Broadcast(SendEmoteBroadcast::GetSendEmoteBroadcastId(), emote, false);
    }
};

} // namespace

TEST(Emotes, ThePlayerPicksAPhraseThatBothSee)
{
    EmoteMatch match;
    std::string told;
    match.player.OnEmote.Add(&match.player, [&told](const std::string& key) { told = key; });
    match.ShowPortraits();
    match.OpenFan();
    Screen::Save("emote_fan");
    match.OpenFan(); // anywhere beside the phrases, the button included
    EXPECT_TRUE(match.table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>().empty());
    EXPECT_TRUE(match.room->broadcasts.empty());

    match.OpenFan();
    const Vector3 phrase = match.PlaceOfPhrase(1);
    match.Tap(phrase.x, phrase.y);
    EXPECT_EQ(told, "emote.good_luck");
    EXPECT_EQ(match.Said(OwnSpeech), "emote.good_luck");
    EXPECT_EQ(match.Said(OtherSpeech), "");
    match.Hear("emote.wow");
    match.world.Run(0.5);
    Screen::Save("emotes");

    match.OpenFan();
    EXPECT_EQ(match.Said(OwnSpeech), "") << "it has made room";
    Screen::Save("emote_fan_again");
    match.Hear("emote.oops", EmoteMatch::LocalId); // said before, on a slow line
    match.world.Run(0.5);
    EXPECT_EQ(match.Said(OwnSpeech), "emote.oops");
    const Vector3 first = match.PlaceOfPhrase(0);
    match.Tap(first.x, first.y);
    EXPECT_EQ(told, "emote.hello");
}

TEST(Emotes, APressElsewhereClosesTheFanAndCountsThere)
{
    EmoteMatch match;
    match.BeginTurn(0);
    match.Lay(4, 4, u'X');
    ActiveLetterTile& letter = match.Deal(u'E');
    match.world.Run(1);
    const Vector3 inHand = letter.GetTransform().GetPosition();
    struct Case {
        Vector2 place;
        const char* sound;
    };
    for (const Case& pressed : {Case{{279, -585}, "WORD_SUBMIT_INVALID"}, Case{Vector2(inHand), "TILE_PICK_UP"},
                                Case{{-295, -585}, "TILE_RELEASE"}, Case{{-239, 451}, "EMOTE_CLOSE_ALL"},
                                Case{{0, 600}, "EMOTE_CLOSE_ALL"}}) {
        SCOPED_TRACE(pressed.sound);
        match.OpenFan();
        const int before = Audio::CountPosted(pressed.sound), closed = Audio::CountPosted("EMOTE_CLOSE_ALL");
        match.Tap(pressed.place.x, pressed.place.y);
        match.world.Run(0.5);
        EXPECT_EQ(Audio::CountPosted(pressed.sound), before + 1);
        EXPECT_EQ(Audio::CountPosted("EMOTE_CLOSE_ALL"), closed + 1);
        EXPECT_TRUE(match.table.Find("hud/top/player/emotes")->GetComponentsInChildren<TextMesh>().empty());
    }
}

TEST(Emotes, PhrasesWaitForEachOtherAndGoWhenTheyArePressed)
{
    EmoteMatch match;
    match.Hear("Words of somebody's own");
    match.Hear("emote.hello");
    match.Hear("emote.oops");
    match.world.Run(0.2);
    EXPECT_EQ(match.Said(OtherSpeech), "emote.hello");
    EXPECT_EQ(match.Said(OwnSpeech), "");
    match.world.Run(3.2);
    EXPECT_EQ(match.Said(OtherSpeech), "");
    match.world.Run(0.5);
    EXPECT_EQ(match.Said(OtherSpeech), "emote.oops");

    bool gone = false;
    auto& display = match.Find<EmoteDisplay>(OtherSpeech);
    display.QueueEmote("emote.thanks", 100, [&gone] { gone = true; });
    const Vector3 bubble = match.table.Find(OtherSpeech)->GetComponentInChildren<TextMesh>()->GetBounds().GetCenter();
    match.Tap(bubble.x, bubble.y);
    match.world.Run(0.8);
    EXPECT_EQ(match.Said(OtherSpeech), "emote.thanks");
    EXPECT_FALSE(gone);
    bool isWithdrawn = false;
    display.QueueEmote("emote.wow", 100, [&isWithdrawn] { isWithdrawn = true; });
    display.RemoveCurrentEmote();
    EXPECT_TRUE(isWithdrawn);
    match.world.Run(0.4);
    EXPECT_FALSE(gone);
    match.world.Run(0.3);
    EXPECT_TRUE(gone);
    match.world.Run(0.5);
    EXPECT_EQ(match.Said(OtherSpeech), "");
}
