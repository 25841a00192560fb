/*
 * Plays effects on cards in the hands and checks that the cards end up where they belong, even
 * when several movements overlap. Draw adds a hidden card, and Play creates an effect by its name,
 * hands it the cards and lets it begin. The tests then run the world and compare positions, or ask
 * RestingState for faults, where an empty string means that the card rests properly at the given
 * index. Tests about the opponent use that player's own manager.
 */
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchOfTest.h"
#include "tests/support/RestingState.h"

#include <gtest/gtest.h>

namespace {

// Converts a position in the hand to one on the screen: an x of 100 in the hand is 58 here.
constexpr float HandScale = 0.58f;

class BoosterCardTargetEffectsTest : public testing::Test {
protected:
    BoosterCardTargetEffectsTest()
    {
        match.world.Run(6); // until the hands have arrived on the screen
    }

    // Adds a card to the player's hand. It is hidden until an effect shows it.
    BoosterCard& Draw() { return cards.MaterializeBooster(std::make_shared<Booster>()); }
    Ref<BaseEffect> Play(std::string_view name, const std::vector<BoosterCard*>& targets)
    {
        const Ref<BaseEffect> effect = EffectFactory::InstantiateEffect(name, {0, 0, 0}, /*isLocalPlayer=*/true);
        // The targets must be set before the world runs. The tenth of a second then lets the
        // effect begin, so checks right after this call see its start.
        for (BoosterCard* card : targets)
            effect->targets.emplace_back(card->GetObject());
        match.world.Run(0.1);
        return effect;
    }
    static float X(const BoosterCard& card) { return card.GetTransform().GetPosition().x; }

    MatchOfTest match;
    // Must stay declared after `match`, from whose player it is taken.
    BoosterCardManager& cards = BoosterCardManager::Of(match.player);
};

} // namespace

TEST_F(BoosterCardTargetEffectsTest, DrawnCardsAppearAndJoinTheHand)
{
    BoosterCard &first = Draw(), &second = Draw();
    EXPECT_FALSE(first.GetObject().IsActive());
    const Ref<BaseEffect> effect = Play("BoosterDrawEffect", {&first, &second});
    // First, the cards appear side by side in the middle of the screen.
    EXPECT_NEAR(X(first), -150, 0.1f);
    // The two cards are 300 apart, with the middle at 0.
    EXPECT_NEAR(X(second), 150, 0.1f);
    match.world.Run(3);
    // The hand was empty before, so the second card has index 1.
    EXPECT_NEAR(X(second), cards.PositionOfCard(1).x * HandScale, 0.1f);
    EXPECT_FLOAT_EQ(second.GetTransform().GetLocalScale().x, 1);
    EXPECT_FALSE(effect);
}

// A played card burns, and then takes three seconds to return to the hand.
TEST_F(BoosterCardTargetEffectsTest, ACardThatIsLiftedWhileItReturnsComesToRest)
{
    BoosterCard &played = Draw(), &other = Draw();
    for (BoosterCard* card : {&played, &other})
        card->GetObject().SetActive(true);
    // The moments interrupt the card at different stages of burning and returning. The same two
    // cards are used each time, so a fault left by one moment could also show up in the next.
    for (const float moment : {0.3f, 1.2f, 2.0f, 2.8f}) {
        SCOPED_TRACE(moment);
        played.PlayActivationEffect(/*delay=*/0);
        match.world.Run(moment);
        Play("BoosterHooverAndSlamEffect", {&played});
        match.world.Run(0.5);
        // The hand is arranged while the card is still lifted, so that both movements want to
        // place it.
        cards.ArrangeCardsAnimated();
        match.world.Run(4);
        EXPECT_EQ(RestingState::FindFaults(played, cards, /*index=*/0), "");
        EXPECT_EQ(RestingState::FindFaults(other, cards, /*index=*/1), "");
    }
}

// The other player draws a card and plays it at once.
TEST_F(BoosterCardTargetEffectsTest, ADrawnCardAppearsBeforeItIsPlayed)
{
    BoosterCardManager& others = BoosterCardManager::Of(match.opponent);
    BoosterCard& card = others.MaterializeBooster(std::make_shared<Booster>());
    // The card counts as played before the effect that shows it has begun.
    others.BotActivatedBooster(*card.GetBooster());
    match.world.Run(0.1);
    Play("BoosterDrawEffect", {&card});
    match.world.Run(3.5);
    EXPECT_FALSE(card.IsFaceDown()) << "the played card was never turned over";
    // Turns the card's upward direction with the card: y is 1 if it stands upright and -1 if it is
    // upside down. More than 0.9 allows a tilt of about 25 degrees.
    EXPECT_GT((card.GetTransform().GetRotation() * Vector3(0, 1, 0)).y, 0.9f) << "the card is upside down";
    match.world.Run(5);
    EXPECT_EQ(RestingState::FindFaults(card, others, /*index=*/0), "");
}

TEST_F(BoosterCardTargetEffectsTest, ACardThatIsRefusedBeforeItAppearsCanBePlayedAgain)
{
    BoosterCardManager& others = BoosterCardManager::Of(match.opponent);
    BoosterCard& card = others.MaterializeBooster(std::make_shared<Booster>());
    others.BotActivatedBooster(*card.GetBooster());
    EXPECT_FALSE(others.CanBotActivateBooster(*card.GetBooster())) << "a played card can be played again";
    Play("BoosterDrawEffect", {&card});
    // Comes a tenth of a second after the draw effect was created, while the card is still
    // appearing.
    card.SetBoosterNotActivated(); // as when a state of the room says that the card wasn't played
    match.world.Run(8);
    EXPECT_FALSE(card.IsActivated());
    // It is back in the opponent's hand, so it must hide its face again.
    EXPECT_TRUE(card.IsFaceDown());
    EXPECT_EQ(RestingState::FindFaults(card, others, /*index=*/0), "");
}

TEST_F(BoosterCardTargetEffectsTest, DiscardedCardsBurnAndLockedOnesGetAPadlock)
{
    BoosterCard &discarded = Draw(), &locked = Draw();
    for (BoosterCard* card : {&discarded, &locked})
        card->GetObject().SetActive(true);
    // Takes the card out of the hand, so that the locked one moves up from index 1 to 0, as
    // checked below.
    cards.DestroyBoosterInHand(discarded);
    Play("BoosterDiscardEffect", {&discarded, &locked}); // burns only its first target
    locked.LockBooster(true);
    Play("ActivateBoosterModifierEffect", {&locked});
    match.world.Run(1);
    EXPECT_FALSE(discarded.GetObject().IsActive());
    EXPECT_TRUE(locked.GetObject().Find("turn/booster_lock"));
    locked.LockBooster(false);
    match.world.Run(6.5);
    // Unlocking doesn't have to remove the padlock at once; it must be gone after 6.5 seconds.
    EXPECT_FALSE(locked.GetObject().Find("turn/booster_lock"));

    const float x = X(locked);
    EXPECT_NEAR(x, cards.PositionOfCard(0).x * HandScale, 0.1f) << "the fan still has a gap";
    Play("BoosterHooverAndSlamEffect", {&locked});
    match.world.Run(1);
    // At 1.1 seconds the card must be well above the hand; at 2.6 seconds it must be back at the x
    // where it started.
    EXPECT_GT(locked.GetTransform().GetPosition().y, cards.GetTransform().GetPosition().y + 150)
        << "the effect hasn't lifted the card";
    match.world.Run(1.5);
    EXPECT_NEAR(X(locked), x, 0.1f);
}
