/*
 * Tests the board, the hand, the tile bag and the language files of a match. Most tests build
 * their own MatchOfTest, put tiles into it with Lay, LayLocked or Deal, and compare what the
 * board, hand or bag then reports. Pending and locked tiles are told apart throughout, since they
 * count differently in snapshots, in queries and when tiles return to the hand. Time passes only
 * when a test asks for it: world.Run lets movements finish, and BeginTurn moves the turn on, which
 * is what melts ice. The helpers at the top turn squares, hands and folders into plain values, so
 * that one comparison covers a whole arrangement.
 */
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/board/GhostTile.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/log/Log.h"
#include "platform/sound/Audio.h"
#include "tests/support/MatchOfTest.h"
#include "words/BoardLanguageSettings.h"
#include "words/TilebagBotDistribution.h"

#include <gtest/gtest.h>

namespace {

using GridPosition = std::pair<int, int>;

// Keeps the order of the squares, so comparisons with the result also check the order in which the
// board returns them.
std::vector<GridPosition> PositionsOf(const std::vector<Ref<BoardSquare>>& squares)
{
    std::vector<GridPosition> positions;
    for (const auto& square : squares)
        positions.emplace_back(square->GetX(), square->GetY());
    return positions;
}

// Writes the hand as one character per slot, such as "ABDEF.G" for a free sixth slot. The loop
// ends at the first index without a tile placement, so it also covers slots that were added for
// extra tiles. Letters are narrowed to char, so use it with plain A to Z only.
std::string LettersOf(const PlayerHand& hand)
{
    std::string letters;
    // IsSlotFree is asked first because the tile at the index is dereferenced right after.
    for (int i = 0; hand.GetTilePlacement(i); ++i)
        letters += hand.IsSlotFree(i) ? '.' : static_cast<char>(hand.GetAtIndex(i)->GetTile()->m_letter);
    return letters;
}

// Returns the file names without folder and extension. Their order is unspecified, as
// directory_iterator promises none, so callers must not depend on it. A folder that can't be
// opened throws.
std::vector<std::string> FilesIn(const char* folder)
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / folder))
        names.push_back(file.path().stem());
    return names;
}

} // namespace

TEST(Board, AuthoredBoardsArePlayable)
{
    const auto names = FilesIn("boards");
    // With an empty folder the loop below would check nothing and the test would pass.
    EXPECT_FALSE(names.empty());
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        const auto board = BoardTemplate::Load(name);
        // ASSERT rather than EXPECT, as the lines below dereference the board.
        ASSERT_TRUE(board);
        EXPECT_EQ(board->m_width, 9);
        EXPECT_EQ(board->m_height, 9);
        // Coordinates count from 0, so (4, 4) is the centre of the 9 by 9 squares.
        EXPECT_EQ(board->GetSquareType(4, 4), BoardTemplate::SquareType::StartSpace);
        // No side of the board is better than another.
        for (int x = 0; x < 9; ++x)
            for (int y = 0; y < 9; ++y)
                for (const auto& [mirrorX, mirrorY] : {GridPosition(8 - x, y), GridPosition(x, 8 - y)}) {
                    // For (1, 0) the partners are (7, 0) and (1, 8). Together the two mirrorings
                    // also cover the opposite corner, (7, 8).
                    EXPECT_EQ(board->GetSquareType(x, y), board->GetSquareType(mirrorX, mirrorY));
                    EXPECT_EQ(board->GetSquare(x, y).m_multiplier, board->GetSquare(mirrorX, mirrorY).m_multiplier);
                }
    }
    EXPECT_FALSE(BoardTemplate::Load("nowhere")) << "a board without a file was loaded";
}

// Runs over the files of the folder, so a new language is tested as soon as its file is there.
TEST(Board, EachLanguageHasTilesAndBonusSprites)
{
    World world;
    for (const std::string& name : FilesIn("languages")) {
        SCOPED_TRACE(name);
        const auto language = BoardLanguageSettings::Load(name);
        ASSERT_TRUE(language);
        // The file name doubles as the language's code, so a file that was copied but still names
        // its old language fails here.
        EXPECT_EQ(NameOf(language->GetLanguage()), name);
        int tiles = 0;
        // Adds up how many copies of each letter the bag gets, not how many different letters
        // there are.
        for (const auto& letter : language->GetLetters())
            tiles += letter.m_count;
        EXPECT_EQ(tiles, 100) << "the bag has another size than in the other languages";
        for (const std::string& sprite : {language->GetDoubleLetterName(), language->GetTripleLetterName(),
                                          language->GetDoubleWordName(), language->GetTripleWordName()})
            EXPECT_TRUE(Sprite::Exists(sprite)) << sprite;
    }
    const auto swedish = BoardLanguageSettings::Load("sv");
    // A letter outside the language scores -1 rather than 0, which keeps it distinct from a letter
    // that is worth nothing.
    EXPECT_EQ(swedish->GetScoreForLetter(u'Å'), 4);
    EXPECT_EQ(swedish->GetScoreForLetter(u'Ñ'), -1) << "Swedish has no such letter";
}

// The picture of a bonus and its effect are separate: after the square is locked the sprite still
// says 3w, while the multiplier that counts for scoring is back at 1.
TEST(Board, ShowsBonusesEvenAfterTheyWereUsed)
{
    MatchOfTest match;
    BoardSquare& square = match.board.GetSquare(1, 0); // triples a word
    square.LockBoardSquare();                          // uses the bonus up
    // Has to come after the locking, because the test is about what is shown for a bonus that is
    // already used up.
    match.board.SetupBonusSquares();
    Sprite& bonus = *square.GetObject().Find("bonus_place/bonus")->GetComponent<Sprite>();
    EXPECT_TRUE(bonus.GetObject().IsActive());
    EXPECT_EQ(bonus.GetSprite(), "square_3w");
    EXPECT_EQ(square.GetWordMultiplier(), 1);
    EXPECT_FALSE(square.IsEmpty()) << "a square with a used bonus counts as one without a bonus";
    EXPECT_EQ(match.board.GetSquare(4, 4).GetObject().Find("bonus_place/bonus")->GetComponent<Sprite>()->GetSprite(),
              "square_start");
}

// The same board is seen in two ways: GetBoardState leaves a pending tile out, while
// GetSimpleBoardSquare of its square includes it with m_locked unset.
TEST(Board, SnapshotsAndQueriesDistinguishPendingFromLockedTiles)
{
    MatchOfTest match({"CAT"});
    match.LayLocked(0, 0, 'C');
    match.Lay(1, 0, 'A');
    const Grid<SimpleBoardSquare> state = match.board.GetBoardState();
    EXPECT_TRUE(state(0, 0).m_filled && state(0, 0).m_locked && state(0, 0).m_filledWith);
    EXPECT_FALSE(state(1, 0).m_filled || state(1, 0).m_locked || state(1, 0).m_filledWith);
    const SimpleBoardSquare pending = match.board.GetSquare(1, 0).GetSimpleBoardSquare();
    EXPECT_TRUE(pending.m_filled && !pending.m_locked && pending.m_filledWith);
    // A pending tile doesn't use the bonus up, so the square still triples the word.
    EXPECT_EQ(pending.m_wordMultiplier, 3);

    EXPECT_EQ(PositionsOf(match.board.FindPlayedSquares()), std::vector{GridPosition(1, 0)});
    // Two tiles lie on the board, the locked C and the pending A, but just one is counted.
    EXPECT_EQ(match.board.FindAllTiles().size(), 1u);
    constexpr size_t Bonuses = 24, StartSquares = 1, LockedTiles = 1; // the pending A lies on a bonus
    EXPECT_EQ(match.board.FindAllBonusSquares().size(), Bonuses);
    // 81 - 24 - 1 - 1 = 55. The A isn't subtracted, since its square is already among the 24
    // bonuses and would be counted twice.
    EXPECT_EQ(match.board.FindAllEmptyBasicBoardTiles().size(), 9 * 9 - Bonuses - StartSquares - LockedTiles);
    // The order is right, left, next row, previous row. Neighbours beyond the edge are left out,
    // so the corner has two.
    EXPECT_EQ(PositionsOf(match.board.GetNeighbouringSquares(match.board.GetSquare(0, 0))),
              (std::vector{GridPosition(1, 0), GridPosition(0, 1)}));
    EXPECT_EQ(PositionsOf(match.board.GetNeighbouringSquares(match.board.GetSquare(1, 1))),
              (std::vector{GridPosition(2, 1), GridPosition(0, 1), GridPosition(1, 2), GridPosition(1, 0)}));
    EXPECT_EQ(match.board.GetSquare(0, 0).GetTransform().GetLocalPosition(), Vector3(-312, 312, 0));

    // The room keeps the bytes of a broadcast under its name, so the message can be decoded here
    // as a receiver would do it. It holds the pending A but not the locked C.
    match.board.SendTilePlaced();
    PlaceTileBroadcast sent;
    sent.FromBytes(match.room->broadcasts.at("PlaceTileBroadcast"));
    ASSERT_EQ(sent.m_placedTiles.size(), 1u);
    EXPECT_EQ(sent.m_placedTiles[0].m_x, 1);
    EXPECT_EQ(sent.m_placedTiles[0].m_tile->m_letter, 'A');
}

// Checks the glow through a whole cycle: one pending tile, a complete word, the word broken again,
// and the tiles taken back.
TEST(Board, TilesGlowAsCorrectWhileTheyFormAWord)
{
    MatchOfTest match({"CAT"});
    // The test connects this itself, so that the pending move is scored again whenever a tile is
    // laid or taken away.
    match.board.OnBoardChanged.Add(&match.player, &LocalGamePlayer::UpdatePendingScore);
    ActiveLetterTile& old = match.LayLocked(4, 4, 'C');
    ActiveLetterTile& first = match.Lay(5, 4, 'A');
    // Without a word, only pending tiles glow, and in another colour.
    EXPECT_TRUE(first.IsHighlighted() && !first.IsHighlightedAsCorrect() && !old.IsHighlighted());
    // C, A and T now lie at x = 4, 5 and 6 of row 4. The locked C glows with them because it is
    // part of the word.
    ActiveLetterTile& second = match.Lay(6, 4, 'T');
    for (const ActiveLetterTile* tile : {&old, &first, &second})
        EXPECT_TRUE(tile->IsHighlightedAsCorrect());
    // Taking the T away must undo the glow of the whole word, not just that of the T.
    match.board.DisconnectTile(second);
    EXPECT_TRUE(first.IsHighlighted() && !first.IsHighlightedAsCorrect() && !old.IsHighlighted());
    EXPECT_FALSE(second.IsHighlighted());

    // Only the A comes back: the T was already disconnected, and the C is locked.
    EXPECT_EQ(match.board.ReturnTilesToHand(), 1);
    EXPECT_TRUE(first.IsInHand());
    EXPECT_EQ(match.board.ReturnTilesToHand(), 0);
    EXPECT_EQ(Audio::CountPosted("TILE_RELEASE"), 2); // for each call, even if no tile returns
    EXPECT_TRUE(old.IsLockedOnBoard());

    // The tiles return one by one. Once the X is gone, the others form CAT for a moment, which must not be announced.
    match.Lay(0, 0, 'X');
    match.Lay(5, 4, 'A');
    match.Lay(6, 4, 'T');
    bool wasWord = false;
    // The listener is added after the tiles were laid, so it observes just their return. It uses
    // |= because a word that exists for a single step would be gone again by the end.
    match.board.OnBoardChanged.Add(&match.board, [&] { wasWord |= match.player.HasValidWord(); });
    EXPECT_EQ(match.board.ReturnTilesToHand(), 3);
    EXPECT_FALSE(wasWord) << "a word was announced while the tiles returned to the hand";
}

// Ice and stone both refuse tiles, but only ice goes away by itself: laid in turn 3, it is still
// there in turn 4 and gone in turn 5.
TEST(Board, BlockedSquaresTakeNoTilesUntilTheIceMelts)
{
    MatchOfTest match;
    // The turn is set before any ice is laid, since the moment of melting is counted from it.
    match.BeginTurn(3);
    BoardSquare& frozen = match.board.GetSquare(2, 2);
    BoardSquare& stony = match.board.GetSquare(3, 3);
    BoardEffectLoader& blockers = *BoardEffectLoader::Instance();
    blockers.InstantiateIceBlock(frozen);
    blockers.InstantiateStone(stony);
    constexpr int32_t Stone = 1, Ice = 2;
    EXPECT_EQ(match.board.GetBoardState()(2, 2).m_blocked, Ice);
    EXPECT_EQ(match.board.GetBoardState()(3, 3).m_blocked, Stone);
    ActiveLetterTile& tile = match.Deal('A');
    frozen.AddTileToSquareBroadCast(tile.GetTile()->m_id); // does nothing
    EXPECT_TRUE(tile.IsInHand());

    // A stone that replaces an ice block must stay when the ice would have melted.
    blockers.RemoveBlocker(frozen);
    EXPECT_FALSE(frozen.IsBlocked());
    blockers.InstantiateIceBlock(frozen);
    // This time the ice is taken off through the square instead of through BoardEffectLoader.
    // Either way, the melting that was due in turn 5 must not hit the stone that follows.
    frozen.RemoveBlocker();
    blockers.InstantiateStone(frozen);
    blockers.InstantiateIceBlock(match.board.GetSquare(5, 5));
    match.BeginTurn(4);
    EXPECT_TRUE(match.board.GetSquare(5, 5).IsBlocked());
    match.BeginTurn(5); // the player's next turn, in which the ice melts
    EXPECT_FALSE(match.board.GetSquare(5, 5).IsBlocked());
    EXPECT_TRUE(frozen.IsBlocked() && stony.IsBlocked()) << "a stone has vanished with the ice";

    // The same tile that the ice refused is accepted by the square whose ice has melted.
    match.board.GetSquare(5, 5).AddTileToSquareBroadCast(tile.GetTile()->m_id);
    EXPECT_TRUE(tile.IsPlayedForNextMove());
    match.board.GetSquare(6, 6).AddTileToSquareBroadCast(12345); // no tile has this id
    EXPECT_FALSE(match.board.GetSquare(6, 6).IsFilled());
}

// While ghost tiles exist, a move is accepted only if it covers them all with their letters and
// contains nothing else. Without ghosts there is no such demand.
TEST(Board, GhostTilesAcceptOnlyTheirLetters)
{
    MatchOfTest match;
    match.board.PlaceGhostTiles({{"A", 1, 2}, {"T", 2, 2}, {"X", 99, 2}}); // the X lies outside the board
    ASSERT_EQ(match.board.GetGhostTiles().size(), 2u);
    // Looks up the played squares again at each call, so it judges the board as it is at that
    // moment.
    const auto verify = [&] { return match.board.VerifyTilesPlacedOnGhost(match.board.FindPlayedSquares()); };
    EXPECT_TRUE(match.board.GetGhostTiles()[0]->IsHighlightEnabled());
    match.Lay(1, 2, 'A');
    EXPECT_FALSE(match.board.GetGhostTiles()[0]->IsHighlightEnabled());
    EXPECT_TRUE(match.board.GetGhostTiles()[1]->IsHighlightEnabled());
    EXPECT_FALSE(verify()) << "a move without the T was accepted";
    match.Lay(2, 2, 'T');
    EXPECT_TRUE(verify());
    match.Lay(3, 2, 'E');
    EXPECT_FALSE(verify()) << "a move with another tile was accepted";
    match.board.DeleteGhosts();
    // A, T and E still lie on the board. The move that was refused a moment ago passes because the
    // ghosts are gone.
    EXPECT_TRUE(verify()) << "a move was refused although no letters are asked for";
}

// Follows a tile through a drag: it leaves the hand, the gap moves along under it, and it is put
// into the gap. Then the hand grows beyond its seven slots.
TEST(Hand, MakesRoomForADraggedTile)
{
    MatchOfTest match;
    for (const char letter : std::string("ABCDEFG"))
        match.Deal(letter);
    EXPECT_EQ(LettersOf(match.hand), "ABCDEFG");

    ActiveLetterTile& dragged = *match.hand.GetAtIndex(2);
    match.hand.RemoveFromHand(dragged);
    // Removing the C leaves AB.DEFG. Moving the gap from slot 2 to slot 5 shifts D, E and F one
    // slot to the left and leaves G alone.
    match.hand.PushFreeSlot(5);
    EXPECT_EQ(LettersOf(match.hand), "ABDEF.G"); // the dot is the free slot
    match.hand.PushFreeSlot(0);
    EXPECT_EQ(LettersOf(match.hand), ".ABDEFG");
    match.hand.AddToHand(dragged, /*slotIndex=*/0);
    // Lets the tiles come to rest, so that the position taken below isn't one from the middle of a
    // glide.
    match.world.Run(0.5);
    const auto firstX = [&] { return match.hand.GetAtIndex(0)->GetTransform().GetPosition().x; };
    const float before = firstX();
    // No time passes between this and the comparison of the positions, so a tile that has moved by
    // then must have jumped.
    match.Deal('H');
    EXPECT_EQ(LettersOf(match.hand), "CABDEFGH") << "the eighth tile has no slot of its own";
    EXPECT_EQ(firstX(), before) << "the other tiles jump aside instead of gliding";
    match.world.Run(0.5);
    EXPECT_NE(firstX(), before);
    constexpr float ScreenEdge = 375;
    EXPECT_LT(match.hand.GetAtIndex(7)->GetTransform().GetPosition().x, ScreenEdge) << "a tile is off the screen";
    // The local position is relative to the slot, so 0 means that the tile has arrived there.
    EXPECT_NEAR(match.hand.GetAtIndex(7)->GetTransform().GetLocalPosition().x, 0, 0.01) << "a tile is beside its slot";

    // A tile that is added to a taken slot doesn't replace the one there.
    constexpr int NoOwner = 0, TakenSlot = 3;
    const auto ninth = std::make_shared<Tile>('I', /*score=*/1, /*id=*/99, NoOwner);
    // Slot 3 is taken, and the hand has eight tiles. Nine afterwards means that neither the old
    // tile nor the new one was lost.
    match.hand.AddToHand(match.bag.InstantiateNewTile(match.player, ninth), TakenSlot);
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 9);
}

// Actions of the other player name tiles by their data and slots by number, so the hand must also
// cope with values that don't fit it.
TEST(Hand, RepeatsWhatTheOtherPlayerDoesWithIt)
{
    MatchOfTest match;
    std::vector<std::shared_ptr<Tile>> tiles;
    for (const char letter : std::string("ABCDE"))
        tiles.push_back(match.Deal(letter).GetTile());
    // The A moves from slot 0 to the free slot 6. Slot 5 was never filled, which gives the second
    // dot.
    match.hand.SwapTileInHand(*tiles[0], /*toIndex=*/6);
    EXPECT_EQ(LettersOf(match.hand), ".BCDE.A") << "a tile that wasn't moved has another slot";
    // Impossible slots and unknown tiles do no harm.
    match.hand.SwapTileInHand(*tiles[1], 1000);
    match.hand.SwapTileInHand(*tiles[2], -1);
    match.hand.SwapTileInHand(Tile('Q', 1, 12345, 0), 2);
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 5);

    // The tiles are E, C, A and B, and they fill the slots from the front in this order.
    match.hand.ShuffleTilesToPlace({tiles[4], tiles[2], tiles[0], tiles[1]});
    EXPECT_EQ(LettersOf(match.hand), "ECAB...") << "only the D, which the new order leaves out, must leave the hand";

    // Locks the C, so three of the four tiles are left as unlocked.
    match.hand.GetAtIndex(1)->GetTileModifier()->AddBlocker();
    EXPECT_EQ(match.hand.GetAllUnlockedTiles().size(), 3u) << "the locked tile wasn't left out";
    // The resulting order isn't checked, only that the shuffle neither loses nor doubles a tile,
    // with a locked one among them.
    match.hand.Shuffle(/*raiseTile=*/true);
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 4);
}

// Equal seeds must give equal bags, or two devices would draw different tiles in the same match.
TEST(TileBag, HasTheSameOrderForTheSameSeed)
{
    const auto language = BoardLanguageSettings::Load("en");
    // Each call builds its own match, so nothing but the seed can make two orders differ.
    const auto order = [&](int32_t seed) {
        MatchOfTest match;
        // Must be set before SetUpFrom, which orders the bag by it.
        match.flow.GetGameState().m_tileBagSeed = seed;
        match.bag.SetUpFrom(*language);
        EXPECT_EQ(match.bag.GetTileBagLastId(), 100);
        std::vector<int32_t> ids;
        for (const auto& tile : match.bag.GetTilesInBag())
            ids.push_back(tile->m_id);
        return ids;
    };
    EXPECT_EQ(order(5), order(5));
    EXPECT_NE(order(5), order(6));
    EXPECT_EQ(order(-1).size(), 100u) << "a negative seed didn't fill the bag";
}

// Follows one bag of three tiles through marking, drawing, synchronising and the giving of new
// ids. Each part builds on the state that the one before has left.
TEST(TileBag, GivesTilesFromTheFrontAndIdsToNewTiles)
{
    MatchOfTest match;
    const auto language = BoardLanguageSettings::Load("sv");
    EXPECT_EQ(match.bag.InstantiateNextTile(match.player), nullptr);
    // The letters are given in lower case, but the bag holds them in upper case with the scores of
    // the language.
    match.bag.SetupFixedTileBagForBot({Language::sv, "åbc"}, *language); // their ids are 0 to 2
    EXPECT_EQ(match.bag.GetTilesInBag()[0]->m_letter, u'Å');
    EXPECT_EQ(match.bag.GetTilesInBag()[0]->m_score, 4);

    // The opponent's next tiles are marked, but stay in the bag.
    EXPECT_EQ(match.bag.GetTheNextTilesSoft(match.OpponentId, 5).size(), 3u);
    // Asking for five tiles gave the three there are, and a negative number gives none.
    EXPECT_EQ(match.bag.GetTheNextTilesSoft(match.OpponentId, -1).size(), 0u);
    EXPECT_EQ(match.bag.GetNumberOfTilesInBag(), 3);
    EXPECT_EQ(match.bag.GetTilesInBag()[2]->m_owner, match.OpponentId);
    // The tile was marked for the opponent above. Drawing it makes the local player its owner.
    ActiveLetterTile& drawn = *match.bag.InstantiateNextTile(match.player);
    EXPECT_EQ(drawn.GetTile()->m_owner, match.LocalId);
    EXPECT_EQ(match.bag.GetActiveTileWithId(0), &drawn);
    EXPECT_EQ(match.bag.GetPlayableTilesForPlayer(/*isLocalPlayer=*/true), 1);

    // The room's bag replaces this one if it has another size or another next tile. The numbers of its tiles are their
    // score, id and owner.
    Log::Capture log;
    const auto own = match.bag.GetTilesInBag();
    match.bag.SyncTileBagFromServer({std::make_shared<Tile>('X', 1, 1, 0), std::make_shared<Tile>('Y', 1, 77, 0)});
    // The second tiles differ, with ids 2 and 77, but that doesn't count as out of sync.
    EXPECT_EQ(match.bag.GetTilesInBag(), own); // both bags have two tiles, and the id 1 comes next
    match.bag.SyncTileBagFromServer({std::make_shared<Tile>('X', 1, 50, 0)});
    EXPECT_EQ(match.bag.GetNumberOfTilesInBag(), 1);
    // The log has been captured since before the first synchronisation, so a count of 1 also shows
    // that the matching bag caused no message.
    EXPECT_EQ(log.Count("Tile bag out of sync"), 1);
    Tile created;
    match.bag.GiveTileAnId(created);
    // The tile with id 50 that came from the room has no influence on the next id.
    EXPECT_EQ(created.m_id, 4); // the tiles of the bag have the ids 0 to 2, and 3 is left out
    const auto chosen = match.bag.GetAllTilesForCurrentLanguage();
    std::string letters;
    for (const auto& tile : chosen)
        letters += static_cast<char>(tile->m_letter);
    EXPECT_EQ(letters, "ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    // The ids go on from the 4 given above: the A gets 5 and the B gets 6.
    for (const int i : {0, 1})
        EXPECT_EQ(match.bag.InstantiateNewTile(match.player, chosen[i]).GetTile()->m_id, 5 + i)
            << "a tile that doesn't come from the bag got no id of its own";
}

// Saves a picture of a full table for people to look at. The test itself checks only that the file
// exists, not what it shows.
TEST(Board, IsDrawn)
{
    MatchOfTest match({"LANTERN", "REED"});
    SceneObject::Create("camera").AddComponent<Camera>();
    match.board.SetupBonusSquares();
    // The letters L to N take x = 1 to 7, which puts the R at x = 6. The pending E, E and D below
    // it complete REED downwards.
    for (int x = 1; x < 8; ++x)
        match.LayLocked(x, 5, "LANTERN"[x - 1], 1);
    for (int y = 6; y < 9; ++y)
        match.Lay(6, y, "EED"[y - 6], y);
    for (const char letter : std::string("QBAG"))
        match.Deal(letter, 10);
    BoardEffectLoader::Instance()->InstantiateStone(match.board.GetSquare(2, 2));
    BoardEffectLoader::Instance()->InstantiateIceBlock(match.board.GetSquare(3, 2));
    for (const auto& blocker : match.board.FindAllBoardBlockers())
        blocker->GetObject().SetActive(true);
    match.world.Run(2.1);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("match_table")));
}
