#include "boosters/BoosterCard.h"
#include "boosters/BoosterCardManager.h"
#include "boosters/BoosterLoader.h"
#include "boosters/ExecutableBooster.h"
#include "match/TurnTimer.h"
#include "platform/drawing/Camera.h"
#include "platform/touch/InputCamera.h"
#include "realtime/schema/match_generated.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int32_t>;

std::shared_ptr<ExecutableBooster> Record(int32_t id, std::string name)
{
    auto record = std::make_shared<ExecutableBooster>();
    record->m_id = id;
    record->m_boosterName = std::move(name);
    return record;
}

// A match with both hands on the table, seen by a camera and touched by a finger.
class BoosterCardTest : public testing::Test {
protected:
    BoosterCardTest()
    {
        SceneObject::Instantiate("booster_loader");
        SceneObject& camera = SceneObject::Create("camera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
        GameState& state = match.flow.GetGameState();
        for (const char* name : {"freeze_time", "spark", "meteor"}) {
            const auto id = static_cast<int32_t>(state.m_player1Boosters.size());
            state.m_player1Boosters.push_back(Record(id, name));
            state.m_player2Boosters.push_back(Record(id, name));
        }
        match.player.SetTurnStart(0);
        match.world.Run(6);
    }

    BoosterCard& Card(int index) { return *cards.GetAllBoosterCards().at(index); }
    BoosterCard& OpponentsCard(int index) { return *opponents.GetAllBoosterCards().at(index); }
    bool IsFrozen() { return match.flow.GetTurnTimer().GetFreezeDuration() > 0; }
    MatchOfTest match;
    BoosterCardManager& cards = *match.player.GetBoosterCardManager();
    BoosterCardManager& opponents = *match.opponent.GetBoosterCardManager();
};

} // namespace

TEST_F(BoosterCardTest, LieAsAFan)
{
    const auto expect = [&](int index, float x, float tilt) {
        EXPECT_FLOAT_EQ(cards.PositionOfCard(index).x, x);
        EXPECT_FLOAT_EQ(cards.OrientationOfCard(index).z, tilt);
    };
    expect(0, -195, 4.5f);
    expect(1, 0, 0);
    expect(2, 195, -4.5f);
    EXPECT_NEAR(Card(2).GetTransform().GetPosition().x, 195 * 0.58f, 0.1f);
    EXPECT_FALSE(Card(0).IsFaceDown());
    EXPECT_TRUE(OpponentsCard(0).IsFaceDown());

    cards.DestroyBoosterInHand(Card(0));
    cards.DestroyBoosterInHand(Card(1));
    expect(0, -65, 1.5f);
    EXPECT_EQ(cards.GetHandOfExecutableBoosters()[0]->m_boosterName, "spark") << "the hand, then what was discarded";
    EXPECT_EQ(cards.CreateBooster(Card(0).GetBooster(), nullptr, nullptr).GetExecutableBooster()->m_id, 3);
}

TEST_F(BoosterCardTest, TheOtherPlayersCardsArePlayedAsTheRoomSays)
{
    GameState state = match.flow.GetGameState();
    state.m_action = GameActionProto::ActivatedBooster;
    state.m_sender = match.OpponentId;
    state.m_player2Boosters = {Record(0, "freeze_time"), Record(1, "spark"), Record(2, "meteor")};
    for (const auto& record : state.m_player2Boosters)
        record->m_activated = true;
    state.m_boosterExecutionOrder2 = {0, 9, 1};
    match.room->UpdateState("GameState", state);
    EXPECT_TRUE(IsFrozen());
    EXPECT_EQ(opponents.GetActivatedBoosters().size(), 2u);
    match.world.Run(1);
    EXPECT_FALSE(OpponentsCard(0).IsFaceDown());
    EXPECT_TRUE(OpponentsCard(1).IsFaceDown()) << "one after the other";
    match.world.Run(1.5);
    EXPECT_FALSE(OpponentsCard(1).IsFaceDown());

    match.flow.GetTurnTimer().FreezeTime(-10);
    match.room->UpdateState("GameState", state);
    match.world.Run(3);
    EXPECT_FALSE(IsFrozen()) << "each only once";

    state.m_player2Boosters[0]->m_activated = false;
    match.room->UpdateState("GameState", state);
    EXPECT_FALSE(OpponentsCard(0).IsActivated());
    EXPECT_TRUE(OpponentsCard(1).IsActivated());
    state.m_boosterExecutionOrder2.clear();
    match.room->UpdateState("GameState", state);
    EXPECT_FALSE(OpponentsCard(1).IsActivated());
}

TEST_F(BoosterCardTest, ABotPlaysTheCardsThatItHas)
{
    const auto named = [](std::string_view name) { return *BoosterLoader::Instance()->GetBoosterWithName(name); };
    EXPECT_TRUE(opponents.CanBotActivateBooster(named("freeze_time")));
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("mirror")));
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("meteor"))) << "it has no use yet";
    OpponentsCard(0).LockBooster(true);
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("freeze_time")));
    opponents.BotActivatedBooster(named("freeze_time"));
    EXPECT_FALSE(IsFrozen());
    OpponentsCard(0).LockBooster(false);
    opponents.BotActivatedBooster(named("freeze_time"));
    EXPECT_TRUE(IsFrozen());
    EXPECT_EQ(opponents.GetBoosterExecutionOrder(), Ids{0});
    EXPECT_NE(OpponentsCard(0).GetExecutableBooster()->m_seed, -1);
}
