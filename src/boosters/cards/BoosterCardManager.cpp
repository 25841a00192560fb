#include "boosters/cards/BoosterCardManager.h"

#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardEffects.h"
#include "boosters/modifiers/TimerTurnModifier.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/FeedbackMessage.h"
#include "match/state/ExecutableBooster.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/schema/match_generated.h"
#include "services/RtpHost.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/boosters/Booster.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/MatchFigures.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/texts/LanguageProvider.h"

#include <algorithm>
#include <limits>

REGISTER_COMPONENT(BoosterCardManager)

namespace {

constexpr float NoDelay = 0;

// Returns the seed of a booster's run. With the same seed, the run is the same on both devices. Also reseeds the
// world's `Random`.
int32_t MakeRandomSeed()
{
    // The milliseconds of the current second are random enough.
    Random::Seed(static_cast<int32_t>((Time::UtcNow() + Time::LocalOffset()) % 1000));
    return Random::Range(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());
}

// Whether the booster does something at the beginning or end of turns. Each time it does, its card is added to the
// execution order again.
bool HasTurnEvents(const Booster& booster)
{
    return std::ranges::any_of(booster.boosterEvents,
                               [](const auto& event) { return event.eventType != BoosterEventType::OnActivete; });
}

// Whether the card here and the other device's record with the same id are the same booster.
bool IsSameBooster(const BoosterCard& card, const ExecutableBooster& record)
{
    return card.GetBooster()->boosterInternalName == record.m_boosterName;
}

std::shared_ptr<ExecutableBooster> FindRecord(const BoosterCardManager::Records& records, int32_t id)
{
    const auto found = std::ranges::find(records, id, [](const auto& record) { return record->m_id; });
    return found == records.end() ? nullptr : *found;
}

// Returns how many new cards the played cards have drawn. `order` has the ids of the played cards.
size_t CountDrawnCards(const BoosterCardManager::Records& records, const std::vector<int32_t>& order)
{
    size_t count = 0;
    for (const int32_t id : order)
        if (const auto record = FindRecord(records, id))
            for (const BoosterEvent& event : record->GetBooster()->boosterEvents)
                for (const BoosterStage& stage : event.eventStages)
                    for (const BoosterAction& action : stage.actions)
                        if (action.actionType == BoosterActionType::DrawRandomBooster)
                            count += std::max(action.amount, 0);
    return count;
}

} // namespace

BoosterCardManager& BoosterCardManager::Of(const GamePlayer& player)
{
    return static_cast<BoosterCardManager&>(*player.GetBoosterHand());
}

void BoosterCardManager::OnStart()
{
    GameFlow& match = *GameFlow::Instance();
    match.OnTurnBegin.Add(this, &BoosterCardManager::OnTurnStart);
    match.OnTurnWillEnd.Add(this, &BoosterCardManager::OnTurnWillEnd);
    match.OnTurnEnd.Add(this, &BoosterCardManager::OnTurnEnd);

    const GameState& state = match.GetGameState();
    // If this device joins late, the cards played so far are not run again: the board already shows what they have
    // done. But if the opponent is player 1, who has the first turn, the cards of that turn are run again: no state
    // tells which clocks and cards they have changed.
    const bool replaysCards = !m_isLocalPlayer && !state.IsPlayer1LocalPlayer() && state.m_currentTurnIndex <= 1;
    const bool isPlayer1 = state.IsPlayer1LocalPlayer() == m_isLocalPlayer; // whether this is the hand of player 1
    const std::vector<int32_t>& order = isPlayer1 ? state.m_boosterExecutionOrder1 : state.m_boosterExecutionOrder2;
    Records records = m_isLocalPlayer ? state.GetLocalPlayerBooster() : state.GetOpponentPlayerBooster();
    std::ranges::sort(records, {}, &ExecutableBooster::m_id); // as dealt; the state lists discarded cards last
    if (replaysCards) {
        const size_t drawn = std::min(CountDrawnCards(records, order), records.size()); // the replay draws them again
        records.resize(records.size() - drawn); // drawn cards have the highest ids
    } else {
        m_executionOrder = order;
    }
    const bool withoutCards =
        match.IsGameAgainstAI() && AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetDontCreateBoosters();
    for (const auto& record : records) {
        const auto own = std::make_shared<ExecutableBooster>(*record); // the record in the state must not change
        if (replaysCards) own->m_activated = false;
        if (!withoutCards) {
            m_latestBoosterId = own->m_id;
            AddCard(own, GetPlayer());
        }
        m_startBoosters.push_back(own->GetBooster());
    }
    constexpr float ArrivalDelay = 4.5f; // seconds until the hand moves onto the screen
    StartSequence(ArrangeCardsInitial(ArrivalDelay));

    m_boosterExecutor->OnBeginExecuting.Add(this, &BoosterCardManager::BeginsExecutingBooster);
    // Each device sends the cards of its own player, and receives those of the opponent.
    if (m_isLocalPlayer)
        m_boosterExecutor->FinishedExecutingBoosterSteps.Add(this, &BoosterCardManager::FinishedExecutingBooster);
    else
        match.GetRoomConnection().AddStateListener(GameState::GetGameStateId(), this,
                                                   &BoosterCardManager::OnGameStateUpdate);
}

GamePlayer& BoosterCardManager::GetPlayer() const
{
    const GameFlow& match = *GameFlow::Instance();
    return m_isLocalPlayer ? match.GetLocalPlayer() : match.GetOpponentPlayer();
}

// ---- the player of this device plays a card ----

void BoosterCardManager::ActivateBooster(BoosterCard& card)
{
    const std::shared_ptr<ExecutableBooster> record = card.GetExecutableBooster();
    const Definition booster = card.GetBooster();
    if (!m_boosterExecutor->CanBoosterBeExecuted(record)) {
        const std::string reason = booster->ErrorLocalisationKey();
        FeedbackMessage::Instance()->ShowFeedbackMessage(
            LanguageProvider::NamedTextKeyExists(reason) ? reason : "feedback.tries_execute_booster",
            FeedbackMessage::FeedbackType::Error, FeedbackMessage::MessagePosition::Middle);
        card.SetBoosterNotActivated();
        ArrangeCardsAnimated();
        Audio::Post("BOOSTER_RETURN_TO_HAND", &card.GetObject());
        return;
    }
    Preferences::Current().Set("feedback.drag_booster", int64_t{1}); // the player knows how to play a card
    card.PlayActivationEffect(NoDelay);
    constexpr int32_t NoSeed = -1; // a card that is played again keeps its seed
    if (record->m_seed == NoSeed) record->m_seed = MakeRandomSeed();
    record->m_activated = true;
    ExecuteBooster(record);
    OnBoosterWasActivated(*booster); // an event
}

// Returns a card that wasn't dropped on the board to its place.
void BoosterCardManager::CancelBooster(BoosterCard& card)
{
    if (std::ranges::find(m_boosterCards, &card) != m_boosterCards.end()) ArrangeCardsAnimated();
}

void BoosterCardManager::ExecuteBooster(const std::shared_ptr<ExecutableBooster>& record, bool executedByBot)
{
    m_currentTurnActivatedBoosters.push_back(record);
    m_boosterExecutor->ExecuteBooster(record, BoosterEventType::OnActivete, m_isLocalPlayer, executedByBot);
}

// Marks a card from the room's state as played, if `PlayNewBoosters` couldn't yet: an earlier card in the queue first
// had to create this card, or to make it playable again. If the card still can't be played, its run is aborted.
void BoosterCardManager::BeginsExecutingBooster(BoosterExecutionWrapper& wrapper)
{
    const auto& record = wrapper.executableBooster;
    if (wrapper.executedByLocalPlayer != m_isLocalPlayer || m_queuedCardCount == 0 ||
        wrapper.boosterEvent->eventType != BoosterEventType::OnActivete)
        return;
    --m_queuedCardCount; // counts the cards from the room's state that still wait
    BoosterCard* card = FindCard(record->m_id);
    if (card && card->GetExecutableBooster() == record) return; // marked already
    if (!card || card->IsActivated() || !IsSameBooster(*card, *record)) {
        wrapper.stage = BoosterRunStage::Aborted;
        return;
    }
    card->SetExecutableBooster(record);
    card->SetBoosterAsActivated();
    if (!m_isLocalPlayer) StartSequence(PlayBooosterOpponentCard(card, NoDelay));
}

// Called after the runs of both players. Records the local player's card as played, and sends it to the other device.
void BoosterCardManager::FinishedExecutingBooster(BoosterExecutionWrapper& wrapper)
{
    if (!wrapper.executedByLocalPlayer) return;
    ExecutableBooster& played = *wrapper.executableBooster;
    if (wrapper.IsAborted()) {
        std::erase(m_currentTurnActivatedBoosters, wrapper.executableBooster);
        if (BoosterCard* card = FindCard(played.m_id)) card->SetBoosterNotActivated();
        return;
    }
    played.m_activated = true;
    if (const auto record = GetExecutableBoosterWithId(played.m_id)) { // the card's record, which may be another object
        record->m_activated = true;
        record->m_seed = played.m_seed;
        record->m_targets = played.m_targets;
    }
    m_executionOrder.push_back(played.m_id);

    GameFlow& match = *GameFlow::Instance();
    match.GetGameState().SendActivatedBoosterState(GetPlayer().GetUserId());

    const Booster& booster = *played.GetBooster();
    const bool isFromCollection = !played.m_parentBooster; // not created by another card
    // In a tournament, cards beyond the start set are used up.
    if (isFromCollection && OstrelRTP::RtpHost::IsTournamentMatch()) TournamentMethods::SetBoosterAsConsumed(booster);
    UserMethods::PlayerState().UsedBooster(booster);
    AnalyticsManager::TrackPlayedBooster(match.GetFigures(), booster);
}

// ---- turn events of the played cards ----

void BoosterCardManager::OnTurnStart(const Turn&)
{
    RunEvents(BoosterEventType::OnTurnStart); // only of cards that were played since the last turn ended
    m_currentTurnActivatedBoosters.clear();
}

void BoosterCardManager::OnTurnWillEnd(const Turn&) { RunEvents(BoosterEventType::OnTurnWillEnd); }

void BoosterCardManager::OnTurnEnd(const Turn&)
{
    RunEvents(BoosterEventType::OnTurnEnd);
    m_currentTurnActivatedBoosters.clear();
}

void BoosterCardManager::RunEvents(BoosterEventType eventType)
{
    // `executedByBot` is false also for a bot's cards: they keep the targets that were chosen before. The list is
    // copied, in case a run changes it.
    for (const auto& record : Records(m_currentTurnActivatedBoosters))
        m_boosterExecutor->ExecuteBooster(record, eventType, m_isLocalPlayer, /*executedByBot=*/false);
}

// ---- states from the room ----

void BoosterCardManager::OnGameStateUpdate(const GameState& state)
{
    if (state.m_action != GameActionProto::ActivatedBooster || state.m_sender != GetPlayer().GetUserId()) return;
    // `GameFlow` plays the cards once their turn has begun here.
    if (!GameFlow::Instance()->HasBegun(state.m_currentTurnIndex)) return;
    const bool isPlayer1 = state.IsPlayer1(GetPlayer().GetUserId());
    const std::vector<int32_t>& order = isPlayer1 ? state.m_boosterExecutionOrder1 : state.m_boosterExecutionOrder2;
    // After an interruption the room sends its state again. Don't correct anything while cards still wait here: the
    // state already contains what they will do.
    if (order == m_executionOrder && !m_boosterExecutor->HaveBoostersActed()) return;
    VerifyBoosterState(isPlayer1 ? state.m_player1Boosters : state.m_player2Boosters, order);
}

// Plays the cards that this device hasn't played yet. If there are none, corrects which cards count as played.
void BoosterCardManager::VerifyBoosterState(const Records& records, const std::vector<int32_t>& order)
{
    if (PlayNewBoosters(records, order) == 0) CorrectActivatedBoosters(records, order);
}

// Plays the cards that `order` contains beyond those known here, and returns their number. A card that has become
// playable again may be in `order` more than once.
int BoosterCardManager::PlayNewBoosters(const Records& records, const std::vector<int32_t>& order)
{
    constexpr float SecondsPerCard = 2;            // so that several cards fly in one after the other
    std::vector<int32_t> known = m_executionOrder; // loses each card that is found in `order`
    Records toPlay;
    for (auto id = order.begin(); id != order.end(); ++id) {
        const auto earlier = std::ranges::find(known, *id);
        if (earlier != known.end()) {
            known.erase(earlier);
            continue;
        }
        const auto received = FindRecord(records, *id);
        if (!received) continue;
        const auto record = std::make_shared<ExecutableBooster>(*received); // the run may change its own copy
        BoosterCard* card = FindCard(*id);
        if (card && !IsSameBooster(*card, *record)) continue;
        if (card && !card->IsActivated()) {
            card->SetExecutableBooster(record);
            card->SetBoosterAsActivated();
            if (m_isLocalPlayer)
                card->PlayActivationEffect(NoDelay);
            else
                StartSequence(PlayBooosterOpponentCard(card, SecondsPerCard * static_cast<float>(toPlay.size())));
        } else if (card) {
            // An id that `order` repeats stands for a card that was played again, or for a turn event of the card.
            const bool isPlayedAgain = std::find(order.begin(), id, *id) != id && !HasTurnEvents(*card->GetBooster());
            if (!isPlayedAgain) continue;
        }
        toPlay.push_back(record);
    }
    m_executionOrder = order;
    m_queuedCardCount += toPlay.size();
    for (const auto& record : toPlay)
        ExecuteBooster(record);
    return static_cast<int>(toPlay.size());
}

// Marks the cards as played or playable, as the room's state has them, without running any booster.
void BoosterCardManager::CorrectActivatedBoosters(const Records& records, const std::vector<int32_t>& order)
{
    const SceneObject& timer = GameFlow::Instance()->GetTurnTimer().GetObject();
    for (const Ref<BoosterCard>& card : m_boosterCards) {
        const auto record = FindRecord(records, card->GetExecutableBooster()->m_id);
        const bool wasPlayed = record && record->m_activated && !order.empty();
        if (card->IsActivated() && !wasPlayed) {
            card->SetBoosterNotActivated();
            for (TimerTurnModifier* change : timer.GetComponents<TimerTurnModifier>())
                change->RemoveChangeBy(*card->GetExecutableBooster());
        }
        if (!card->IsActivated() && wasPlayed) {
            card->SetBoosterAsActivated();
            card->FlipFace(/*faceDown=*/m_isLocalPlayer, /*duration=*/0.4f);
        }
    }
}

// Corrects, by the room's records, which cards the hand holds, and which are discarded or locked.
void BoosterCardManager::VerifyCards(const Records& records)
{
    if (records.empty() || GetHandOfExecutableBoosters().empty()) return; // a match without cards
    const int32_t turn = GameFlow::Instance()->GetCurrentTurn()->m_index;
    const Cards arranged = m_boosterCards;
    Cards hand, discarded;
    for (const auto& record : records) {
        if (FindRecord(records, record->m_id) != record) continue; // ignore a second card with the same id
        BoosterCard& card = FindOrAdd(*record);
        ExecutableBooster& own = *card.GetExecutableBooster();
        if (record->m_isDiscarded && card.GetObject().IsActive()) card.DiscardBooster();
        own.m_isDiscarded = record->m_isDiscarded;
        (own.m_isDiscarded ? discarded : hand).emplace_back(card);
        // The turns until which the card is locked here, and should be; 0 if it isn't locked.
        const int32_t lockedUntil = card.IsLocked() ? own.m_lockedUntil : 0;
        const int32_t correctLock = record->m_lockedUntil > turn ? record->m_lockedUntil : 0;
        if (lockedUntil == correctLock) continue;
        Debug::LogWarning("Card was locked or free by mistake");
        own.m_lockedUntil = 0;
        card.LockBooster(false);
        if (record->m_lockedUntil <= turn) continue;
        card.LockUntil(record->m_lockedUntil);
        card.ActivateBoosterModifier(); // shows the padlock
    }
    for (const Ref<BoosterCard>& card : m_boosterCards) {
        if (std::ranges::find(hand, card) != hand.end() || std::ranges::find(discarded, card) != discarded.end())
            continue;
        if (!card->GetExecutableBooster()->m_parentBooster) {
            hand.push_back(card); // brought by the player: no other device can take it away
            continue;
        }
        Debug::LogWarning("Card was in hand but should not be");
        card->GetObject().Destroy();
    }
    const bool isUnchanged = hand == arranged;
    m_boosterCards = std::move(hand);
    m_discardedBoosterCards = std::move(discarded);
    m_latestBoosterId = std::ranges::max(records, {}, &ExecutableBooster::m_id)->m_id;
    if (!isUnchanged) ArrangeCardsAnimated();
}

// Returns the record's card. If it is missing here, or was discarded on this device alone, a new one is added.
BoosterCard& BoosterCardManager::FindOrAdd(const ExecutableBooster& record)
{
    BoosterCard* card = FindCard(record.m_id);
    if (card && (record.m_isDiscarded || FindInHand(record.m_id))) return *card;
    Debug::LogWarning("Card was not in hand but should be");
    if (card) {
        std::erase(m_discardedBoosterCards, card);
        card->GetObject().Destroy();
    }
    BoosterCard& added = AddCard(std::make_shared<ExecutableBooster>(record), GetPlayer());
    if (record.m_isDiscarded) added.GetObject().SetActive(false);
    return added;
}

// ---- a bot's cards ----

BoosterCard* BoosterCardManager::FindPlayable(const Booster& booster) const
{
    const auto found = std::ranges::find_if(m_boosterCards, [&](const auto& card) {
        return *card->GetBooster() == booster && !card->IsActivated() && !card->IsLocked();
    });
    return found == m_boosterCards.end() ? nullptr : found->Get();
}

bool BoosterCardManager::CanBotActivateBooster(const Booster& booster) const
{
    const BoosterCard* card = FindPlayable(booster);
    return card && m_boosterExecutor->CanBoosterBeExecuted(card->GetExecutableBooster());
}

void BoosterCardManager::BotActivatedBooster(const Booster& booster)
{
    BoosterCard* card = FindPlayable(booster);
    if (!card) return;
    const std::shared_ptr<ExecutableBooster> record = card->GetExecutableBooster();
    record->m_seed = MakeRandomSeed();
    record->m_activated = true;
    m_executionOrder.push_back(record->m_id);
    card->SetBoosterAsActivated();
    StartSequence(PlayBooosterOpponentCard(card, NoDelay));
    ExecuteBooster(record, /*executedByBot=*/true);
}

// ---- creating and discarding cards ----

BoosterCard& BoosterCardManager::AddCard(std::shared_ptr<ExecutableBooster> record, GamePlayer& player)
{
    BoosterCard& card = SceneObject::Instantiate(*m_boosterCardTemplate, &GetObject());
    card.SetUp(std::move(record), player);
    card.BoosterActivated.Add(this, &BoosterCardManager::ActivateBooster);
    card.BoosterCanceled.Add(this, &BoosterCardManager::CancelBooster);
    card.GetCardEffect().BoosterActivationComplete.Add(this, &BoosterCardManager::CardActivationComplete);
    m_boosterCards.emplace_back(card);
    return card;
}

BoosterCard& BoosterCardManager::CreateBooster(const Definition& booster, const Definition& parent, GamePlayer* player)
{
    auto record = std::make_shared<ExecutableBooster>();
    record->m_id = GetBoosterId(); // the next free id
    record->m_boosterName = booster->boosterInternalName;
    record->m_parentBooster = parent;
    record->SetBooster(std::make_shared<Booster>(*booster));
    return AddCard(std::move(record), player ? *player : GetPlayer());
}

BoosterCard& BoosterCardManager::MaterializeBooster(const Definition& booster, const Definition& parent,
                                                    GamePlayer* player)
{
    BoosterCard& card = CreateBooster(booster, parent, player);
    card.GetCardEffect().BoosterMaterializedComplete.Add(this, &BoosterCardManager::CardMaterializeComplete);
    card.GetObject().SetActive(false); // until an effect shows the card
    return card;
}

// Only takes the card out of the hand: an effect removes it from the screen.
void BoosterCardManager::DestroyBoosterInHand(BoosterCard& card)
{
    card.GetExecutableBooster()->m_isDiscarded = true;
    std::erase(m_boosterCards, &card);
    m_discardedBoosterCards.emplace_back(card);
}

// ---- queries ----

BoosterCardManager::Records BoosterCardManager::GetHandOfExecutableBoosters() const
{
    Records records;
    for (const Cards* cards : {&m_boosterCards, &m_discardedBoosterCards})
        for (const Ref<BoosterCard>& card : *cards)
            records.push_back(card->GetExecutableBooster());
    return records;
}

BoosterCard* BoosterCardManager::FindInHand(int32_t id) const
{
    const auto found =
        std::ranges::find(m_boosterCards, id, [](const auto& card) { return card->GetExecutableBooster()->m_id; });
    return found == m_boosterCards.end() ? nullptr : found->Get();
}

// Prefers the hand, unlike `GetBoosterCardWithId`, which prefers the discarded cards.
BoosterCard* BoosterCardManager::FindCard(int32_t id) const
{
    BoosterCard* card = FindInHand(id);
    return card ? card : GetBoosterCardWithId(id);
}

BoosterCard* BoosterCardManager::FindInHand(const Booster& booster) const
{
    const auto found =
        std::ranges::find_if(m_boosterCards, [&](const auto& card) { return *card->GetBooster() == booster; });
    return found == m_boosterCards.end() ? nullptr : found->Get();
}

BoosterCard* BoosterCardManager::GetBoosterCardWithId(int32_t id) const
{
    for (const Ref<BoosterCard>& card : m_discardedBoosterCards)
        if (card->GetExecutableBooster()->m_id == id) return card.Get();
    return FindInHand(id);
}

std::shared_ptr<ExecutableBooster> BoosterCardManager::GetExecutableBoosterWithId(int32_t id) const
{
    return FindRecord(GetHandOfExecutableBoosters(), id);
}

BoosterCardManager::Cards BoosterCardManager::GetPlayed(std::span<const int32_t> order, Discarded discarded) const
{
    Cards played;
    for (const int32_t id : order) {
        BoosterCard* card = discarded == Discarded::Included ? FindCard(id) : FindInHand(id);
        if (card && card->IsActivated()) played.emplace_back(card);
    }
    return played;
}

BoosterCardManager::Cards BoosterCardManager::GetActivatedBoosters() const
{
    return GetPlayed(m_executionOrder, Discarded::Skipped);
}

BoosterCardManager::Cards BoosterCardManager::GetAllActivatedBoosters() const
{
    return GetPlayed(m_executionOrder, Discarded::Included);
}

BoosterCardManager::Cards BoosterCardManager::GetBoostersPlayedSoFar() const
{
    const size_t count = m_executionOrder.size() - std::min(m_executionOrder.size(), m_queuedCardCount);
    return GetPlayed(std::span(m_executionOrder).first(count), Discarded::Included);
}

BoosterCardManager::Cards BoosterCardManager::GetNotActivatedBoosters() const
{
    Cards cards = m_boosterCards;
    std::erase_if(cards, [](const auto& card) { return card->IsActivated(); });
    return cards;
}

// Like `IsBoosterLocked`, also true if the hand doesn't hold the booster.
bool BoosterCardManager::IsBoosterActivated(const Booster& booster) const
{
    return std::ranges::none_of(
        m_boosterCards, [&](const auto& card) { return *card->GetBooster() == booster && !card->IsActivated(); });
}

bool BoosterCardManager::IsBoosterLocked(const Booster& booster) const
{
    const BoosterCard* card = FindInHand(booster);
    return !card || card->IsLocked();
}
