#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "boosters/modifiers/TimerTurnModifier.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardEffectLoader.h"
#include "match/clock/TurnTimer.h"
#include "match/popups/TilePicker.h"
#include "match/state/ExecutableBooster.h"
#include "match/state/MatchTables.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterLoader.h"
#include "tests/support/HudOfTest.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

namespace {

constexpr int32_t Seed = 20261231;

// A match on one of its two devices, in the middle of player 1's turn. It has something to act on for every booster.
struct Device : HudOfTest {
    // Both devices use these ids. On player 2's device, the constructor swaps the ids of the players: there, `LocalId`
    // is the opponent's.
    static constexpr int64_t Player1Id = LocalId, Player2Id = OpponentId;

    // Gives access to a protected member: the ids of the played cards, in their order.
    struct ProtectedCards : BoosterCardManager {
        static constexpr auto executionOrder = &ProtectedCards::m_executionOrder;
    };

    explicit Device(bool isPlayer1) : HudOfTest({"CAT", "CATS", "TO", "SEA", "EAR", "RATE", "STORE"})
    {
        SceneObject::Instantiate("booster_loader");
        if (!isPlayer1) {
            player.GetUser()->userId = Player2Id;
            opponent.GetUser()->userId = Player1Id;
        }
        flow.GetGameState().m_tileBagSeed = 5;
        bag.SetUpFrom(flow.GetLanguageSettings());

        PlayWord(Player1(), u"CAT", 3, 4);
        PlayWord(Player2(), u"TO", 5, 4);
        Give(Player1(), u"SEARTOE");
        Give(Player2(), u"QUIZJAB");
        BoardEffectLoader::Instance()->InstantiateStone(board.GetSquare(1, 1));
        BoardEffectLoader::Instance()->InstantiateIceBlock(board.GetSquare(7, 7));
        for (GamePlayer* owner : {&Player1(), &Player2()}) {
            for (const char* name : {"spark", "twin", "freeze_time"})
                AddCard(*owner, name);
            BoosterCardManager& cards = BoosterCardManager::Of(*owner);
            BoosterCard& played = *cards.GetAllBoosterCards()[0];
            played.SetBoosterAsActivated();
            cards.*ProtectedCards::executionOrder = {played.GetExecutableBooster()->m_id};
        }
        // Show everything, as in the middle of a match.
        for (const Ref<BoardSquare>& square : board.GetAllBoardSquares())
            square->ShowBlockerAndBonus();
        for (BoosterCard* card : table.GetComponentsInChildren<BoosterCard>(IncludeInactive))
            card->GetObject().SetActive(true);
        Executor().FinishedExecutingBoosterSteps.Add(
            &flow, [this](const BoosterExecutionWrapper& run) { stepOfEachRun.emplace_back(run.steps.front()); });
        Settle(6); // until both hands have arrived on the screen
    }

    // Runs in coarse steps, which is quick, while nothing is checked.
    void Settle(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.1)
            world.Step(0.1);
    }

    GamePlayer& Player1() const { return *flow.GetGamePlayerWithId(Player1Id); }
    GamePlayer& Player2() const { return *flow.GetGamePlayerWithId(Player2Id); }
    BoosterExecutor& Executor() const { return BoosterExecutor::Of(flow); }

    ActiveLetterTile& NewTile(GamePlayer& owner, char16_t letter, int32_t score) const
    {
        constexpr int32_t NoId = -1; // the bag gives the tile one
        return bag.InstantiateNewTile(owner, std::make_shared<Tile>(letter, score, NoId, owner.GetUserId()));
    }
    // Lays the word across, or down if its first square is filled. Letters whose squares are filled are skipped.
    void PlayWord(GamePlayer& by, std::u16string_view word, int x, int y)
    {
        MoveResult move(by.IsLocalPlayer(), /*isValid=*/true, /*score=*/5);
        std::vector<Ref<BoardSquare>> squares;
        const bool isDown = board.GetSquare(x, y).IsFilled();
        for (size_t i = 0; i < word.size(); ++i) {
            BoardSquare& square = board.GetSquare(x + (isDown ? 0 : i), y + (isDown ? i : 0));
            if (square.IsFilled()) continue;
            square.SetContainedTile(&NewTile(by, word[i], /*score=*/2));
            squares.emplace_back(square);
        }
        move.SetPlayedPositions(std::move(squares));
        board.LockInSubmission(move);
    }
    void Give(GamePlayer& to, std::u16string_view letters) const
    {
        for (size_t i = 0; i < letters.size(); ++i)
            to.GetPlayerHand().AddToHand(NewTile(to, letters[i], static_cast<int32_t>(1 + i)));
    }
    BoosterCard& AddCard(GamePlayer& owner, std::string_view name) const
    {
        const auto booster = BoosterLoader::Instance()->GetBoosterWithName(name);
        return BoosterCardManager::Of(owner).CreateBooster(booster);
    }

    // Chooses targets for a booster that asks its player for them. If these are new letters, also saves a picture of
    // the letters that are offered.
    void Choose(const BoosterTarget& target)
    {
        world.Run(1); // until the pending tiles have returned to the hand
        ASSERT_TRUE(Executor().IsBoosterExecuting());
        const bool isAnyNumberAllowed = target.targetCount < 1;
        const auto count = static_cast<size_t>(isAnyNumberAllowed ? 2 : target.targetCount);
        if (target.targetMask & BoosterTargetMask::CreatedTile) {
            const auto offered =
                Scenes::FindComponent<TilePicker>()->GetObject().GetComponentsInChildren<ActiveLetterTile>();
            ASSERT_FALSE(offered.empty());
            EXPECT_LE(offered.size(), static_cast<size_t>(target.maxTargetSize));
            Screen::Save("card_letters_" + std::to_string(target.maxTargetSize));
            offered[0]->OnClick(*offered[0]);
        } else if (target.targetMask & BoosterTargetMask::PlayerHand) {
            const auto tiles = player.GetPlayerHand().GetAllActiveLetterTiles();
            for (size_t i = 2; i < 2 + count; ++i) // any tiles
                tiles[i]->OnClick(*tiles[i]);
        } else {
            auto items = board.GetObject().GetComponentsInChildren<ClickableItem>();
            std::erase_if(items, [](const ClickableItem* item) { return !item->GetComponent<BoardSquare>(); });
            size_t chosen = 0; // any squares that don't lie side by side
            for (size_t i = items.size() / 3; chosen < count && i < items.size(); i += 7, ++chosen)
                items[i]->OnDown();
            ASSERT_EQ(chosen, count);
        }
        // A choice of any number of targets ends when the player says so, or with the turn, as here. Despite its name,
        // this function ends only the choice: the booster then runs.
        if (isAnyNumberAllowed) Executor().StartSequence(Executor().CancelAllExecutingBoosters());
    }

    // Ends turn 0, in which the card was played, and begins turns 1 and 2, since the card may change these as well.
    void PlayOnAfterCard()
    {
        Settle(5);
        flow.OnTurnEnd(*flow.GetCurrentTurn());
        Settle(3);
        ExpectEverythingIsAtRest();
        MatchOfTest::BeginTurn(1);
        MatchOfTest::BeginTurn(2);
    }
    void ExpectEverythingIsAtRest() const
    {
        EXPECT_EQ(Scenes::FindComponents<BaseEffect>(IncludeInactive), std::vector<BaseEffect*>())
            << "an effect hasn't ended";
        for (const auto& step : stepOfEachRun)
            EXPECT_TRUE(step.expired()) << "a booster's run hasn't ended";
        for (const ActiveLetterTile* tile : Scenes::FindComponents<ActiveLetterTile>(IncludeInactive)) {
            const Transform& node = tile->GetAnimationNode();
            EXPECT_TRUE(tile->IsActiveAndEnabled() && (tile->IsInHand() || tile->GetBoardSquare()))
                << "a tile lies neither in a hand nor on the board";
            EXPECT_NEAR(glm::length(node.GetLocalPosition()), 0, 0.01f) << "a tile is still lifted";
            EXPECT_NEAR(node.GetLocalScale().x, 1, 0.01f) << "a tile has another size";
            EXPECT_EQ(tile->GetTilebackgroundMesh().GetColor(), Color()) << "a tile is still tinted";
        }
    }

    // The first step of each booster's run. A step is freed once the effects of its run have ended.
    std::vector<std::weak_ptr<BoosterExecutionStep>> stepOfEachRun;

    // Describes everything that a booster can change and that must be the same on both devices.
    std::string Describe() const
    {
        std::ostringstream text;
        const auto describe = [&](const ActiveLetterTile& tile) {
            const Tile& record = *tile.GetTile();
            text << ' ' << record.m_id << static_cast<char>(record.m_letter) << record.m_score << " of "
                 << record.m_owner << (tile.IsBlocked() ? " locked" : "") << ';';
        };
        for (const Ref<BoardSquare>& square : board.GetAllBoardSquares()) {
            text << "\nsquare " << square->GetX() << square->GetY() << (square->IsStartTile() ? " start" : "")
                 << " letter " << square->GetLetterMultiplier() << " word " << square->GetWordMultiplier()
                 << (square->IsBonusUsed() ? " used" : "");
            if (square->IsBlocked())
                text << " blocker " << static_cast<int>(square->GetCurrentBlocker()->GetBlockerType());
            if (square->IsFilled()) describe(*square->GetCurrentTile());
        }
        for (const GamePlayer* owner : {&Player1(), &Player2()}) {
            text << "\nplayer " << owner->GetUserId() << " score " << owner->GetScore() << " hand of "
                 << owner->GetPlayerHand().GetCurrentTargetHandSize() << ':';
            auto tiles = owner->GetPlayerHand().GetAllActiveLetterTiles();
            std::ranges::sort(tiles, {}, [](const auto& tile) { return tile->GetTile()->m_id; });
            for (const auto& tile : tiles)
                describe(*tile);
            text << "\ncards:";
            for (const auto& card : BoosterCardManager::Of(*owner).GetAllBoosterCards())
                text << ' ' << card->GetExecutableBooster()->m_boosterName << (card->IsActivated() ? " played" : "")
                     << (card->IsLocked() ? " locked" : "") << ';';
        }
        text << "\nbag:";
        for (const auto& tile : bag.GetTilesInBag())
            text << ' ' << tile->m_id;
        text << "\nlast id " << bag.GetTileBagLastId() << ", moves " << board.GetAllMoveResults().size()
             << ", clock held " << flow.GetTurnTimer().GetFreezeDuration();
        for (const TimerTurnModifier* change : flow.GetTurnTimer().GetObject().GetComponents<TimerTurnModifier>())
            text << ", turn " << change->GetTurn() << " by " << change->GetTime() << " s";
        return text.str();
    }
};

// Returns the record as it arrives on the other device.
std::shared_ptr<ExecutableBooster> Receive(const std::vector<uint8_t>& sent)
{
    return ExecutableBooster::FromProto(*flatbuffers::GetRoot<BoosterProto>(sent.data()));
}
std::vector<uint8_t> Send(const ExecutableBooster& record)
{
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(record.ToProto(builder));
    return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

// Pictures of a card that is played: what its player sees in the upper row, what the other sees in the lower one.
class Strip {
public:
    explicit Strip(std::string name) : m_name(std::move(name)) {}

    enum Row { Upper, Lower };
    // Waits `before` seconds, then takes `Moments` pictures in the next `duration` seconds.
    void TakePictures(Device& device, Row row, float before, float duration)
    {
        device.world.Run(before);
        const Vector2 size = Screen::GetSize();
        Screen::SetSize({Width, Height});
        for (int column = 0; column < Moments; ++column) {
            device.world.Run(duration / Moments);
            const auto picture = Screen::Capture();
            for (int y = 0; y < Height; ++y) // from the bottom, in both pictures
                for (int x = 0; x < Width; ++x)
                    m_picture.SetPixel(column * (Width + Gap) + x, (1 - row) * (Height + Gap) + y,
                                       picture->GetPixel(x, y));
        }
        Screen::SetSize(size);
    }
    void Save() const { m_picture.WritePng("build/screens/card_" + m_name + ".png"); }

private:
    static constexpr int Width = 375, Height = 667, Gap = 8, Moments = 5;
    std::string m_name;
    Texture m_picture{Moments * (Width + Gap) - Gap, 2 * (Height + Gap) - Gap};
};

std::vector<std::string> AuthoredBoosters()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Resources::Folder() / "boosters"))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

class BothDevices : public testing::TestWithParam<std::string> {};

} // namespace

// Plays each booster of the game on one device and sends it to the other. The match must be the same on both, now and
// after the booster's actions in later turns, and no effect may be left.
TEST_P(BothDevices, PlayABoosterAlike)
{
    Device playing(/*isPlayer1=*/true), other(/*isPlayer1=*/false);
    Strip strip(GetParam());
    std::vector<uint8_t> sent;
    std::string before, after, later;
    int32_t id = 0;
    {
        const World::Scope scope(playing.world);
        BoosterCard& card = playing.AddCard(playing.player, GetParam());
        const auto record = card.GetExecutableBooster();
        id = record->m_id;
        record->m_seed = Seed;
        before = playing.Describe();
        // Lay a tile of which the other device doesn't know yet.
        ActiveLetterTile& pending = *playing.hand.GetAtIndex(6);
        playing.hand.RemoveFromHand(pending);
        playing.board.GetSquare(4, 3).SetContainedTile(&pending);

        ASSERT_TRUE(playing.Executor().CanBoosterBeExecuted(record));
        // As if the card was dropped on the board.
        card.SetBoosterAsActivated();
        card.BoosterActivated(card);
        // "mirror" copies the other player's last booster, and asks for targets as that does. Here it is "spark", which
        // the constructor of `Device` has marked as played.
        const auto played = GetParam() == "mirror" ? BoosterLoader::Instance()->GetBoosterWithName("spark")
                                                   : std::shared_ptr<const Booster>(record->GetBooster());
        for (const BoosterStage& stage : played->boosterEvents[0].eventStages)
            if (stage.target.targetType == BoosterTargetType::UserSelected) playing.Choose(stage.target);
        strip.TakePictures(playing, Strip::Upper, 0.4f, record->GetBooster()->animationDuration);
        ASSERT_TRUE(playing.world.RunUntil([&] { return !playing.Executor().IsBoosterExecuting(); }));
        sent = Send(*record);
    }
    {
        const World::Scope scope(other.world);
        other.AddCard(other.opponent, GetParam());
        // The order of an opponent's hand may differ between the devices.
        other.opponent.GetPlayerHand().Shuffle(/*raiseTile=*/false);
        other.Settle(1);
        GameState state = other.flow.GetGameState();
        state.m_action = GameActionProto::ActivatedBooster;
        state.m_sender = Device::Player1Id;
        state.m_player1Boosters = {Receive(sent)};
        state.m_boosterExecutionOrder1 = {0, id}; // card 0 was played before
        other.room->UpdateState("GameState", state);
        // Here the pictures begin later and last longer, since the card flies in first.
        strip.TakePictures(other, Strip::Lower, 1.5f,
                           1.2f + state.m_player1Boosters[0]->GetBooster()->animationDuration);
        ASSERT_TRUE(other.world.RunUntil([&] { return !other.Executor().IsBoosterExecuting(); }));
        after = other.Describe();
        other.PlayOnAfterCard();
        later = other.Describe();
    }
    strip.Save();
    const World::Scope scope(playing.world);
    // The other device doesn't know of the tile that was laid before the card: take it back. But "muse" and "oracle"
    // have laid a word, which the other device knows.
    if (GetParam() != "muse" && GetParam() != "oracle") playing.board.ReturnTilesToHand();
    EXPECT_EQ(playing.Describe(), after) << "the devices differ once the card was played";
    // "spyglass" only shows the other player's tiles.
    EXPECT_TRUE(after != before || GetParam() == "spyglass") << "the booster has changed nothing";
    playing.PlayOnAfterCard();
    EXPECT_EQ(playing.Describe(), later) << "the devices differ two turns later";
}

// A misspelt name would leave a card without its effect.
TEST(BoosterDefinitions, NameEffectsThatExist)
{
    World world;
    SceneObject::Instantiate("booster_loader");
    EXPECT_EQ(BoosterLoader::Instance()->GetAllBoosters().size(), AuthoredBoosters().size());
    for (const auto& booster : BoosterLoader::Instance()->GetAllBoosters())
        for (const BoosterEvent& event : booster->boosterEvents)
            for (const BoosterStage& stage : event.eventStages) {
                std::vector<BoosterEffect> effects = stage.effects;
                for (const BoosterEffectGroup& group : stage.effectGroups)
                    effects.insert(effects.end(), group.effects.begin(), group.effects.end());
                for (const BoosterEffect& effect : effects) {
                    if (effect.effectTemplate == "BoosterSoundEffect") continue; // only a sound, without a template
                    EXPECT_TRUE(EffectFactory::FindTemplate(effect.effectTemplate))
                        << booster->boosterInternalName << " names " << effect.effectTemplate;
                }
            }
}

INSTANTIATE_TEST_SUITE_P(Boosters, BothDevices, testing::ValuesIn(AuthoredBoosters()),
                         [](const auto& test) { return test.param; });
