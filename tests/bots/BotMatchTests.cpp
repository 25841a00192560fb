/*
 * Plays matches of bots in simulated time and checks the words they lay, how they lay them and
 * which sounds their tiles make. `BotMatch` runs a match and collects its moves, and its client
 * gives access to the flow, the board and the hands. The first test lets `Play` run each match,
 * while the other two advance the client step by step, because they watch the board between steps
 * or end the match early. These two also replace a bot's events with scripts of their own.
 */
#include "platform/log/Log.h"
#include "platform/sound/Audio.h"
#include "tests/bots/BotMatch.h"

#include <gtest/gtest.h>

namespace {

// All but the tutorial's bot, which has tests of its own.
const std::vector<std::string> Bots = {"second_match",   "third_match",  "beachcomber", "gardener",
                                       "ferryman",       "lamplighter",  "miller",      "cartographer",
                                       "harbour_master", "storm_caller", "goldsmith",   "corsair"};

} // namespace

TEST(BotMatch, EveryBotPlaysWholeMatchesInEveryLanguage)
{
    Log::Capture log;
    int turns = 0, passed = 0;
    for (size_t i = 0; i < Bots.size(); ++i) {
        constexpr size_t Languages = 6;
        // Twelve bots share six languages, so each language gets two matches: bots 2 and 8 both
        // play in language 2.
        const auto language = static_cast<Language>(i % Languages);
        // A shift of 5 never leads back to the same bot, and wraps round at the end: bot 9 meets
        // bot 2.
        const std::string& other = Bots[(i + 5) % Bots.size()]; // any other bot
        BotMatch match(*AIBehaviour::Load(Bots[i]), *AIBehaviour::Load(other), language, static_cast<int>(i));
        ASSERT_TRUE(match.Play()) << Bots[i] << " against " << other;
        ASSERT_EQ(match.moves.size(), 10u);
        for (const BotMatch::Move& move : match.moves) {
            ++turns;
            passed += move.word.empty();
            // An empty word is a turn that was passed. It is counted above, as there is nothing to
            // look up.
            if (!move.word.empty())
                EXPECT_TRUE(match.client.flow->GetDictionary().ContainsWord(move.word)) << move.word;
        }
    }
    // Twelve matches of ten moves make 120 turns, so the limit is 6 and at most 5 turns may pass.
    EXPECT_LT(passed, turns / 20) << "too many turns have ended without a word";
}

// No bot of the game has `m_fiddeling` set today. Such a bot misses squares, replaces tiles and tries out words before
// it lays its own.
TEST(BotMatch, ABotCanTryOutWordsBeforeItsMove)
{
    AIBehaviour bot = *AIBehaviour::Load("miller");
    bot.m_fiddeling = true;
    // Replaces all events that the bot was loaded with. The condition keeps the client's turns
    // from raising the amount.
    bot.m_AiEvents = {{.m_trigger = AIScript::Trigger::OnTurnStart,
                       .m_conditions = {{.m_condition = AIScript::Condition::AITurn}},
                       .m_actions = {{.m_actionType = AIScript::Actions::IncreaseFiddleAmount}}}};
    BotMatch match(bot, /*seed=*/6);
    int takenBack = 0, replaced = 0;
    PlayerHand& hand = match.client.flow->GetOpponentPlayer().GetPlayerHand();
    // Counts the tiles that enter the bot's hand while it isn't the client's turn.
    hand.OnAddedToHand.Add(&match, [&](ActiveLetterTile&) { takenBack += !match.client.flow->IsLocalPlayersTurn(); });
    for (size_t laid = 0; !match.client.isOver;) {
        match.client.Step(1 / 20.0);
        // `exchange` stores the new number of tiles in `laid` and returns the one of the step
        // before. A fall from 4 to 3 counts as a replacement. A fall to 0 doesn't, since no tile
        // has stayed.
        const size_t before = std::exchange(laid, match.client.flow->GetGameBoard().FindPlayedTiles().size());
        replaced += laid > 0 && laid < before; // one tile was taken back, the others stay
    }
    EXPECT_GT(takenBack, 20) << "the bot has hardly tried out words";
    EXPECT_GT(replaced, 0) << "the bot has replaced no tile";
    for (const BotMatch::Move& move : match.moves)
        EXPECT_NE(move.word, "") << "a turn has ended without a word";
}

TEST(BotMatch, TilesMakeNoSoundsAfterAPlayerHasResigned)
{
    const AIBehaviour plain = *AIBehaviour::Load("miller");
    // Works on a copy, so the bots differ from `plain` in nothing but their events.
    const auto withScript = [&plain](std::vector<AIAction> actions) {
        AIBehaviour bot = plain;
        bot.m_AiEvents = {{.m_trigger = AIScript::Trigger::OnTurnStart,
                           .m_conditions = {{.m_condition = AIScript::Condition::AITurn}},
                           .m_actions = std::move(actions)}};
        return bot;
    };
    const AIBehaviour tryingWords = // lays three words, and takes them back
        withScript({{.m_actionType = AIScript::Actions::PlaceFakeWords, .m_intValue = 3, .m_intValue2 = 3}});
    LocalicedTilePlacement alphabet;
    // Fills rows of nine, so that no two letters share a square: A is at 0, 0 and Z, with i = 25,
    // at 7, 2.
    for (int i = 0; i < 26; ++i)
        alphabet.m_tilePlacements.push_back({std::string(1, static_cast<char>('A' + i)), i % 9, i / 9}); // x and y
    const AIBehaviour layingByScript =
        withScript({{.m_actionType = AIScript::Actions::IgnoreSolver},
                    {.m_actionType = AIScript::Actions::PlaceTilesOnBoard, .m_localicedTiles = {alphabet}}});

    // Exactly one tile on the board means that the bot is in the middle of laying or taking back.
    const auto isLayingTiles = [](const GameFlow& match) {
        return !match.IsLocalPlayersTurn() && match.GetGameBoard().FindPlayedTiles().size() == 1;
    };
    // The newest result is the client's while the turn is still the client's, so the turn hasn't
    // passed on yet.
    const auto isOwnWordBeingScored = [](const GameFlow& match) {
        const auto& words = match.GetGameBoard().GetAllMoveResults();
        return match.IsLocalPlayersTurn() && !words.empty() && words.back().IsLocalPlayer();
    };
    struct Case {
        const AIBehaviour& bot;
        std::function<bool(const GameFlow&)> shouldResign;
    };
    for (const Case& test : {Case{plain, isLayingTiles},
                             {tryingWords, isLayingTiles},
                             {layingByScript, isLayingTiles},
                             {plain, isOwnWordBeingScored}}) {
        BotMatch match(test.bot, /*seed=*/4);
        MatchClient& client = match.client;
        // Gives up after 100 simulated seconds. The assertion below then tells a moment that never
        // came from one that was found.
        for (int i = 0; i < 2000 && !test.shouldResign(*client.flow); ++i)
            client.Step(1 / 20.0);
        ASSERT_TRUE(test.shouldResign(*client.flow));
        // No step comes between the two calls, so the match doesn't run on between the resignation
        // and its end.
        client.Do([&] {
            client.flow->GetGameState().SendPlayerResignedState();
            client.flow->GameOver();
        });
        const auto countSounds = [&] {
            int count = 0;
            client.Do([&] {
                for (const char* sound : {"TILE_LAND", "TILE_PICK_UP", "TILE_RELEASE", "DRAW_NEW_TILES_TO_HAND"})
                    count += Audio::CountPosted(sound);
            });
            return count;
        };
        client.Step(0.5); // a tile that is already moving may still land
        const int before = countSounds();
        // Watches for 20 more seconds, in which a bot that went on playing would move tiles.
        for (int i = 0; i < 400; ++i)
            client.Step(1 / 20.0);
        EXPECT_EQ(countSounds(), before) << "a tile has made a sound after the match";
    }
}
