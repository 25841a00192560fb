#pragma once

#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/clock/TurnTimer.h"
#include "match/popups/Dimmer.h"
#include "match/popups/TilePicker.h"
#include "match/state/ExecutableBooster.h"
#include "matchscreen/widgets/Emote.h"
#include "matchscreen/widgets/EmotePicker.h"
#include "platform/log/Log.h"
#include "platform/objects/Random.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "tests/support/Chance.h"
#include "tests/support/MatchClient.h"
#include "tests/support/RestingState.h"
#include "tests/support/ShownTurn.h"

#include <array>
#include <ctime>
#include <deque>

// A player who touches a match at random, with two fingers. The device sleeps at times, and its connection is slow and
// breaks.
class RandomPlayer : public MatchClient {
public:
    RandomPlayer(const std::string& name, std::shared_ptr<Backend> sharedBackend, uint32_t seed)
        : MatchClient(name, std::move(sharedBackend)), m_name(name), m_chance(seed)
    {
        onOwnTurn = [] {}; // no word of the solver at once: `StepAndPlay` plays
        getDelay = [this] { return static_cast<int64_t>(m_chance.Between(0.5, 1.5) * m_latency); };
        Do([&] { Random::Seed(static_cast<int32_t>(seed)); });
    }

    // `disturbances`: how often the connection breaks in a match, on average. The device sleeps half as often.
    void Enter(double disturbances)
    {
        m_fingers = {};
        m_latency = m_chance.Happens(0.2) ? 600 : 60; // milliseconds
        m_disturbances = disturbances;
        shown.clear();
        EnterMatch();
        Do([&] {
            BoosterExecutor::Of(*flow).OnBeginExecuting.Add(this, [this](const BoosterExecutionWrapper& booster) {
                Log::Write(LogLevel::Information, "runs booster " + booster.executableBooster->m_boosterName + " of " +
                                                      (booster.executedByLocalPlayer ? "this player" : "the opponent") +
                                                      " in turn " + std::to_string(flow->GetCurrentTurn()->m_index));
            });
            flow->OnTurnWillBegin.Add(this, [this](const Turn& turn) {
                Log::Write(LogLevel::Information, "shows turn " + std::to_string(turn.m_index));
                if (turn.m_index > 0) shown.try_emplace(turn.m_index, *flow);
                m_isHasty = m_chance.Happens(0.8); // whether to submit words in this turn
            });
            // A match that a player has left may end at different moments on the two devices.
            flow->OnGameOver.Add(this, [this] {
                if (flow->IsGameOver() && !flow->GetGameState().IsAbandoned()) shown.try_emplace(EndOfMatch, *flow);
            });
        });
    }

    // Runs the game for one frame of that many seconds, and plays.
    void StepAndPlay(double frame)
    {
        m_now += frame;
        // Tells whose the next lines of the log are: both players share it.
        Log::Write(LogLevel::Information, "--- " + m_name + " " + std::to_string(m_now));
        if (m_now < m_sleepsUntil) return DeliverMessages();
        if (std::exchange(m_sleepsUntil, 0) > 0) { // wakes up: the time that it has slept is one long frame
            if (m_isToldOfSleep) Do([] { Scenes::SetPaused(false); });
            Step(m_now - m_sleepsSince);
        }
        if (IsOffline() && m_now > m_offlineUntil) GoOnline();
        if (flow && !isOver) {
            DisturbAtRandom(frame);
            if (m_now < m_sleepsUntil) return;
            Do([&] { MoveFingers(); });
        }
        DeliverMessages(); // not timed below: the servers do this work, not the device
        const std::clock_t begin = std::clock();
        Do([&] { world.Step(frame); });
        longestFrame = std::max(longestFrame, static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC);
        if (restingState && flow && !isOver && flow->GetCurrentTurn()) Do([&] { restingState->Check(*flow, m_now); });
    }

    static constexpr int EndOfMatch = 10;       // as if it were a turn: the real ones are 0 to 9
    double longestFrame = 0;                    // seconds of processor time
    std::map<int, ShownTurn> shown;             // what the device showed when each turn began, and at `EndOfMatch`
    std::unique_ptr<RestingState> restingState; // checked during the match if a test sets it

private:
    struct Finger {
        std::deque<std::pair<double, std::function<void()>>> plan; // what the finger does next, and when
        double freeAt = 0;                                         // when it can begin another gesture
    };
    using Target = std::function<std::optional<Vector3>()>; // a position, looked up only when the finger touches it

    void DisturbAtRandom(double frame)
    {
        constexpr double MatchLength = 120; // seconds, roughly
        const double perFrame = m_disturbances * frame / MatchLength;
        if (!IsOffline() && m_chance.Happens(perFrame)) {
            m_offlineUntil = m_now + (m_chance.Happens(0.5) ? m_chance.Between(0, 3) : m_chance.Between(0, 60));
            GoOffline();
        }
        if (m_chance.Happens(perFrame / 2)) {
            m_sleepsSince = m_now;
            m_sleepsUntil = m_now + (m_chance.Happens(0.5) ? m_chance.Between(0, 5) : m_chance.Between(0, 60));
            m_isToldOfSleep = m_chance.Happens(0.7);
            if (m_isToldOfSleep) Do([] { Scenes::SetPaused(true); });
        }
        if (m_chance.Happens(perFrame)) m_latency = m_chance.Happens(0.5) ? 60 : m_chance.Between(100, 4000);
    }

    void MoveFingers()
    {
        const double now = m_now;
        for (size_t i = 0; i < m_fingers.size(); ++i) {
            Finger& finger = m_fingers[i];
            while (!finger.plan.empty() && finger.plan.front().first <= now) {
                const auto action = std::move(finger.plan.front().second);
                finger.plan.pop_front();
                action();
            }
            if (finger.plan.empty() && finger.freeAt <= now && flow->GetCurrentTurn())
                StartGesture(static_cast<int>(i) + 1);
        }
    }

    void StartGesture(int finger)
    {
        const bool mayPlay = !flow->GetLocalPlayer().IsTurnFinished();
        const float timeLeft = flow->GetTurnTimer().GetCountDown();
        // The board is dimmed while a played card asks for a tile or a square.
        if (Dimmer::Instance()->IsVisible()) return m_chance.Happens(0.4) ? ChooseForCard(finger) : Pause(finger, 1.5);
        // A card at the last moment of a turn is the likeliest to make the devices disagree, so play many of them.
        if (mayPlay && timeLeft < 1.2 && m_chance.Happens(0.5)) return PlayCard(finger);
        // Only the first finger lays whole words.
        if (finger == 1 && mayPlay && m_chance.Happens(m_isHasty ? 0.4 : 0.04)) return LayWordByTouch();
        switch (m_chance.Below(mayPlay ? 12 : 24)) { // players rest more often in the opponent's turn
        case 0:
        case 1:
            return PlayCard(finger);
        case 2:
        case 3:
        case 4:
        case 5:
            return MoveTile(finger);
        case 6:
            return Tap(finger, ShuffleOrRecallButton());
        case 7:
            return SendEmoteOrTap(finger);
        case 8:
            return mayPlay && m_isHasty ? Submit(finger) : Pause(finger, 1);
        default:
            return Pause(finger, mayPlay ? 1 : 4);
        }
    }

    // ---- gestures ----

    // Lets the finger do this once all that it has planned is done, and `delay` seconds have passed.
    void Plan(int finger, double delay, std::function<void()> action)
    {
        Finger& planned = m_fingers[finger - 1];
        planned.freeAt = std::max(planned.freeAt, m_now) + delay;
        planned.plan.emplace_back(planned.freeAt, std::move(action));
    }
    void Pause(int finger, double longest) { m_fingers[finger - 1].freeAt = m_now + m_chance.Between(0.05, longest); }
    static Target At(Vector3 position)
    {
        return [position] { return position; };
    }
    static Target ShuffleOrRecallButton() { return At({-295, -585, 0}); }
    static Target SubmitButton() { return At({279, -585, 0}); }
    template <class T>
    static Target On(const T& component)
    {
        return [found = Ref<T>(const_cast<T&>(component))]() -> std::optional<Vector3> {
            if (!found) return {};
            return found->GetTransform().GetPosition();
        };
    }
    void Tap(int finger, Target target)
    {
        Plan(finger, 0.05, [=] {
            if (const auto at = target()) Touch::Tap(at->x, at->y, finger);
        });
        Plan(finger, 0.15, [] {}); // a rest before the next gesture
    }
    // Stays at the target for `hold` seconds before the finger lets go.
    void Drag(int finger, Target from, Target to, double hold)
    {
        const auto isDown = std::make_shared<bool>(false);
        Plan(finger, 0.05, [=] {
            const auto at = from();
            if (!at) return;
            Touch::Press(at->x, at->y, finger);
            *isDown = true;
        });
        for (const double pause : {0.05, hold})
            Plan(finger, pause, [=] {
                if (const auto at = to(); at && *isDown) Touch::Move(at->x, at->y, finger);
            });
        Plan(finger, 0.1, [=] {
            if (*isDown) Touch::Release(finger);
        });
    }

    Target AnySquare()
    {
        const GameBoard& board = flow->GetGameBoard();
        return On(board.GetSquare(m_chance.Below(board.Width()), m_chance.Below(board.Height())));
    }
    Target Anywhere() { return At({m_chance.Between(-375, 375), m_chance.Between(-667, 667), 0}); }

    void MoveTile(int finger)
    {
        std::vector<ActiveLetterTile*> tiles;
        flow->GetTileBag().ForEachActiveTile([&](ActiveLetterTile& tile) {
            if (tile.GetOwner().IsLocalPlayer() && !tile.IsLockedOnBoard()) tiles.push_back(&tile);
        });
        if (tiles.empty()) return Pause(finger, 1);
        const ActiveLetterTile& tile = *tiles[m_chance.Below(tiles.size())];
        const ActiveLetterTile& other = *tiles[m_chance.Below(tiles.size())];
        const double hold = m_chance.Happens(0.3) ? m_chance.Between(0, 8) : m_chance.Between(0, 0.4);
        Drag(finger, On(tile),
             m_chance.Happens(0.5)   ? AnySquare()
             : m_chance.Happens(0.8) ? On(other)
                                     : Anywhere(),
             hold);
    }
    void PlayCard(int finger)
    {
        const auto cards = BoosterCardManager::Of(flow->GetLocalPlayer()).GetNotActivatedBoosters();
        if (cards.empty()) return Pause(finger, 1);
        const Target card = On(*cards[m_chance.Below(cards.size())]);
        if (m_chance.Happens(0.1)) return Tap(finger, card);
        constexpr Vector3 Board(0, -40, 0);
        Drag(finger, card, At(Board), m_chance.Between(0, 0.5));
    }
    void Submit(int finger) { Tap(finger, SubmitButton()); }
    void SendEmoteOrTap(int finger)
    {
        if (m_chance.Happens(0.3)) return Tap(finger, Anywhere());
        EmotePicker* picker = Scenes::FindComponent<EmotePicker>();
        if (!picker) return Pause(finger, 1);
        picker->OnClick();
        const auto phrases = picker->GetObject().GetComponentsInChildren<Emote>();
        if (!phrases.empty() && m_chance.Happens(0.8)) picker->SelectEmote(*phrases[m_chance.Below(phrases.size())]);
        Pause(finger, 1);
    }

    // Answers a played card that asks for a tile or a square. Sometimes presses the button that ends the choice
    // instead.
    void ChooseForCard(int finger)
    {
        const auto offered =
            Scenes::FindComponent<TilePicker>(IncludeInactive)->GetObject().GetComponentsInChildren<ActiveLetterTile>();
        if (!offered.empty()) return Tap(finger, On(*offered[m_chance.Below(offered.size())]));
        if (m_chance.Happens(0.2))
            for (ClickableItem* item : Dimmer::Instance()->GetObject().GetComponentsInChildren<ClickableItem>())
                return Tap(finger, On(*item)); // the first is the only one
        const auto tiles = (m_chance.Happens(0.5) ? flow->GetLocalPlayer() : flow->GetOpponentPlayer())
                               .GetPlayerHand()
                               .GetAllActiveLetterTiles();
        if (tiles.empty() || m_chance.Happens(0.4)) return Tap(finger, AnySquare());
        Tap(finger, On(*tiles[m_chance.Below(tiles.size())]));
    }

    void LayWordByTouch()
    {
        Pause(1, 1); // until the solver answers
        WordSolutionFinder::Instance()->FindSolutions(
            flow->GetGameBoard(),
            [this](const std::vector<FoundSolution>& moves) {
                if (moves.empty() || !m_fingers[0].plan.empty()) return;
                const FoundSolution& move = moves[m_chance.Below(moves.size())];
                if (flow->GetGameBoard().FindPlayedTiles().size() > 0)
                    Tap(1, ShuffleOrRecallButton()); // takes the tiles back that lie in the way
                for (int i = 0; i < move.GetNumTilesToUse(); ++i) {
                    const FoundSolution::MovePair& placed = move.GetMoveAtIndex(i);
                    if (const ActiveLetterTile* tile = flow->GetTileBag().GetActiveTileWithId(placed.m_tileId))
                        Drag(1, On(*tile), On(flow->GetGameBoard().GetSquare(placed.m_x, placed.m_y)), 0);
                }
                if (m_isHasty || m_chance.Happens(0.3)) Submit(1);
            },
            flow->GetLocalPlayer().GetPlayerHand());
    }

    const std::string m_name;
    Chance m_chance;
    std::array<Finger, 2> m_fingers;
    double m_now = 0;
    double m_latency = 60;        // milliseconds
    double m_disturbances = 0;    // per match
    bool m_isHasty = true;        // submits words, instead of waiting until the time of the turn is over
    bool m_isToldOfSleep = false; // the game knows that the device sleeps: some devices don't tell it
    double m_sleepsSince = 0;
    double m_sleepsUntil = 0;
    double m_offlineUntil = 0;
};
