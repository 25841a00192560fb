#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/clock/TurnTimer.h"
#include "match/popups/FeedbackMessage.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Touch.h"
#include "realtime/schema/match_generated.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "tests/support/MatchOfTest.h"
#include "tests/support/RestingState.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int32_t>;

// Where a finger touches the three cards of the local player's hand.
constexpr float XOfCard[] = {-113, 0, 113}, YOfHand = -600;
constexpr float YOfRaisedCard = -560;
constexpr float HandScale = 0.58f;

std::shared_ptr<ExecutableBooster> Record(int32_t id, std::string name)
{
    auto record = std::make_shared<ExecutableBooster>();
    record->m_id = id;
    record->m_boosterName = std::move(name);
    return record;
}

// A match with three cards in each hand, which can be touched and drawn.
class BoosterCardTest : public testing::Test {
protected:
    BoosterCardTest()
    {
        SceneObject::Instantiate("booster_loader");
        SceneObject::Create("texts").AddComponent<LanguageProvider>();
        LanguageSelection::SetLocaliseFileFromLanguage();
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
        SceneObject::Instantiate("match_popups");
        GameState& state = match.flow.GetGameState();
        for (const char* name : {"freeze_time", "spark", "meteor"}) {
            const auto id = static_cast<int32_t>(state.m_player1Boosters.size());
            state.m_player1Boosters.push_back(Record(id, name));
            state.m_player2Boosters.push_back(Record(id, name));
        }
        match.player.SetTurnStart(/*turn=*/0);
        match.world.Run(6); // until the hands have arrived on the screen
    }

    BoosterCard& Card(int index) { return *cards.GetAllBoosterCards().at(index); }
    BoosterCard& OpponentsCard(int index) { return *opponents.GetAllBoosterCards().at(index); }
    // Drags the local player's card to that point of the screen, and drops it there.
    void Drag(int index, float x, float y)
    {
        Touch::Press(XOfCard[index], YOfHand);
        for (const float part : {0.1f, 0.5f, 1.0f}) {
            match.world.Step();
            Touch::Move(std::lerp(XOfCard[index], x, part), std::lerp(YOfHand, y, part));
        }
        match.world.Run(0.3);
        Touch::Release();
        match.world.Step();
    }
    void Tap(float x, float y)
    {
        Touch::Tap(x, y);
        match.world.Run(0.1);
    }
    // "freeze_time", card 0 of both hands, stops the clock.
    bool IsFrozen() { return match.flow.GetTurnTimer().GetFreezeDuration() > 0; }
    // Whether the message over the board is the text with that key. Compares it only up to the first placeholder.
    bool IsMessageShown(std::string_view key)
    {
        match.world.Run(0.2);
        const SceneObject* text = Scenes::FindComponent<FeedbackMessage>()->GetObject().Find("error/text");
        const std::string wanted = ToUpperCase(LanguageProvider::GetNamedTextImmediate(key));
        return text->IsActive() &&
               text->GetComponent<TextMesh>()->GetText().starts_with(wanted.substr(0, wanted.find('{')));
    }

    MatchOfTest match;
    BoosterCardManager& cards = BoosterCardManager::Of(match.player);
    BoosterCardManager& opponents = BoosterCardManager::Of(match.opponent);
};

} // namespace

TEST_F(BoosterCardTest, CardsLieAsAFan)
{
    const auto expect = [&](int index, float x, float tilt) {
        EXPECT_FLOAT_EQ(cards.PositionOfCard(index).x, x);
        EXPECT_FLOAT_EQ(cards.OrientationOfCard(index).z, tilt);
    };
    expect(0, -195, 4.5f);
    expect(1, 0, 0);
    expect(2, 195, -4.5f);
    EXPECT_NEAR(Card(2).GetTransform().GetPosition().x, 195 * HandScale, 0.1f);
    EXPECT_FALSE(Card(0).IsFaceDown());
    EXPECT_TRUE(OpponentsCard(0).IsFaceDown());

    cards.DestroyBoosterInHand(Card(0));
    cards.DestroyBoosterInHand(Card(1));
    expect(0, -65, 1.5f); // a single card lies left of the middle
    EXPECT_EQ(cards.GetHandOfExecutableBoosters()[0]->m_boosterName, "spark")
        << "the hand must come before the discarded cards";
    EXPECT_EQ(cards.CreateBooster(Card(0).GetBooster()).GetExecutableBooster()->m_id, 3)
        << "a new card has got the id of a discarded one";
}

TEST_F(BoosterCardTest, IsPlayedWhenDroppedOnTheBoard)
{
    Drag(0, 300, YOfHand); // beside the board
    match.world.Run(0.6);
    EXPECT_FALSE(IsFrozen());
    EXPECT_NEAR(Card(0).GetTransform().GetPosition().x, XOfCard[0], 1);

    Touch::Press(XOfCard[0], YOfHand);
    match.world.Step();
    Touch::Move(0, 100);
    match.world.Run(0.3);
    Touch::Move(XOfCard[0], YOfHand); // moved back to the hand within the last frame
    Touch::Release();
    match.world.Run(0.6);
    EXPECT_FALSE(Card(0).IsActivated());
    EXPECT_NEAR(Card(0).GetTransform().GetPosition().x, XOfCard[0], 1);

    Card(0).GetExecutableBooster()->m_seed = 77; // as if the card had been played before
    Drag(0, 0, 100);
    EXPECT_TRUE(IsFrozen());
    EXPECT_TRUE(Card(0).IsActivated());
    ASSERT_EQ(cards.GetBoosterExecutionOrder(), Ids{0});
    const GameState sent = match.SentState();
    EXPECT_EQ(sent.m_action, GameActionProto::ActivatedBooster);
    EXPECT_EQ(sent.m_sender, match.LocalId);
    EXPECT_TRUE(sent.m_player1Boosters.at(0)->m_activated);
    EXPECT_EQ(sent.m_player1Boosters.at(0)->m_seed, 77) << "a card that is played again has got another seed";
    // The card was played in one match.
    EXPECT_EQ(UserMethods::PlayerState().BoosterUsageStats, std::vector<std::string>{"1,freeze_time"});

    match.world.Run(4);
    EXPECT_TRUE(Card(0).IsFaceDown());
    EXPECT_NEAR(Card(0).GetTransform().GetPosition().x, XOfCard[0], 1);
    Drag(0, 0, 100);
    EXPECT_EQ(cards.GetBoosterExecutionOrder(), Ids{0}) << "a card was played twice";
    EXPECT_EQ(cards.GetNotActivatedBoosters().size(), 2u);
    EXPECT_TRUE(cards.IsBoosterActivated(*Card(0).GetBooster()));
}

TEST_F(BoosterCardTest, ExplainsWhyItCantBePlayed)
{
    Drag(2, 0, 0); // "meteor", which finds no word to remove
    EXPECT_TRUE(IsMessageShown("booster.meteor.error_message"));
    EXPECT_FALSE(Card(2).IsActivated());
    match.world.Run(3);

    Card(0).LockBooster(true);
    Drag(0, 0, 0);
    EXPECT_TRUE(IsMessageShown("feedback.booster.locked"));
    match.world.Run(3);
    Card(0).LockBooster(false);
    match.player.StartSequence(match.player.LockInSubmission()); // ends the player's turn
    Drag(0, 0, 0);
    EXPECT_TRUE(IsMessageShown("feedback.booster_on_opp_turn"));
    match.world.Run(1);
    EXPECT_FALSE(Card(0).IsActivated());
    EXPECT_NEAR(Card(0).GetTransform().GetPosition().x, XOfCard[0], 1);
    EXPECT_TRUE(cards.GetBoosterExecutionOrder().empty());
    EXPECT_EQ(Audio::CountPosted("BOOSTER_RETURN_TO_HAND"), 3) << "a refused card has returned without a sound";
}

TEST_F(BoosterCardTest, ShowsItsTooltipWhenTappedOrHeld)
{
    const auto height = [&] { return Card(1).GetTransform().GetPosition().y; };
    const auto countTooltips = [] { return Audio::CountPosted("BOOSTER_CARD_TOOLTIP"); };
    const float rest = height();
    Tap(XOfCard[1], YOfHand);
    match.world.Run(0.5);
    EXPECT_GT(height(), rest + 50);
    EXPECT_EQ(countTooltips(), 1);
    Tap(XOfCard[1], YOfRaisedCard); // closes the tooltip
    match.world.Run(0.5);
    EXPECT_NEAR(height(), rest, 0.1f);

    for (const float slide : {0, 20}) { // the card is held, and then slid a little as well
        Touch::Press(XOfCard[1], YOfHand);
        Touch::Move(XOfCard[1] + slide, YOfHand);
        match.world.Run(0.6);
        EXPECT_GT(height(), rest + 50);
        Touch::Release();
        match.world.Run(0.6);
        EXPECT_NEAR(height(), rest, 0.1f) << slide;
    }
    EXPECT_EQ(countTooltips(), 3);

    Tap(298, 640); // a card in the opponent's hand, which has no tooltip before it is played
    EXPECT_EQ(countTooltips(), 3);

    // If a played card is tapped while it burns, it stays face up until its tooltip is closed.
    Drag(0, 0, 100);
    const Vector3 position = Card(0).GetTransform().GetPosition();
    Tap(position.x, position.y);
    EXPECT_EQ(countTooltips(), 4);
    match.world.Run(1);
    EXPECT_FALSE(Card(0).IsFaceDown());
    Tap(300, 300); // beside the card
    match.world.Run(1);
    EXPECT_TRUE(Card(0).IsFaceDown());

    Touch::Press(XOfCard[1], YOfHand);
    match.world.Step();
    Touch::Move(XOfCard[1] + 20, YOfHand); // the finger slips as it is lifted: still a tap
    Touch::Release();
    match.world.Run(0.6);
    EXPECT_GT(height(), rest + 50);
    EXPECT_EQ(Audio::CountPosted("BOOSTER_CARD_DRAG_START"), 1) << "a tap has dragged a card";
}

TEST_F(BoosterCardTest, OpponentsCardsAreRunAndCorrectedAsTheStateSays)
{
    GameState state = match.flow.GetGameState();
    state.m_action = GameActionProto::ActivatedBooster;
    state.m_sender = match.OpponentId;
    state.m_player2Boosters = {Record(0, "freeze_time"), Record(1, "spark"), Record(2, "meteor")};
    for (const auto& record : state.m_player2Boosters)
        record->m_activated = true;
    state.m_boosterExecutionOrder2 = {0, 9, 1}; // there is no card 9
    OpponentsCard(0).LockUntil(/*turn=*/2);     // as if by a card that the room has refused
    match.room->UpdateState("GameState", state);
    EXPECT_FALSE(OpponentsCard(0).IsLocked()) << "a played card is still locked";
    EXPECT_TRUE(IsFrozen()) << "the first card wasn't run";
    EXPECT_EQ(opponents.GetActivatedBoosters().size(), 2u);
    match.world.Run(1);
    EXPECT_FALSE(OpponentsCard(0).IsFaceDown());
    EXPECT_TRUE(OpponentsCard(1).IsFaceDown()) << "the second card is shown too early";
    match.world.Run(1.5);
    EXPECT_FALSE(OpponentsCard(1).IsFaceDown());

    match.flow.GetTurnTimer().FreezeTime(-10); // ends the freeze
    match.room->UpdateState("GameState", state);
    match.world.Run(3);
    EXPECT_FALSE(IsFrozen()) << "a card was run a second time";

    // A state without new cards corrects which cards are played.
    state.m_player2Boosters[0]->m_activated = false;
    match.room->UpdateState("GameState", state);
    EXPECT_FALSE(OpponentsCard(0).IsActivated());
    EXPECT_TRUE(OpponentsCard(1).IsActivated());
    state.m_boosterExecutionOrder2.clear();
    match.room->UpdateState("GameState", state);
    EXPECT_FALSE(OpponentsCard(1).IsActivated());
}

TEST_F(BoosterCardTest, OpponentsCardCanBeReadEachTimeItIsPlayed)
{
    GameState state = match.flow.GetGameState();
    state.m_action = GameActionProto::ActivatedBooster;
    state.m_sender = match.OpponentId;
    state.m_player2Boosters = {Record(0, "freeze_time"), Record(1, "spark"), Record(2, "meteor")};
    // Receives a state of the room. `order` lists the cards played so far, and `isPlayed` says whether the first card
    // still counts as played: if not, it can be played again.
    const auto receive = [&](bool isPlayed, const Ids& order) {
        state.m_player2Boosters[0]->m_activated = isPlayed;
        state.m_boosterExecutionOrder2 = order;
        match.room->UpdateState("GameState", state);
        match.world.Run(8);
    };
    for (const Ids& order : {Ids{0}, Ids{0, 0}}) {
        receive(/*isPlayed=*/true, order);
        const Vector3 card = OpponentsCard(0).GetTransform().GetPosition();
        const int tooltipsBefore = Audio::CountPosted("BOOSTER_CARD_TOOLTIP");
        Tap(card.x, card.y);
        match.world.Run(1);
        EXPECT_EQ(Audio::CountPosted("BOOSTER_CARD_TOOLTIP"), tooltipsBefore + 1)
            << "no tooltip after the card was played " << order.size() << " times";
        Tap(-300, 0);                       // closes the tooltip
        receive(/*isPlayed=*/false, order); // another card has made it playable again
    }
}

TEST_F(BoosterCardTest, ABotPlaysOnlyCardsThatItHasAndCanUse)
{
    const auto named = [](std::string_view name) { return *BoosterLoader::Instance()->GetBoosterWithName(name); };
    EXPECT_TRUE(opponents.CanBotActivateBooster(named("freeze_time")));
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("mirror"))) << "the bot doesn't have this card";
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("meteor"))) << "there is no word that it could remove";
    OpponentsCard(0).LockBooster(true);
    EXPECT_FALSE(opponents.CanBotActivateBooster(named("freeze_time")));
    opponents.BotActivatedBooster(named("freeze_time"));
    EXPECT_FALSE(IsFrozen()) << "the bot has played a locked card";
    OpponentsCard(0).LockBooster(false);
    opponents.BotActivatedBooster(named("freeze_time"));
    EXPECT_TRUE(IsFrozen());
    EXPECT_EQ(opponents.GetBoosterExecutionOrder(), Ids{0});
    EXPECT_NE(OpponentsCard(0).GetExecutableBooster()->m_seed, -1) << "the card was played without a seed";
}

TEST_F(BoosterCardTest, StaysLitAboveItsTargetsWhileItBurns)
{
    SceneObject::Instantiate("dimmer");
    const ActiveLetterTile& tile = match.Deal(u'A');
    const SceneObject& picture = *Card(1).GetObject().Find("turn/flip/picture");
    constexpr std::string_view LitLayer = "_MaskedUI"; // all else is darkened while the player chooses a tile
    Drag(1, 0, 0);                                     // "spark", for which the player chooses a tile of the hand
    EXPECT_EQ(tile.GetObject().GetLayer(), LitLayer);
    EXPECT_EQ(picture.GetLayer(), LitLayer);
    EXPECT_NE(Card(1).GetObject().GetLayer(), LitLayer) << "the card catches the taps on its targets";
    match.world.Run(1.6); // until the card has burnt
    EXPECT_EQ(tile.GetObject().GetLayer(), LitLayer);
    EXPECT_NE(picture.GetLayer(), LitLayer) << "the card is still lit when it returns to the darkened hand";
}

TEST_F(BoosterCardTest, OpponentsCardShowsItsEffectAfterFlyingIn)
{
    match.LayLocked(4, 4, u'A');
    const auto play = [this](std::string_view name) {
        const auto booster = BoosterLoader::Instance()->GetBoosterWithName(name);
        opponents.CreateBooster(booster);
        opponents.BotActivatedBooster(*booster);
        match.world.Run(2); // the card is still flying in
    };
    const auto panel = [this] { return match.table.Find("hud/top/opponent/panel/score")->GetComponent<TextMesh>(); };
    play("harvest"); // gives a point for the tile on the board
    EXPECT_EQ(match.opponent.GetScore(), 1);
    EXPECT_EQ(panel()->GetText(), "0");
    match.world.Run(1);
    EXPECT_EQ(panel()->GetText(), "1");

    const auto isGrey = [this] {
        const SceneObject& face = *Card(0).GetObject().Find("turn/flip");
        return face.GetComponentInChildren<Sprite>()->GetMaterial().GetColor("_Tint").a > 0;
    };
    play("block"); // locks the other player's cards
    EXPECT_TRUE(Card(0).IsLocked());
    EXPECT_FALSE(isGrey());
    match.world.Run(2);
    EXPECT_TRUE(isGrey());
}

TEST_F(BoosterCardTest, CardsDiscardedOnThisDeviceAloneComeBack)
{
    // The room's state, in which no card is discarded.
    const std::vector records = {Record(0, "freeze_time"), Record(1, "spark"), Record(2, "meteor")};
    records[1]->m_activated = true;
    for (int discarded = 0; discarded < 2; ++discarded)
        cards.DestroyBoosterInHand(Card(0)); // the first card that is left
    cards.VerifyCards(records);
    ASSERT_EQ(cards.GetAllBoosterCards().size(), 3u);
    EXPECT_EQ(cards.GetHandOfExecutableBoosters().size(), 3u);
    for (const Ref<BoosterCard>& card : cards.GetAllBoosterCards())
        EXPECT_TRUE(card && card->GetObject().IsActive());
    EXPECT_FALSE(Card(0).IsFaceDown());
    EXPECT_TRUE(Card(1).IsFaceDown()) << "a played card has come back face up";

    match.world.Run(1);
    cards.DestroyBoosterInHand(Card(2));
    cards.ArrangeCardsWithDelay(/*delay=*/0); // closes the gap, which the returning card needs again
    match.world.Run(1);
    cards.VerifyCards(records);
    match.world.Run(1);
    for (int index = 0; index < 3; ++index)
        EXPECT_EQ(RestingState::FindFaults(Card(index), cards, index), "") << index;
}

TEST_F(BoosterCardTest, TheMirrorShowsWhatItWouldCopy)
{
    BoosterCard& mirror = cards.CreateBooster(BoosterLoader::Instance()->GetBoosterWithName("mirror"));
    cards.ArrangeCardsWithDelay(/*delay=*/0);
    match.world.Run(1);
    const auto* copy = mirror.GetObject().Find("turn/flip/mirror/copy")->GetComponent<Sprite>();
    EXPECT_FALSE(copy->IsEnabled());
    opponents.BotActivatedBooster(*OpponentsCard(0).GetBooster()); // "freeze_time"
    match.world.Run(4);
    EXPECT_TRUE(copy->IsEnabled());
    EXPECT_EQ(copy->GetSprite(), "art_freeze");
    const BoosterCard& later = cards.CreateBooster(BoosterLoader::Instance()->GetBoosterWithName("mirror"));
    match.world.Step();
    EXPECT_EQ(later.GetObject().Find("turn/flip/mirror/copy")->GetComponent<Sprite>()->GetSprite(), "art_freeze");
    cards.ArrangeCardsWithDelay(/*delay=*/0);
    match.world.Run(1);
    Tap(170, -600); // the last card of the fan
    match.world.Run(0.5);
    Screen::Save("booster_card_mirror");
}

// Only saves pictures, to be looked at.
TEST_F(BoosterCardTest, IsDrawnInTheHandDraggedAndPlayed)
{
    Card(1).LockBooster(true);
    Card(1).ActivateBoosterModifier();
    match.world.Run(2);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_hand")));
    Tap(XOfCard[2], YOfHand);
    match.world.Run(0.5);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_hand_raised")));
    Tap(XOfCard[2], YOfRaisedCard);
    match.world.Run(0.5);

    Touch::Press(XOfCard[0], YOfHand);
    match.world.Step();
    Touch::Move(0, -100);
    match.world.Run(0.5);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_card_dragged")));
    Touch::Release();
    match.world.Run(0.25);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_card_burns")));
    match.world.Run(3);
    opponents.BotActivatedBooster(*OpponentsCard(2).GetBooster());
    match.world.Run(1.8);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_card_of_the_opponent")));
    match.world.Run(5);
    EXPECT_TRUE(std::filesystem::exists(Screen::Save("booster_hand_played")));
}
