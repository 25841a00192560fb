/*
 * Checks the room that stands in for a server when a player meets a bot. The room builds the first
 * GameState from the two players, the bag and the player's settings, stores states under string
 * keys and passes changes on to listeners. It decides itself when a turn ends, whatever the
 * caller's state says. The fixture prepares what a room reads, so it has to exist before a room is
 * made, and Listener records what the room reports.
 */
#include "match/state/ExecutableBooster.h"
#include "match/state/MatchBroadcasts.h"
#include "match/state/TWEmulatedRoomHandler.h"
#include "platform/objects/Time.h"
#include "realtime/room/RoomTurnLength.h"
#include "services/player/UserMethods.h"
#include "tests/support/MatchOfTest.h"
#include "ui/texts/LanguageSelection.h"
#include "words/BoardLanguageSettings.h"

#include <gtest/gtest.h>

namespace {

class EmulatedRoomTest : public testing::Test {
protected:
    // Runs when `match` has already been constructed, so its bag is there to be filled with the
    // English tiles.
    EmulatedRoomTest()
    {
        SceneObject::Instantiate("booster_loader");
        SceneObject::Instantiate("bots");
        match.bag.SetUpFrom(*BoardLanguageSettings::Load("en"));
    }

    // The order of the players decides who begins: the first becomes player 1 and has turns 0, 2,
    // 4 and so on.
    TWEmulatedRoomHandler MakeRoom() { return {MaxTurns, {match.player, match.opponent}}; }
    TWEmulatedRoomHandler MakeRoomInWhichTheBotBegins() { return {MaxTurns, {match.opponent, match.player}}; }
    // Returns a copy, so the state outlives a temporary room, as in StateOf(MakeRoom()).
    static GameState StateOf(const OstrelRTP::IRoomHandler& room)
    {
        return *room.GetCurrentState<GameState>(GameState::GetGameStateId());
    }

    static constexpr int MaxTurns = 10;
    MatchOfTest match;
};

// Keeps a reference to the room, which must therefore outlive the listener.
struct Listener : Object {
    explicit Listener(const OstrelRTP::IRoomHandler& room) : room(room) {}
    void OnState(const GameState& state)
    {
        ends.push_back(state.m_currentTurnWillEndAtTick);
        // Asks the room during the callback, which shows whether the new state was stored before
        // the listeners were called.
        stored.push_back(room.GetCurrentState<GameState>("GameState")->m_currentTurnWillEndAtTick);
    }
    void OnEmote(const SendEmoteBroadcast& emote) { emotes.push_back(emote.m_key); }

    const OstrelRTP::IRoomHandler& room;
    // When the turns end: as the listener was told, and as the room had stored it at that moment.
    std::vector<int64_t> ends, stored;
    std::vector<std::string> emotes;
};

} // namespace

TEST_F(EmulatedRoomTest, BeginsWithTheFirstStateOfAMatch)
{
    LanguageSelection::SetAppLanguage(Language::sv);
    UserMethods::PlayerState().SelectedBoosters = {{"new_hand", "freeze_time", "first_aid"}};
    UserMethods::PlayerState().TileBackId = 3;
    const GameState state = StateOf(MakeRoomInWhichTheBotBegins());
    constexpr int64_t BotId = -1;
    EXPECT_EQ(state.player1Id, BotId);
    EXPECT_EQ(state.player2Id, match.LocalId);
    EXPECT_EQ(state.language, "sv");
    EXPECT_EQ(state.m_maxTurns, MaxTurns);
    ASSERT_EQ(state.m_turnsToRun.size(), size_t{MaxTurns});
    EXPECT_EQ(state.m_turnsToRun[8].m_playerId, BotId); // the bot has the turns with even indices
    EXPECT_EQ(state.m_turnsToRun[9].m_playerId, match.LocalId);
    EXPECT_EQ(state.m_currentTurnWillEndAtTick, Time::Milliseconds() + RoomTurnLength);
    EXPECT_EQ(state.m_boardLayout.Width(), match.board.Width());
    EXPECT_EQ(state.m_tileBagFromServer.size(), match.bag.GetTilesInBag().size());
    EXPECT_EQ(state.m_player2TileBackId, 3);
    ASSERT_EQ(state.m_player2Boosters.size(), 3u);
    EXPECT_EQ(state.m_player2Boosters[0]->m_boosterName, "new_hand");
    // The ids count from 0 in the order of selection, so the third booster has the id 2.
    EXPECT_EQ(state.m_player2Boosters[2]->m_id, 2);
    EXPECT_EQ(state.m_player1Boosters.size(), 3u) << "a bot without a selection doesn't get the start set";
    // Each call makes a new room for the same players and bag, so only the seed can make their
    // tiles differ.
    EXPECT_NE(StateOf(MakeRoom()).m_tileBagSeed, StateOf(MakeRoom()).m_tileBagSeed)
        << "two matches have the same tiles";
}

TEST_F(EmulatedRoomTest, SetsTheEndOfEachTurnItself)
{
    TWEmulatedRoomHandler room = MakeRoom();
    Listener listener(room);
    room.AddStateListener("GameState", &listener, &Listener::OnState);
    match.world.Run(5); // so that the end of the turn, which counts from now, changes
    GameState state = StateOf(room);
    state.m_currentTurnWillEndAtTick = 1; // must be replaced by the room
    // The same state goes in under two keys. Under "GameState" its end of 1 is replaced by the
    // room's own time plus the length of a turn; under "other" it stays 1.
    room.UpdateStates({{"GameState", state}, {"other", state}});
    const int64_t end = room.GetCurrentRoomTime() + RoomTurnLength;
    // The list has exactly one entry, so the update of two keys called this listener once.
    EXPECT_EQ(listener.ends, std::vector{end});
    EXPECT_EQ(listener.stored, std::vector{end});
    EXPECT_EQ(room.GetCurrentState<GameState>("other")->m_currentTurnWillEndAtTick, 1)
        << "a state under another key was changed";
    // The count is still 1 afterwards, as a quiet update doesn't reach the listeners.
    room.UpdateStateQuietly("GameState", state);
    EXPECT_EQ(listener.ends.size(), 1u) << "the listener was called by UpdateStateQuietly";
}

TEST_F(EmulatedRoomTest, HasNoOtherMembers)
{
    OstrelRTP::EmulatedRoomHandler room;
    Listener listener(room);
    room.AddBroadcastListener("SendEmoteBroadcast", &listener, &Listener::OnEmote);
    SendEmoteBroadcast emote;
    emote.m_key = "to all";
    bool excludeMyself = false;
    room.Broadcast("SendEmoteBroadcast", emote, excludeMyself);
    emote.m_key = "to the others";
    excludeMyself = true;
    // The sender is the only member, so a broadcast that leaves it out reaches nobody, and the
    // list keeps its single entry.
    room.Broadcast("SendEmoteBroadcast", emote, excludeMyself);
    EXPECT_EQ(listener.emotes, std::vector<std::string>{"to all"});
    EXPECT_FALSE(room.GetPlayerStatus("-1")) << "the bot has a connection";
}
