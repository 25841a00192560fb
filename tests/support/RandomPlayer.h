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
#include "tests/support/ShownAtRest.h"
#include "tests/support/ShownTurn.h"

#include <array>
#include <ctime>
#include <deque>

// A player who touches whatever there is, with two fingers, at a device that sleeps and on a line that is slow and
// breaks.
class RandomPlayer : public MatchClient {
public:
    RandomPlayer(const std::string& name, std::shared_ptr<Backend> joined, uint32_t seed)
        : MatchClient(name, std::move(joined)), m_name(name), m_chance(seed)
    {
        onOwnTurn = [] {};
        getDelay = [this] { return static_cast<int64_t>(m_chance.Between(0.5, 1.5) * m_latency); };
        Do([&] { Random::Seed(static_cast<int32_t>(seed)); });
    }

    // `disturbances`: how often lines break and devices sleep in a match.
    void Enter(double disturbances)
    {
        m_fingers = {};
        m_latency = m_chance.Happens(0.2) ? 600 : 60;
        m_disturbances = disturbances;
        shown.clear();
        EnterMatch();
        Do([&] {
            BoosterExecutor::Of(*flow).BeginsExecutingBooster.Add(this, [this](const BoosterExecutionWrapper& booster) {
                Log::Write(LogLevel::Information,
                           "runs " + booster.executableBooster->m_boosterName + " of " +
                               (booster.executedByLocalPlayer ? "its own player" : "the other player") + " in turn " +
                               std::to_string(flow->GetCurrentTurn()->m_index));
            });
            flow->OnTurnWillBegin.Add(this, [this](const Turn& turn) {
                Log::Write(LogLevel::Information, "shows turn " + std::to_string(turn.m_index));
                if (turn.m_index > 0) shown.try_emplace(turn.m_index, *flow);
                m_isHasty = m_chance.Happens(0.8);
            });
            flow->OnGameOver.Add(this, [this] {
                if (flow->IsGameOver() && !flow->GetGameState().IsAbandoned()) shown.try_emplace(LastTurn, *flow);
            });
        });
    }

    void StepAndPlay(double frame)
    {
        m_now += frame;
        Log::Write(LogLevel::Information, "--- " + m_name + " " + std::to_string(m_now)); // whose lines follow
        if (m_now < m_sleepsUntil) return CarryMessages();
        if (std::exchange(m_sleepsUntil, 0) > 0) {
            if (m_hearsOfSleep) Do([] { Scenes::SetPaused(false); });
            Step(m_now - m_fellAsleep);
        }
        if (IsOffline() && m_now > m_offlineUntil) GoOnline();
        if (flow && !isOver) {
            DisturbAtRandom(frame);
            if (m_now < m_sleepsUntil) return;
            Do([&] { Touches(); });
        }
        CarryMessages(); // the servers' work, for which no frame of a device waits
        const std::clock_t begin = std::clock();
        Do([&] { world.Step(frame); });
        longestFrame = std::max(longestFrame, static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC);
        if (watch && flow && !isOver && flow->GetCurrentTurn()) Do([&] { watch->Look(*flow, m_now); });
    }
    bool IsAway() const { return m_now < m_sleepsUntil || IsOffline(); }

    static constexpr int LastTurn = 10;
    double longestFrame = 0;            // seconds of processor time
    std::map<int, ShownTurn> shown;     // when the next one began, and after the last
    std::unique_ptr<ShownAtRest> watch; // if somebody wants to know

private:
    struct Finger {
        std::deque<std::pair<double, std::function<void()>>> plan; // what it does next, and when
        double freeAt = 0;
    };
    using Place = std::function<std::optional<Vector3>()>; // looked up when the finger gets there

    void DisturbAtRandom(double frame)
    {
        constexpr double MatchLength = 120;
        const double perFrame = m_disturbances * frame / MatchLength;
        if (!IsOffline() && m_chance.Happens(perFrame)) {
            m_offlineUntil = m_now + (m_chance.Happens(0.5) ? m_chance.Between(0, 3) : m_chance.Between(0, 60));
            GoOffline();
        }
        if (m_chance.Happens(perFrame / 2)) {
            m_fellAsleep = m_now;
            m_sleepsUntil = m_now + (m_chance.Happens(0.5) ? m_chance.Between(0, 5) : m_chance.Between(0, 60));
            m_hearsOfSleep = m_chance.Happens(0.7);
            if (m_hearsOfSleep) Do([] { Scenes::SetPaused(true); });
        }
        if (m_chance.Happens(perFrame)) m_latency = m_chance.Happens(0.5) ? 60 : m_chance.Between(100, 4000);
    }

    void Touches()
    {
        const double now = m_now;
        for (size_t i = 0; i < m_fingers.size(); ++i) {
            Finger& finger = m_fingers[i];
            while (!finger.plan.empty() && finger.plan.front().first <= now) {
                const auto action = std::move(finger.plan.front().second);
                finger.plan.pop_front();
                action();
            }
            if (finger.plan.empty() && finger.freeAt <= now && flow->GetCurrentTurn()) Decide(static_cast<int>(i) + 1);
        }
    }

    void Decide(int finger)
    {
        const bool mayPlay = !flow->GetLocalPlayer().IsTurnFinished();
        const float timeLeft = flow->GetTurnTimer().GetCountDown();
        if (Dimmer::Instance()->IsVisible()) return m_chance.Happens(0.4) ? Choose(finger) : Rest(finger, 1.5);
        // Cards in the last moment, when the time is over or a word is on its way, are where devices may part.
        if (mayPlay && timeLeft < 1.2 && m_chance.Happens(0.5)) return PlayCard(finger);
        if (finger == 1 && mayPlay && m_chance.Happens(m_isHasty ? 0.4 : 0.04)) return LayWordByTouch();
        switch (m_chance.Below(mayPlay ? 12 : 24)) {
        case 0:
        case 1:
            return PlayCard(finger);
        case 2:
        case 3:
        case 4:
        case 5:
            return MoveTile(finger);
        case 6:
            return Tap(finger, At({-295, -585, 0})); // shuffles, or takes the word back
        case 7:
            return SayOrTap(finger);
        case 8:
            return mayPlay && m_isHasty ? Submit(finger) : Rest(finger, 1);
        default:
            return Rest(finger, mayPlay ? 1 : 4);
        }
    }

    // ---- gestures ----

    void Plan(int finger, double delay, std::function<void()> action)
    {
        Finger& planned = m_fingers[finger - 1];
        planned.freeAt = std::max(planned.freeAt, m_now) + delay;
        planned.plan.emplace_back(planned.freeAt, std::move(action));
    }
    void Rest(int finger, double most) { m_fingers[finger - 1].freeAt = m_now + m_chance.Between(0.05, most); }
    static Place At(Vector3 place)
    {
        return [place] { return place; };
    }
    template <class T>
    static Place On(const T& component)
    {
        return [found = Ref<T>(const_cast<T&>(component))]() -> std::optional<Vector3> {
            if (!found) return {};
            return found->GetTransform().GetPosition();
        };
    }
    void Tap(int finger, Place place)
    {
        Plan(finger, 0.05, [=] {
            if (const auto at = place()) Touch::Tap(at->x, at->y, finger);
        });
        Plan(finger, 0.15, [] {});
    }
    void Drag(int finger, Place from, Place to, double hold)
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

    Place AnySquare()
    {
        const GameBoard& board = flow->GetGameBoard();
        return On(board.GetSquare(m_chance.Below(board.Width()), m_chance.Below(board.Height())));
    }
    Place Anywhere() { return At({m_chance.Between(-375, 375), m_chance.Between(-667, 667), 0}); }

    void MoveTile(int finger)
    {
        std::vector<ActiveLetterTile*> tiles;
        flow->GetTileBag().ForEachActiveTile([&](ActiveLetterTile& tile) {
            if (tile.GetOwner().IsLocalPlayer() && !tile.IsLockedOnBoard()) tiles.push_back(&tile);
        });
        if (tiles.empty()) return Rest(finger, 1);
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
        if (cards.empty()) return Rest(finger, 1);
        const Place card = On(*cards[m_chance.Below(cards.size())]);
        if (m_chance.Happens(0.1)) return Tap(finger, card);
        Drag(finger, card, At({0, -40, 0}), m_chance.Between(0, 0.5));
    }
    void Submit(int finger) { Tap(finger, At({279, -585, 0})); }
    void SayOrTap(int finger)
    {
        if (m_chance.Happens(0.3)) return Tap(finger, Anywhere());
        EmotePicker* picker = Scenes::FindComponent<EmotePicker>();
        if (!picker) return Rest(finger, 1);
        picker->OnClick();
        const auto phrases = picker->GetObject().GetComponentsInChildren<Emote>();
        if (!phrases.empty() && m_chance.Happens(0.8)) picker->SelectEmote(*phrases[m_chance.Below(phrases.size())]);
        Rest(finger, 1);
    }

    // For a card that asks for something.
    void Choose(int finger)
    {
        const auto offered =
            Scenes::FindComponent<TilePicker>(IncludeInactive)->GetObject().GetComponentsInChildren<ActiveLetterTile>();
        if (!offered.empty()) return Tap(finger, On(*offered[m_chance.Below(offered.size())]));
        if (m_chance.Happens(0.2))
            for (ClickableItem* item : Dimmer::Instance()->GetObject().GetComponentsInChildren<ClickableItem>())
                return Tap(finger, On(*item));
        const auto tiles = (m_chance.Happens(0.5) ? flow->GetLocalPlayer() : flow->GetOpponentPlayer())
                               .GetPlayerHand()
                               .GetAllActiveLetterTiles();
        if (tiles.empty() || m_chance.Happens(0.4)) return Tap(finger, AnySquare());
        Tap(finger, On(*tiles[m_chance.Below(tiles.size())]));
    }

    void LayWordByTouch()
    {
        Rest(1, 1);
        WordSolutionFinder::Instance()->FindSolutions(
            flow->GetGameBoard(),
            [this](const std::vector<FoundSolution>& moves) {
                if (moves.empty() || !m_fingers[0].plan.empty()) return;
                const FoundSolution& move = moves[m_chance.Below(moves.size())];
                if (flow->GetGameBoard().FindPlayedTiles().size() > 0) Tap(1, At({-295, -585, 0}));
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
    double m_latency = 60;
    double m_disturbances = 0;
    bool m_isHasty = true; // doesn't wait for the end of the time
    bool m_hearsOfSleep = false;
    double m_fellAsleep = 0;
    double m_sleepsUntil = 0;
    double m_offlineUntil = 0;
};
