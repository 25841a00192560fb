#pragma once

#include "realtime/connection/Message.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/match_generated.h"
#include "realtime/schema/room_generated.h"
#include "tests/support/Chance.h"

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

// What a changed opponent or a broken room may say: the match's state with something in it that no match can be.
class ImpossibleMessages {
    using Message = OstrelRTP::Message;

public:
    explicit ImpossibleMessages(uint32_t seed) : m_chance(seed) {}

    // Comes before the true message, in which it finds its state.
    std::vector<Message> MakeFrom(const Message& truth, double impossibleShare)
    {
        const bool isState = truth.type == OstrelRTP::MessageType::StateData;
        const bool isBroadcast = truth.type == OstrelRTP::MessageType::BroadcastOthers;
        if (!isState && !isBroadcast) return {};
        if (!m_chance.Happens(isState ? impossibleShare : impossibleShare / 10)) return {};
        if (!isState || m_chance.Happens(0.1)) return {Damage(truth)};
        OstrelRTP::StateProtoT states;
        ReadTable<OstrelRTP::StateProto>(truth.content).UnPackTo(&states);
        for (const auto& child : states.ChildStates) {
            if (child->Key != "GameState") continue;
            GameStateProtoT match;
            ReadTable<GameStateProto>(child->Data).UnPackTo(&match);
            for (int i = m_chance.Below(3); i >= 0; --i)
                Spoil(match);
            child->Data = Pack<GameStateProto>(match);
            child->CacheKey = Number();
        }
        constexpr size_t LongestFrame = (1 << 24) - 1; // no connection carries more
        Message lie{truth.type, Pack<OstrelRTP::StateProto>(states)};
        if (lie.content.size() >= LongestFrame) return {};
        return {std::move(lie)};
    }

private:
    template <class Table, class Object>
    static std::vector<uint8_t> Pack(const Object& object)
    {
        flatbuffers::FlatBufferBuilder builder;
        return FinishTable(builder, Table::Pack(builder, &object));
    }
    Message Damage(Message message)
    {
        for (int i = m_chance.Below(8); i >= 0 && !message.content.empty(); --i)
            message.content[m_chance.Below(message.content.size())] = static_cast<uint8_t>(m_chance.Below(256));
        return message;
    }
    int32_t Number()
    {
        constexpr int32_t Least = std::numeric_limits<int32_t>::min(), Most = std::numeric_limits<int32_t>::max();
        constexpr int32_t Numbers[] = {Least, -1000, -1, 0, 1, 2, 7, 9, 10, 11, 60, 1000, 100'000, Most};
        return Numbers[m_chance.Below(std::size(Numbers))];
    }
    int64_t LongNumber() { return int64_t{Number()} * (m_chance.Happens(0.5) ? 1 : int64_t{1} << 31); }
    template <class Entry>
    void SpoilList(std::vector<std::unique_ptr<Entry>>& list, size_t most)
    {
        if (list.empty() || m_chance.Happens(0.2)) return list.clear();
        const Entry copy = *list[m_chance.Below(list.size())];
        for (size_t i = 0; i < most; ++i)
            list.push_back(std::make_unique<Entry>(copy));
    }
    template <class Entry>
    Entry* Any(std::vector<std::unique_ptr<Entry>>& list)
    {
        return list.empty() ? nullptr : list[m_chance.Below(list.size())].get();
    }

    void SpoilTile(TileProtoT& tile)
    {
        (m_chance.Happens(0.5) ? tile.Id : tile.Score) = Number();
        if (m_chance.Happens(0.3)) tile.Owner = LongNumber();
        if (m_chance.Happens(0.3)) tile.BlockedUntil = Number();
        if (m_chance.Happens(0.3)) tile.BurnsAt = Number();
        if (m_chance.Happens(0.3)) tile.Letter = m_chance.Happens(0.5) ? "" : "\xF0\x9F\x98\x80";
    }
    void SpoilSquare(BoardSquareProtoT& square)
    {
        int32_t* const numbers[] = {
            &square.X,           &square.Y, &square.Blocked, &square.LetterMultiplier, &square.WordMultiplier,
            &square.BlockedUntil};
        *numbers[m_chance.Below(std::size(numbers))] = Number();
        square.Filled = m_chance.Happens(0.5);
        square.Locked = m_chance.Happens(0.5);
        if (square.FilledWith) SpoilTile(*square.FilledWith);
    }
    void SpoilBooster(BoosterProtoT& booster)
    {
        booster.Activated = m_chance.Happens(0.7);
        booster.Discarded = m_chance.Happens(0.3);
        booster.LockedUntil = Number();
        if (m_chance.Happens(0.5)) booster.Id = Number();
        if (m_chance.Happens(0.5)) booster.BoosterName = m_chance.Happens(0.5) ? "oracle" : "no such card";
        SpoilList(booster.Targets, 500);
    }
    void Spoil(GameStateProtoT& state)
    {
        const bool first = m_chance.Happens(0.5), many = m_chance.Happens(0.5);
        auto& hand = first ? state.Player1Hand : state.Player2Hand;
        auto& boosters = first ? state.Player1Boosters : state.Player2Boosters;
        auto& order = first ? state.BoosterExecutionOrder1 : state.BoosterExecutionOrder2;
        const std::function<void()> faults[] = {
            [&] { state.CurrentTurnIndex = Number(); },
            [&] { state.MaxTurns = Number(); },
            [&] { (first ? state.CurrentTurnStartedAtTick : state.CurrentTurnWillEndAtTick) = LongNumber(); },
            [&] { (first ? state.Player1Id : state.Player2Id) = LongNumber(); },
            [&] { (first ? state.XLength : state.YLength) = Number(); },
            [&] { SpoilList(state.BoardLayout, 3000); },
            [&] {
                if (auto* square = Any(state.BoardLayout)) SpoilSquare(*square);
            },
            [&] { state.Sender = LongNumber(); },
            [&] { state.LastTileBagId = Number(); },
            [&] { (first ? state.Player1Score : state.Player2Score) = Number(); },
            [&] { SpoilList(hand, many ? 3000 : 20); },
            [&] { (first ? state.Player1HandSize : state.Player2HandSize) = Number(); },
            [&] {
                if (auto* tile = Any(hand)) SpoilTile(*tile);
            },
            [&] { SpoilList(boosters, many ? 3000 : 20); },
            [&] {
                if (auto* booster = Any(boosters)) SpoilBooster(*booster);
            },
            [&] { order.insert(order.end(), many ? 5000 : 100, m_chance.Below(6)); },
            [&] { state.Action = static_cast<GameActionProto>(m_chance.Below(6)); },
            [&] { state.Language = "??"; },
            [&] { SpoilList(state.TileBag, many ? 3000 : 20); },
        };
        faults[m_chance.Below(std::size(faults))]();
    }

    Chance m_chance;
};
