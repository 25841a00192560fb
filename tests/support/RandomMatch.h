#pragma once

#include "services/boosters/BoosterLoader.h"
#include "tests/support/ImpossibleMessages.h"
#include "tests/support/RandomPlayer.h"

#include <array>
#include <string>
#include <vector>

// Whole matches between two such players.
class RandomMatches {
public:
    explicit RandomMatches(uint32_t seed)
        : m_chance(seed),
          m_impossible(seed),
          m_host({.randomSeed = seed}),
          ann("ann", HostBackend(m_host), seed + 1),
          bob("bob", ann.backend, seed + 2)
    {
    }

    // What the devices don't agree on after a turn, or what else went wrong; empty when all is well. `impossibleShare`:
    // how many of the room's messages come with something that no match can be.
    std::vector<std::string> Play(double disturbances, double impossibleShare = 0)
    {
        std::vector<std::string> faults;
        for (RandomPlayer* player : {&ann, &bob}) {
            player->isOver = false;
            player->makeImpossible = {};
            player->FindOpponent(DrawCards());
        }
        if (!RunUntil([&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; },
                      60))
            return {"they don't meet"};
        for (RandomPlayer* player : {&ann, &bob}) {
            player->Enter(disturbances);
            if (impossibleShare > 0)
                player->makeImpossible = [&](const auto& truth) {
                    return m_impossible.MakeFrom(truth, impossibleShare);
                };
            if (m_chance.Happens(disturbances / 4)) RunUntil([] { return false; }, m_chance.Between(0, 10));
        }
        if (!RunUntil([&] { return ann.isOver && bob.isOver; }, 1500)) faults.push_back("the match never ends");
        RunUntil([] { return false; }, 2);
        for (RandomPlayer* player : {&ann, &bob})
            player->makeImpossible = {};
        if (impossibleShare > 0) return faults; // what they show is anybody's guess

        for (auto& [turn, one] : ann.shown) {
            const auto other = bob.shown.find(turn);
            if (other == bob.shown.end()) continue;
            ++turns;
            std::string differences;
            for (int kind = 0; kind < ShownTurn::KindCount; ++kind) {
                const std::string left = one.texts[kind].str(), right = other->second.texts[kind].str();
                if (left == right) continue;
                ++differing[kind];
                differences +=
                    std::string(" ") + ShownTurn::Names[kind] + "\n  ann:" + left + "\n  bob:" + right + "\n";
            }
            if (!differences.empty()) faults.push_back("after turn " + std::to_string(turn) + ":" + differences);
        }
        return faults;
    }

    // What doesn't come to rest after the cards of a match.
    std::set<std::string> PlayAndFindDisplaced(double disturbances = 0)
    {
        for (RandomPlayer* player : {&ann, &bob})
            player->watch = std::make_unique<ShownAtRest>();
        Play(disturbances);
        std::set<std::string> faults = std::move(ann.watch->faults);
        faults.merge(bob.watch->faults);
        return faults;
    }

    int turns = 0; // that both have shown
    std::array<int, ShownTurn::KindCount> differing{};

private:
    static std::shared_ptr<Backend> HostBackend(World& host)
    {
        const World::Scope scope(host);
        return LocalPeers::Current().GetBackend();
    }
    std::string DrawCards()
    {
        const World::Scope scope(ann.world);
        std::string names;
        for (int i = 0; i < 4; ++i) {
            const auto all = BoosterLoader::Instance()->GetAllBoosters();
            names += (i ? "," : "") + all[m_chance.Below(all.size())]->boosterInternalName;
        }
        return names;
    }
    bool RunUntil(const std::function<bool()>& condition, double limit)
    {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit; time += Frame) {
            if (condition()) return true;
            m_host.Step(Frame);
            ann.StepAndPlay(Frame);
            bob.StepAndPlay(Frame);
        }
        return condition();
    }

    Chance m_chance;
    ImpossibleMessages m_impossible;
    World m_host; // of the servers: they never sleep

public:
    RandomPlayer ann, bob;
};
