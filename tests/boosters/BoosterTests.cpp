/*
 * Follows booster definitions from their JSON text to their use: reading them, finding and drawing
 * them through BoosterLoader, storing a random hand for the player, and copying or serialising
 * them in a match. The last test covers the equality of effect targets. Some tests use the loader
 * with the game's authored boosters, while the rules for random draws are tested on small lists
 * made here, whose expected counts can be worked out.
 */
#include "boosters/EffectTarget.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Sprite.h"
#include "platform/log/Log.h"
#include "platform/objects/Random.h"
#include "services/boosters/BoosterLoader.h"
#include "services/boosters/BoosterRandomizer.h"
#include "tests/support/MatchOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <unordered_set>

namespace {

// Sets just the name, rarity and cost, which the random picks go by. Other members keep their
// defaults.
BoosterLoader::Definition Make(std::string name, RarityLevel rarity, int cost)
{
    Booster booster;
    booster.boosterInternalName = std::move(name);
    booster.rariry = rarity;
    booster.manaCost = cost;
    return std::make_shared<const Booster>(booster);
}

struct BoosterLoaderTest : testing::Test {
    // Returns a loader that knows only these boosters.
    BoosterLoader& Load(std::vector<BoosterLoader::Definition> boosters)
    {
        // The object stays inactive until the list is in place, so that the loader already has
        // these boosters when it is activated.
        SceneObject& object = SceneObject::Create("boosters");
        object.SetActive(false);
        auto& loader = object.AddComponent<BoosterLoader>();
        // TieFields gives references to the published fields in their order, so this relies on the
        // list staying the first one.
        std::get<0>(TieFields(loader)) = std::move(boosters); // its first published field
        object.SetActive(true);
        return loader;
    }
    World world;
};

} // namespace

TEST(Booster, DefinitionsAreReadWithAllTheirParts)
{
    // A list may be written as a single object, as "boosterEvents" and "actions" are here, and an
    // enum as its name or its number, as in "automaticTargetType": 2.
    const auto booster = ReadJson<Booster>(R"({"boosterInternalName": "storm", "manaCost": 4, "rariry": "Rare",
        "boosterEvents": {"eventType": "OnTurnWillEnd", "eventStages": [{
            "target": {"targetMask": ["BoardTile", "PlayerHand"], "targetOptions": "And", "automaticTargetType": 2},
            "actions": {"actionType": "MultiplyScore", "amount": 2},
            "effects": [{"effectTemplate": "Lightning", "templateProperties": [
                {"propertyName": "duration", "value": 0.5, "blackboardOverwrite": true, "blackboardName": "time"}]}],
            "effectGroups": [{"delayType": "DistanceFromPoint", "position": [1, 2, 3], "curve": [[0, 0], [1, 4]], "effects": [{"delay": 2}]}]}]}})");
    ASSERT_TRUE(booster);
    EXPECT_EQ(booster->RarityKey(), "ui.booster_rare");
    EXPECT_EQ(booster->NameLocalisationKey(), "booster.storm.name");
    EXPECT_EQ(booster->boosterEvents.at(0).eventType, BoosterEventType::OnTurnWillEnd);
    const BoosterStage& stage = booster->boosterEvents[0].eventStages.at(0);
    EXPECT_EQ(stage.target.targetMask, BoosterTargetMask::PlayerHand | BoosterTargetMask::BoardTile);
    EXPECT_EQ(stage.target.automaticTargetType, AutomaticTargetType::Random);
    // The text doesn't give this member, so this is its default.
    EXPECT_EQ(stage.target.targetType, BoosterTargetType::Automatic);
    // Pins the number itself, so that renumbering the enum is noticed.
    EXPECT_EQ(static_cast<int>(stage.actions.at(0).actionType), 1003); // `MultiplyScore`
    EXPECT_EQ(stage.effects.at(0).GetProperty("duration")->value.AsNumber(), 0.5);
    EXPECT_EQ(stage.effects[0].GetProperty("other"), nullptr);
    EXPECT_EQ(stage.effectGroups.at(0).position, Vector3(1, 2, 3));
    EXPECT_EQ(stage.effectGroups[0].curve.At(1), 4);
    EXPECT_FALSE(ReadJson<Booster>(R"({"boosterEvents": [{"eventType": "OnTurnStop"}]})"))
        << "an unknown event was accepted";
}

// The member is really called "instaceCount".
TEST(Booster, AMisspeltMemberIsAnError)
{
    const World world;
    // The resource folder is global. It must be set back at the end, or later tests in this
    // process would look for their files in the wrong place.
    const std::filesystem::path resources = Resources::Folder();
    Resources::SetFolder(world.DataFolder());
    std::filesystem::create_directory(world.DataFolder() / "boosters");
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // it is loaded.
    std::ofstream(world.DataFolder() / "boosters/storm.json")
        << R"({"boosterEvents": [{"eventStages": {"effects": {"instanceCount": "One"}}}]})";
    const Log::Capture log;
    EXPECT_FALSE(Booster::Load("storm"));
    // The path has an index where the text has an array, and none where a single object stands for
    // the list. Hence [0] comes after the events only.
    EXPECT_TRUE(log.Contains("boosterEvents[0].eventStages.effects.instanceCount"));
    Resources::SetFolder(resources);
}

TEST_F(BoosterLoaderTest, FindsEveryAuthoredBooster)
{
    SceneObject::Instantiate("booster_loader");
    const BoosterLoader& loader = *BoosterLoader::Instance();
    size_t files = 0;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / "boosters")) {
        const auto booster = loader.GetBoosterWithName(file.path().stem().string());
        ASSERT_TRUE(booster) << file;
        EXPECT_TRUE(Sprite::Exists(booster->image)) << booster->image;
        EXPECT_FALSE(booster->boosterEvents.empty());
        ++files;
    }
    // Each file was found above, so equal counts mean that the loader has no boosters beyond them.
    EXPECT_EQ(loader.GetAllBoosters().size(), files);
    EXPECT_EQ(loader.GetStartBoosters().size(), 3u);

    Log::Capture log;
    const auto found = loader.GetBoostersWithNames({"new_hand", "", "gone"});
    // The result has one entry per name, null where there is no booster, so callers can match them
    // by position.
    ASSERT_EQ(found.size(), 3u);
    EXPECT_TRUE(found[0] && !found[1] && !found[2]);
    EXPECT_EQ(log.Count("Error Did not find booster"), 1) << "only \"gone\" is an error, not the empty name";
}

TEST_F(BoosterLoaderTest, PicksRandomBoostersWithinTheRules)
{
    std::vector<BoosterLoader::Definition> boosters = {Make("freeze_time", RarityLevel::Common, 1)};
    // Spreads twelve boosters over five rarities and the costs 1 to 7. Three of them are common;
    // "freeze_time" is a fourth.
    for (int i = 0; i < 12; ++i)
        boosters.push_back(Make("b" + std::to_string(i), static_cast<RarityLevel>(i % 5), 1 + i % 7));
    const BoosterLoader& loader = Load(boosters);
    for (int i = 0; i < 200; ++i) {
        const auto hand = loader.GetRandomBoosterHand();
        ASSERT_EQ(hand.size(), 3u);
        EXPECT_LE(hand[0]->manaCost + hand[1]->manaCost + hand[2]->manaCost, 10) << "the hand costs too much";
        EXPECT_EQ(std::set(hand.begin(), hand.end()).size(), 3u) << "the hand has a booster twice";
    }
    const auto drawn = loader.GetRandomBoosters(/*seed=*/77, /*amount=*/20);
    Random::Range(0, 9); // must not change what a seed gives
    EXPECT_EQ(loader.GetRandomBoosters(/*seed=*/77, /*amount=*/20), drawn);

    // Asks for more than there are and gets what is left: four common boosters without
    // "freeze_time", which is in the start set.
    const auto common = loader.GetRandomCommonBooster(/*amount=*/99);
    EXPECT_EQ(common.size(), 3u) << "only the common boosters that aren't in the start set";
    for (const auto& booster : common)
        EXPECT_EQ(booster->rariry, RarityLevel::Common);
    // The argument lists the boosters that mustn't be picked.
    EXPECT_TRUE(loader.GetRandomUnlockedBooster({nullptr, common[0]}));
    // With all boosters excluded there is nothing to pick. In the call above, the null in the list
    // must do no harm.
    EXPECT_EQ(loader.GetRandomUnlockedBooster(boosters), nullptr);
}

// Two boosters for 6 cost more than the 10 that a hand may cost.
TEST_F(BoosterLoaderTest, ExpensiveBoostersMakeASmallerHand)
{
    const BoosterLoader& loader = Load({Make("a", RarityLevel::Epic, 6), Make("b", RarityLevel::Epic, 6)});
    EXPECT_EQ(loader.GetRandomBoosterHand().size(), 1u);
    // Having no boosters at all is no error either: the hand is just empty.
    EXPECT_TRUE(Load({}).GetRandomBoosterHand().empty());
}

TEST(BoosterRandomizer, StoresTheRandomHand)
{
    PlayerOfTest player;
    const auto getHand = [] { return BoosterHelper::GetSelectedHand(BoosterSelectType::Classic); };
    const std::vector<std::string> before = getHand();
    SceneObject::Create("dice").AddComponent<BoosterRandomizer>().CallOperation(
        "RandomizeBoosters"); // as a button does
    const std::vector<std::string> hand = getHand();
    EXPECT_NE(hand, before);
    EXPECT_EQ(std::set(hand.begin(), hand.end()).size(), 3u);
    // The request that saves the hand must be complete before the restart, which has to read it
    // back.
    player.FinishRequests();
    player.StartGame();
    EXPECT_EQ(getHand(), hand) << "the hand is lost when the game starts again";

    player.backend->Answer<OstrelConnector::RequestWriteUserState2>(
        [](const auto&, BackendCall&) -> OstrelConnector::UserStateResponse { throw BackendError("full"); });
    const Log::Capture log;
    SceneObject::Create("dice").AddComponent<BoosterRandomizer>().RandomizeBoosters();
    // The failure arrives only as the requests are worked off, so the log is read after this.
    player.FinishRequests();
    EXPECT_TRUE(log.Contains("ERROR could not change boosters"));
}

TEST(ExecutableBooster, ChangesItsOwnCopyOnly)
{
    const World world;
    SceneObject::Instantiate("booster_loader");
    ExecutableBooster booster;
    // The name is enough: GetBooster() finds the definition through the loader instantiated above.
    booster.m_boosterName = "freeze_time";
    booster.GetBooster()->animationDuration = 99;
    // A second call must return the same copy with its change, not a new one.
    EXPECT_EQ(booster.GetBooster()->animationDuration, 99);
    EXPECT_LT(BoosterLoader::Instance()->GetBoosterWithName("freeze_time")->animationDuration, 99);
}

// Another version of the game may send boosters that this one doesn't have.
TEST(ExecutableBooster, IsDroppedFromAStateIfUnknown)
{
    MatchOfTest match;
    SceneObject::Instantiate("booster_loader");
    const auto known = std::make_shared<ExecutableBooster>(), unknown = std::make_shared<ExecutableBooster>();
    known->m_boosterName = "freeze_time"; // `unknown` has no name, so no booster is found for it
    GameState state = match.flow.GetGameState();
    // The unknown booster must vanish when the bytes are read, without taking the known one along.
    state.m_player2Boosters = {known, unknown};
    GameState read;
    read.FromBytes(state.ToBytes());
    EXPECT_EQ(read.m_player2Boosters.size(), 1u);
}

TEST(EffectTarget, EqualsAnotherOfTheSameTypeAndObject)
{
    MatchOfTest match;
    ActiveLetterTile& tile = match.Deal('A');
    ActiveLetterTile& same = match.bag.InstantiateNewPlaceholderTile(match.player, tile.GetTile()); // has the same id
    BoosterCard& card = BoosterCardManager::Of(match.player).CreateBooster(std::make_shared<Booster>());
    using Type = EffectTargetType;
    // Seven entries, two of them duplicates. The placeholder is another object with the same tile
    // id and must equal the first. The same tile under another type must not, nor must squares
    // with swapped coordinates. In a hash set, equal targets must also have equal hashes.
    const std::unordered_set<EffectTarget> targets = {
        {Type::DiscardedTile, Ref<ActiveLetterTile>(tile)},
        {Type::DiscardedTile, Ref<ActiveLetterTile>(same)},
        {Type::CreatedTile, Ref<ActiveLetterTile>(tile)},
        {Type::BonusSquare, Ref<BoardSquare>(match.board.GetSquare(1, 2))},
        {Type::BonusSquare, Ref<BoardSquare>(match.board.GetSquare(2, 1))},
        {Type::DrawBooster, Ref<BoosterCard>(card)},
        {Type::DrawBooster, Ref<BoosterCard>(card)},
    };
    EXPECT_EQ(targets.size(), 5u) << "the tile and the card are in the list twice, and must count once";
}
