#pragma once

#include "services/boosters/BoosterLoader.h"
#include "tests/support/ImpossibleMessages.h"
#include "tests/support/RandomPlayer.h"

#include <array>
#include <string>
#include <vector>

// Plays whole matches between two `RandomPlayer`s, and compares what their devices show.
class RandomMatches {
public:
    explicit RandomMatches(uint32_t seed)
        : m_chance(seed),
          m_impossibleMessages(seed),
          m_servers({.randomSeed = seed}),
          ann("ann", StartBackend(m_servers), seed + 1),
          bob("bob", ann.backend, seed + 2)
    {
    }

    // Plays a match, and returns the faults: the turns after which the devices differed, or that the match didn't end.
    // `disturbances`: see `RandomPlayer::Enter`. `impossibleShare`: the share of the room's states, 0 … 1, that come
    // with an impossible one. If it isn't 0, what the devices show isn't compared.
    std::vector<std::string> Play(double disturbances, double impossibleShare = 0)
    {
        std::vector<std::string> faults;
        for (RandomPlayer* player : {&ann, &bob}) {
            player->isOver = false;
            player->makeImpossible = {};
            player->FindOpponent(ChooseCards());
        }
        if (!RunUntil([&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; },
                      60))
            return {"the players haven't been connected to a room"};
        for (RandomPlayer* player : {&ann, &bob}) {
            player->Enter(disturbances);
            if (impossibleShare > 0)
                player->makeImpossible = [&](const auto& original) {
                    return m_impossibleMessages.MakeFrom(original, impossibleShare);
                };
            // Sometimes the other player enters the match later.
            if (m_chance.Happens(disturbances / 4)) Run(m_chance.Between(0, 10));
        }
        constexpr double LongestMatch = 1500; // seconds, with all interruptions
        if (!RunUntil([&] { return ann.isOver && bob.isOver; }, LongestMatch)) faults.push_back("the match never ends");
        Run(2);
        for (RandomPlayer* player : {&ann, &bob})
            player->makeImpossible = {};
        if (impossibleShare > 0) return faults;

        for (auto& [turn, annsTurn] : ann.shown) {
            const auto bobsTurn = bob.shown.find(turn);
            if (bobsTurn == bob.shown.end()) continue; // one device may skip turns while it sleeps or is offline
            ++turns;
            std::string differences;
            for (int kind = 0; kind < ShownTurn::KindCount; ++kind) {
                const std::string anns = annsTurn.texts[kind].str(), bobs = bobsTurn->second.texts[kind].str();
                if (anns == bobs) continue;
                ++differing[kind];
                differences += std::string(" ") + ShownTurn::Names[kind] + "\n  ann:" + anns + "\n  bob:" + bobs + "\n";
            }
            if (!differences.empty()) faults.push_back("after turn " + std::to_string(turn) + ":" + differences);
        }
        return faults;
    }

    // Plays a match, and returns how tiles and cards differed from their resting state after boosters.
    std::set<std::string> PlayAndFindDisplaced(double disturbances = 0)
    {
        for (RandomPlayer* player : {&ann, &bob})
            player->restingState = std::make_unique<RestingState>();
        Play(disturbances);
        std::set<std::string> faults = std::move(ann.restingState->faults);
        faults.merge(bob.restingState->faults);
        return faults;
    }

    int turns = 0;                                     // that both devices have shown
    std::array<int, ShownTurn::KindCount> differing{}; // in how many of these turns each kind differed

private:
    static std::shared_ptr<Backend> StartBackend(World& servers)
    {
        const World::Scope scope(servers);
        return LocalPeers::Current().GetBackend(); // `Current` makes the servers of this world
    }
    // Returns the names of random cards: one more than a match allows, which the room has to leave out.
    std::string ChooseCards()
    {
        constexpr int Count = 4;
        const World::Scope scope(ann.world);
        std::string names;
        for (int i = 0; i < Count; ++i) {
            const auto all = BoosterLoader::Instance()->GetAllBoosters();
            names += (i ? "," : "") + all[m_chance.Below(all.size())]->boosterInternalName;
        }
        return names;
    }
    void Run(double seconds)
    {
        RunUntil([] { return false; }, seconds);
    }
    // Returns whether the condition came true within that many seconds.
    bool RunUntil(const std::function<bool()>& condition, double limit)
    {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit; time += Frame) {
            if (condition()) return true;
            m_servers.Step(Frame);
            ann.StepAndPlay(Frame);
            bob.StepAndPlay(Frame);
        }
        return condition();
    }

    Chance m_chance;
    ImpossibleMessages m_impossibleMessages;
    World m_servers; // runs also while the devices sleep

public:
    RandomPlayer ann, bob; // declared last, since they need the servers
};
