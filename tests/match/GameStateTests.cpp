/*
 * Tests how a GameState is written to bytes and read back, which states it refuses to read, and
 * what it sends to the room after a turn, a booster or a resignation. FullState supplies a state
 * with many fields filled, and MatchOfTest a small match whose room keeps the state that was sent
 * last. The sending tests first put a state into the room and then change the local one, so that
 * the result shows which of the two a value came from. Reading is all or nothing: a refused state
 * must leave the object as it was. Targets of boosters are the exception, as one that can't be
 * found is left out without an error.
 */
#include "match/board/BoardWord.h"
#include "match/clock/TurnTimer.h"
#include "match/state/ExecutableBooster.h"
#include "match/state/MatchBroadcasts.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/match_generated.h"
#include "tests/support/MatchOfTest.h"
#include "tests/support/StateOfTest.h"
#include "words/BoardLanguageSettings.h"
#include "words/solver/FoundSolution.h"

#include <gtest/gtest.h>

// Equal bytes would also result if writing and reading both forgot the same field. That is why
// single fields are compared with the original as well.
TEST(GameState, KeepsEveryFieldWhenWrittenAndRead)
{
    World world;
    // Turns 3 to 9 are left, player 2 has quit, and the ice block at (5, 2) melts in turn 4.
    const GameState state = FullState();
    GameState read;
    read.FromBytes(state.ToBytes());
    EXPECT_EQ(read.ToBytes(), state.ToBytes());

    // Turns 3 to 9 are seven turns, and the first of them is the current one.
    ASSERT_EQ(read.m_turnsToRun.size(), 7u);
    EXPECT_EQ(read.m_turnsToRun[0].m_index, 3);
    EXPECT_EQ(read.m_turnsToRun[0].m_playerId, state.player2Id);
    EXPECT_EQ(read.m_currentTurnIndex, 3);
    EXPECT_EQ(read.m_currentTurnStatedAtTick, state.m_currentTurnStatedAtTick);
    EXPECT_EQ(read.m_player2Score, state.m_player2Score);
    EXPECT_EQ(read.m_player2Status, PlayerGameStatusProto::Left);
    EXPECT_EQ(read.m_action, GameActionProto::Submit);
    EXPECT_EQ(read.language, "sv");
    EXPECT_EQ(read.m_boosterExecutionOrder2, state.m_boosterExecutionOrder2);
    EXPECT_EQ(read.m_player1Boosters.at(0)->m_boosterName, state.m_player1Boosters.at(0)->m_boosterName);
    EXPECT_EQ(read.m_player1Boosters.at(0)->m_seed, -1); // a card has none until it is played
    // This square holds a letter outside ASCII, so a letter that is cut to one byte on the way is
    // noticed.
    const SimpleBoardSquare& square = read.m_boardLayout(0, 8);
    EXPECT_EQ(square.m_filledWith->m_letter, u'Å');
    EXPECT_EQ(square.m_filledWith->m_owner, state.m_boardLayout(0, 8).m_filledWith->m_owner);
    EXPECT_EQ(read.m_tileBagFromServer.size(), state.m_tileBagFromServer.size());
    EXPECT_EQ(read.m_boardLayout(5, 2).m_blockedUntil, 4);
    for (size_t i = 0; i < state.m_player1Hand.size(); ++i)
        EXPECT_EQ(read.m_player1Hand[i]->m_burnsAt, state.m_player1Hand[i]->m_burnsAt);
}

// Spoils a good state in one place at a time and expects reading to throw, whatever the place.
TEST(GameState, RefusesStatesThatNoMatchCanHave)
{
    using Fields = GameStateProtoT;
    // Each entry changes one thing in a state that is otherwise good, so the exception can be put
    // down to that change. The limits are tested at their edge where possible: on a board of 9
    // columns, X = 9 is the first value that is too big.
    const std::pair<const char*, std::function<void(Fields&)>> faults[] = {
        {"turn before the first", [](Fields& fields) { fields.CurrentTurnIndex = 0; }}, // the room counts from 1
        {"too many turns", [](Fields& fields) { fields.MaxTurns = 2'000'000'000; }},
        {"huge board", [](Fields& fields) { fields.XLength = 1'000'000; }},
        {"negative board", [](Fields& fields) { fields.YLength = -9; }},
        {"square beyond the board", [](Fields& fields) { fields.BoardLayout[5]->X = 9; }},
        {"square with a negative row", [](Fields& fields) { fields.BoardLayout[5]->Y = -1; }},
        {"board wider than its list of squares", [](Fields& fields) { fields.XLength = 10; }},
        {"negative tile id", [](Fields& fields) { fields.Player2Hand[0]->Id = -2; }},
        {"huge tile id", [](Fields& fields) { fields.TileBag[0]->Id = 2'000'000'000; }},
        {"negative last tile id", [](Fields& fields) { fields.LastTileBagId = -2; }},
        {"last tile id that can't grow", [](Fields& fields) { fields.LastTileBagId = 2'147'483'647; }},
        {"booster's target outside the board",
         [](Fields& fields) {
             auto target = std::make_unique<BoosterTargetItemProtoT>();
             // A plain new, because the union of FlatBuffers holds its value as an untyped
             // pointer. It deletes the value according to `type`, so type and value have to be set
             // together and must match.
             auto* square = new BoardSquareProtoT;
             square->Y = 9;
             target->Target.type = BoosterTargetUnion::BoardSquareProto;
             target->Target.value = square; // `Target` deletes it
             fields.Player1Boosters[0]->Targets.push_back(std::move(target));
         }},
        {"booster's suggested move outside the board",
         [](Fields& fields) {
             auto target = std::make_unique<BoosterTargetItemProtoT>();
             auto* solution = new FoundSolutionProtoT;
             solution->MovesToPlay.push_back(std::make_unique<MovePairProtoT>());
             // One coordinate outside the board is enough. It sits deep inside a booster's target,
             // so the check has to reach nested moves too.
             solution->MovesToPlay[0]->X = -1;
             target->Target.type = BoosterTargetUnion::FoundSolutionProto;
             target->Target.value = solution; // `Target` deletes it
             fields.Player1Boosters[0]->Targets.push_back(std::move(target));
         }},
        // A booster can have 100 targets at most.
        {"200 targets of a booster",
         [](Fields& fields) {
             // Empty targets will do, as it is their number that is too large.
             for (int i = 0; i < 200; ++i)
                 fields.Player1Boosters[0]->Targets.push_back(std::make_unique<BoosterTargetItemProtoT>());
         }},
        {"10,000 targets of a booster",
         [](Fields& fields) {
             auto& targets = fields.Player1Boosters[0]->Targets;
             while (targets.size() < 10'000)
                 targets.push_back(std::make_unique<BoosterTargetItemProtoT>());
         }},
        {"unknown blocker", [](Fields& fields) { fields.BoardLayout[5]->Blocked = 3; }},
        {"unknown status", [](Fields& fields) { fields.Player1Status = static_cast<PlayerGameStatusProto>(9); }},
        {"unknown action", [](Fields& fields) { fields.Action = static_cast<GameActionProto>(-1); }},
    };
    const MatchOfTest match;
    const std::vector<uint8_t> good = FullState().ToBytes();
    // Shows that the state is accepted before it is spoiled. Otherwise the loop would also pass if
    // reading refused everything.
    GameState().FromBytes(good); // doesn't throw
    GameState state;
    // A mark that differs from the "sv" of FullState. If a refused state were copied in part
    // before the exception, it could be seen here.
    state.language = "it";
    for (const auto& [name, addFault] : faults) {
        Fields fields;
        // Unpacks the good bytes anew for each entry, so the faults don't add up.
        flatbuffers::GetRoot<GameStateProto>(good.data())->UnPackTo(&fields);
        addFault(fields);
        flatbuffers::FlatBufferBuilder builder;
        EXPECT_THROW(state.FromBytes(FinishTable(builder, GameStateProto::Pack(builder, &fields))), std::exception)
            << name;
    }
    // Begins with no bytes at all and goes on with 97, 194 and so on. The size stays below that of
    // the whole state, so each piece lacks at least its last byte.
    for (size_t size = 0; size < good.size(); size += 97) // a state that was cut off, at some of all possible places
        EXPECT_THROW(state.FromBytes(std::vector(good.begin(), good.begin() + size)), std::exception);
    EXPECT_EQ(state.language, "it") << "a refused state has changed the object";
    EXPECT_TRUE(state.m_turnsToRun.empty());
}

// Submits twice from the same position: first with a valid move while many turns are left, then
// without a move in the player's last turn.
TEST(GameState, SubmittingFillsTheHandAndKeepsTheClock)
{
    MatchOfTest match({"CAT"});
    match.bag.SetUpFrom(*BoardLanguageSettings::Load("en"));
    GameState& state = match.flow.GetGameState();
    // The room gets 60,000 and this device is then set to 0, so the value in the sent state tells
    // whose clock was used.
    state.m_currentTurnWillEndAtTick = 60'000;
    match.room->UpdateState("GameState", state);
    state.m_currentTurnWillEndAtTick = 0; // from now on this device is wrong, and the room is right
    match.player.SetScore(10);
    // The locked C and the pending A and T form CAT in row 4. The index x - 4 picks A for x = 5
    // and T for x = 6.
    match.LayLocked(4, 4, 'C');
    for (int x : {5, 6})
        match.Lay(x, 4, "CAT"[x - 4], /*score=*/2);
    match.Deal('Z');
    const MoveResult move = match.board.VerifyAndScoreCurrentPlacement();
    ASSERT_TRUE(move.IsValid());

    state.SendSubmitState(match.LocalId, match.board, &move);
    GameState sent = match.SentState();
    EXPECT_EQ(sent.m_currentTurnIndex, 1);
    // The turn that was just played is taken off the list.
    EXPECT_EQ(sent.m_turnsToRun.size(), 9u);
    EXPECT_EQ(sent.m_currentTurnWillEndAtTick, 60'000) << "only the room may change the clock";
    EXPECT_EQ(sent.m_player1Score, 10 + move.GetScore());
    EXPECT_EQ(sent.m_player1Hand.size(), 7u);
    EXPECT_EQ(sent.m_player1Hand[0]->m_letter, 'Z');
    EXPECT_EQ(sent.m_player1Hand[6]->m_owner, match.LocalId);
    EXPECT_EQ(sent.m_tileBagFromServer.size(), 94u); // the hand has the Z, and gets six of 100 tiles
    EXPECT_EQ(match.bag.GetNumberOfTilesInBag(), 100) << "tiles were drawn before the room has answered";
    EXPECT_EQ(sent.m_boardLayout(5, 4).m_filledWith->m_letter, 'A');
    // The sent square has its bonus used up, yet its tile isn't marked as locked.
    EXPECT_TRUE(sent.m_boardLayout(5, 4).m_bonusUsed && !sent.m_boardLayout(5, 4).m_locked);

    // After the last turn of a player the hand isn't filled up. Without a move it keeps its tiles.
    state.m_turnsToRun.erase(state.m_turnsToRun.begin(), state.m_turnsToRun.end() - 2); // leaves each player one turn
    // Sending the first state changed neither the local score nor the local bag, so this one
    // starts again from 10 points and 100 tiles.
    state.SendSubmitState(match.LocalId, match.board, /*moveResult=*/nullptr);
    sent = match.SentState();
    EXPECT_EQ(sent.m_turnsToRun.size(), 1u);
    EXPECT_EQ(sent.m_player1Score, 10);
    EXPECT_EQ(sent.m_player1Hand.size(), 3u); // the Z, and the two tiles on the board
    EXPECT_EQ(sent.m_tileBagFromServer.size(), 100u);
    // Without a move the A is back in the hand, so its square has to be sent empty, or the tile
    // would exist twice.
    EXPECT_FALSE(sent.m_boardLayout(5, 4).m_filled);
}

// A booster is sent within the running turn, so the index stays at 0. Only the end of the turn
// moves, by the time that was frozen.
TEST(GameState, BoostersKeepTheTurnAndResigningChangesOneStatus)
{
    MatchOfTest match;
    GameState& state = match.flow.GetGameState();
    state.m_currentTurnWillEndAtTick = 1000;
    match.room->UpdateState("GameState", state);
    match.flow.GetTurnTimer().FreezeTime(2.5f);
    state.SendActivatedBoosterState(match.LocalId);
    EXPECT_EQ(match.SentState().m_currentTurnIndex, 0);
    // Ticks are milliseconds here: 1000 + 2.5 * 1000 = 3500.
    EXPECT_EQ(match.SentState().m_currentTurnWillEndAtTick, 3500); // 2.5 seconds later
    EXPECT_EQ(match.SentState().m_action, GameActionProto::ActivatedBooster);

    // With the ids swapped, the status must land in the fields of player 2. Code that always wrote
    // those of player 1 would fail.
    std::swap(state.player1Id, state.player2Id); // this device's player is player 2 now
    state.SendPlayerResignedState();
    EXPECT_EQ(match.SentState().m_player1Status, PlayerGameStatusProto::DoNotUse); // never set in this test
    EXPECT_EQ(match.SentState().m_player2Status, PlayerGameStatusProto::Resigned);
    EXPECT_EQ(state.GetLocalPlayerStatus(), PlayerGameStatusProto::Resigned);

    // The player can still submit a turn if the room's state can't be read: here it is a message without any data.
    match.room->UpdateState("GameState", ReturnAllTilesBroadcast());
    state.SendSubmitState(match.LocalId, match.board, /*moveResult=*/nullptr);
    // The turn still moves on from 0 to 1, so an unreadable state in the room doesn't stop the
    // match.
    EXPECT_EQ(match.SentState().m_currentTurnIndex, 1);
}

// Writes a booster with one target of each kind and reads it back within the same match, where
// tiles and squares must turn into the objects that are already there.
TEST(GameState, FindsTheTargetsOfBoostersInTheMatch)
{
    MatchOfTest match;
    ActiveLetterTile& tile = match.Deal('A');
    const auto booster = std::make_shared<ExecutableBooster>();
    booster->m_boosterName = "anything";
    const Ref<BoardSquare> square = match.board.GetSquare(3, 2);
    // Seven targets go in and five are expected: the empty reference and the card are dropped, and
    // the rest keep their order.
    booster->m_targets = {
        Ref<ActiveLetterTile>(tile),
        std::make_shared<Tile>('Q', /*score=*/10, /*id=*/5, /*owner=*/1),
        square,
        std::make_shared<const BoardWord>(std::vector{square}),
        std::make_shared<const FoundSolution>(std::vector<FoundSolution::MovePair>{{/*m_tileId=*/7, 1, 2}}),
        Ref<ActiveLetterTile>(), // a tile that is gone isn't sent
        Ref<BoosterCard>()};     // cards are never sent
    GameState state = match.flow.GetGameState();
    state.m_player1Boosters = {booster};
    GameState read;
    read.FromBytes(state.ToBytes());
    const auto& targets = read.m_player1Boosters.at(0)->m_targets;
    ASSERT_EQ(targets.size(), 5u);
    // Compares addresses: reading has to find the very tile of this match, not make a copy of it.
    EXPECT_EQ(std::get<Ref<ActiveLetterTile>>(targets[0]), &tile);
    EXPECT_EQ(std::get<std::shared_ptr<Tile>>(targets[1])->m_letter, 'Q');
    EXPECT_EQ(std::get<Ref<BoardSquare>>(targets[2]), square);
    EXPECT_EQ(std::get<std::shared_ptr<const BoardWord>>(targets[3])->GetPlayedPositions().at(0), square);
    EXPECT_EQ(std::get<std::shared_ptr<const FoundSolution>>(targets[4])->GetMoveAtIndex(0).m_tileId, 7);

    match.bag.RemoveActiveLetterTile(tile); // so this match doesn't have the first target
    // The other four targets must survive. A missing tile shortens the list instead of making the
    // whole state unreadable.
    read.FromBytes(state.ToBytes());
    EXPECT_EQ(read.m_player1Boosters.at(0)->m_targets.size(), 4u);
}
