#pragma once

#include "match/players/BoosterHand.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class BoosterCard;
class BoosterExecutor;
class ExecutableBooster;
class GamePlayer;
class GameState;
class Turn;
enum class BoosterEventType : int32_t;
struct Booster;
struct BoosterExecutionWrapper;

// One player's booster cards in a match: a fan of cards, and the order in which they are played. Both devices play the
// same cards in the same order, from the same seeds.
class BoosterCardManager : public BoosterHand {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Cards = std::vector<Ref<BoosterCard>>;

    Event<const Booster&> OnBoosterWasActivated; // by the player of this device

    static BoosterCardManager& Of(const GamePlayer& player);

    Records GetHandOfExecutableBoosters() const override;
    const std::vector<int32_t>& GetBoosterExecutionOrder() const override { return m_executionOrder; }
    // These two correct the cards on this device by a state from the room, see `BoosterHand`. The first also plays
    // cards.
    void VerifyBoosterState(const Records& records, const std::vector<int32_t>& order) override;
    void VerifyCards(const Records& records) override;

    // ---- a bot's cards ----

    bool CanBotActivateBooster(const Booster& booster) const;
    void BotActivatedBooster(const Booster& booster);

    // ---- creating and discarding cards ----

    // `parent` is the booster whose action creates the card. Without `player`, the card belongs to this hand's player.
    BoosterCard& CreateBooster(const Definition& booster, const Definition& parent = {}, GamePlayer* player = nullptr);
    // Creates a card that is hidden until an effect shows it.
    BoosterCard& MaterializeBooster(const Definition& booster, const Definition& parent = {},
                                    GamePlayer* player = nullptr);
    // Moves the card from the hand to the discarded ones. An effect removes it from the screen.
    void DestroyBoosterInHand(BoosterCard& card);
    // Returns the next free id.
    int32_t GetBoosterId() { return ++m_latestBoosterId; }

    // ---- queries ----

    const Cards& GetAllBoosterCards() const { return m_boosterCards; }
    // The played cards in the hand, in the order of play.
    Cards GetActivatedBoosters() const;
    // All played cards, including discarded ones, in the order of play.
    Cards GetAllActivatedBoosters() const;
    Cards GetNotActivatedBoosters() const;
    // Like `GetAllActivatedBoosters`, but without cards that still wait in the queue of this device.
    Cards GetBoostersPlayedSoFar() const;
    // Looks at the discarded cards first, then at the hand. Null if there is none.
    BoosterCard* GetBoosterCardWithId(int32_t id) const;
    std::shared_ptr<ExecutableBooster> GetExecutableBoosterWithId(int32_t id) const;
    const std::vector<Definition>& GetStartBoosters() const { return m_startBoosters; }
    // Both are also true if the hand doesn't hold the booster.
    bool IsBoosterActivated(const Booster& booster) const;
    bool IsBoosterLocked(const Booster& booster) const;

    // ---- the fan: card 0 is on its left ----

    Vector3 PositionOfCard(int index) const;
    Vector3 OrientationOfCard(int index) const;
    void ArrangeCardsAnimated();
    void ArrangeCardsWithDelay(float delay);

protected:
    void OnStart() override;

    std::vector<int32_t> m_executionOrder; // the ids of the played cards

private:
    GamePlayer& GetPlayer() const;
    // Plays a card that was dropped on the board. If the booster has no targets now, explains that and returns the
    // card.
    void ActivateBooster(BoosterCard& card);
    // Returns a card that was dropped elsewhere to its place.
    void CancelBooster(BoosterCard& card);
    void ExecuteBooster(const std::shared_ptr<ExecutableBooster>& record, bool executedByBot = false);
    void BeginsExecutingBooster(BoosterExecutionWrapper& wrapper);
    void FinishedExecutingBooster(BoosterExecutionWrapper& wrapper);
    void OnGameStateUpdate(const GameState& state);
    int PlayNewBoosters(const Records& records, const std::vector<int32_t>& order);
    BoosterCard& FindOrAdd(const ExecutableBooster& record);
    void CorrectActivatedBoosters(const Records& records, const std::vector<int32_t>& order);

    void OnTurnStart(const Turn& turn);
    void OnTurnWillEnd(const Turn& turn);
    void OnTurnEnd(const Turn& turn);
    void RunEvents(BoosterEventType eventType);

    BoosterCard& AddCard(std::shared_ptr<ExecutableBooster> record, GamePlayer& player);
    BoosterCard* FindCard(int32_t id) const; // looks at the hand first, then at the discarded cards
    BoosterCard* FindInHand(int32_t id) const;
    BoosterCard* FindInHand(const Booster& booster) const;
    BoosterCard* FindPlayable(const Booster& booster) const; // neither played nor locked
    enum class Discarded { Skipped, Included };
    Cards GetPlayed(std::span<const int32_t> order, Discarded discarded) const;

    Sequence ArrangeCardsInitial(float delay);
    void CardActivationComplete(BoosterCard& card);
    void CardMaterializeComplete(BoosterCard& card);
    // Shows how the other player plays the card: it flies to the middle of the screen, turns over and burns.
    Sequence PlayBooosterOpponentCard(Ref<BoosterCard> card, float delay);

    Ref<BoosterCard> m_boosterCardTemplate;
    bool m_isLocalPlayer = false;
    Ref<BoosterExecutor> m_boosterExecutor;    // shared by both hands
    Ref<Transform> m_boosterCardPlayLocation;  // where the other player's cards are shown as they are played
    Ref<Transform> m_positionToAnimateCardsTo; // the hand's place on the screen; it starts outside

    Cards m_boosterCards;
    Cards m_discardedBoosterCards;
    // How many cards at the end of `m_executionOrder` still wait in the queue. While an earlier card runs, these don't
    // count as played.
    size_t m_queuedCardCount = 0;
    Records m_currentTurnActivatedBoosters; // the cards whose turn events still have to run
    int32_t m_latestBoosterId = -1;
    std::vector<Definition> m_startBoosters;
    PUBLISH(BoosterCardManager, BoosterHand, m_boosterCardTemplate, m_isLocalPlayer, m_boosterExecutor,
            m_boosterCardPlayLocation, m_positionToAnimateCardsTo)
};
