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

// Makes messages that an opponent's tampered game or a broken room may send: damaged ones, and match states with values
// that are impossible in a match.
class ImpossibleMessages {
    using Message = OstrelRTP::Message;

public:
    explicit ImpossibleMessages(uint32_t seed) : m_chance(seed) {}

    // Returns an impossible variant of the message, or nothing. `probability` is how often a state gets one, 0 … 1.
    // Broadcasts get one a tenth as often, all other messages none.
    std::vector<Message> MakeFrom(const Message& original, double probability)
    {
        const bool isState = original.type == OstrelRTP::MessageType::StateData;
        const bool isBroadcast = original.type == OstrelRTP::MessageType::BroadcastOthers;
        if (!isState && !isBroadcast) return {};
        if (!m_chance.Happens(isState ? probability : probability / 10)) return {};
        if (!isState || m_chance.Happens(0.1)) return {Damage(original)};
        OstrelRTP::StateProtoT states;
        ReadTable<OstrelRTP::StateProto>(original.content).UnPackTo(&states);
        for (const auto& child : states.ChildStates) {
            if (child->Key != "GameState") continue;
            GameStateProtoT match;
            ReadTable<GameStateProto>(child->Data).UnPackTo(&match);
            for (int i = m_chance.Below(3); i >= 0; --i)
                Spoil(match);
            child->Data = Pack<GameStateProto>(match);
            child->CacheKey = AnyNumber(); // the client ignores a state whose key it has already
        }
        constexpr size_t LongestFrame = (1 << 24) - 1; // no connection carries more
        Message variant{original.type, Pack<OstrelRTP::StateProto>(states)};
        if (variant.content.size() >= LongestFrame) return {};
        return {std::move(variant)};
    }

private:
    template <class Table, class Object>
    static std::vector<uint8_t> Pack(const Object& object)
    {
        flatbuffers::FlatBufferBuilder builder;
        return FinishTable(builder, Table::Pack(builder, &object));
    }
    // Replaces some of the message's bytes.
    Message Damage(Message message)
    {
        for (int i = m_chance.Below(8); i >= 0 && !message.content.empty(); --i)
            message.content[m_chance.Below(message.content.size())] = static_cast<uint8_t>(m_chance.Below(256));
        return message;
    }
    int32_t AnyNumber()
    {
        constexpr int32_t Least = std::numeric_limits<int32_t>::min(), Most = std::numeric_limits<int32_t>::max();
        // Limits of the type, and numbers around those of turns, squares and tiles in a match.
        constexpr int32_t Numbers[] = {Least, -1000, -1, 0, 1, 2, 7, 9, 10, 11, 60, 1000, 100'000, Most};
        return Numbers[m_chance.Below(std::size(Numbers))];
    }
    int64_t AnyLongNumber() { return int64_t{AnyNumber()} * (m_chance.Happens(0.5) ? 1 : int64_t{1} << 31); }
    // Empties the list, or adds `copies` copies of one of its entries.
    template <class Entry>
    void SpoilList(std::vector<std::unique_ptr<Entry>>& list, size_t copies)
    {
        if (list.empty() || m_chance.Happens(0.2)) return list.clear();
        const Entry copy = *list[m_chance.Below(list.size())];
        for (size_t i = 0; i < copies; ++i)
            list.push_back(std::make_unique<Entry>(copy));
    }
    template <class Entry>
    Entry* AnyOf(std::vector<std::unique_ptr<Entry>>& list)
    {
        return list.empty() ? nullptr : list[m_chance.Below(list.size())].get();
    }

    void SpoilTile(TileProtoT& tile)
    {
        (m_chance.Happens(0.5) ? tile.Id : tile.Score) = AnyNumber();
        if (m_chance.Happens(0.3)) tile.Owner = AnyLongNumber();
        if (m_chance.Happens(0.3)) tile.BlockedUntil = AnyNumber();
        if (m_chance.Happens(0.3)) tile.BurnsAt = AnyNumber();
        if (m_chance.Happens(0.3)) tile.Letter = m_chance.Happens(0.5) ? "" : "\xF0\x9F\x98\x80"; // an emoji
    }
    void SpoilSquare(BoardSquareProtoT& square)
    {
        int32_t* const numbers[] = {
            &square.X,           &square.Y, &square.Blocked, &square.LetterMultiplier, &square.WordMultiplier,
            &square.BlockedUntil};
        *numbers[m_chance.Below(std::size(numbers))] = AnyNumber();
        square.Filled = m_chance.Happens(0.5);
        square.Locked = m_chance.Happens(0.5);
        if (square.FilledWith) SpoilTile(*square.FilledWith);
    }
    void SpoilBooster(BoosterProtoT& booster)
    {
        booster.Activated = m_chance.Happens(0.7);
        booster.Discarded = m_chance.Happens(0.3);
        booster.LockedUntil = AnyNumber();
        if (m_chance.Happens(0.5)) booster.Id = AnyNumber();
        if (m_chance.Happens(0.5)) booster.BoosterName = m_chance.Happens(0.5) ? "oracle" : "no such card";
        SpoilList(booster.Targets, 500);
    }
    // Makes one thing about the match impossible.
    void Spoil(GameStateProtoT& state)
    {
        // `first` chooses one of two similar fields, such as those of the players; `many` makes a list very long.
        const bool first = m_chance.Happens(0.5), many = m_chance.Happens(0.5);
        auto& hand = first ? state.Player1Hand : state.Player2Hand;
        auto& boosters = first ? state.Player1Boosters : state.Player2Boosters;
        auto& order = first ? state.BoosterExecutionOrder1 : state.BoosterExecutionOrder2;
        const std::function<void()> faults[] = {
            [&] { state.CurrentTurnIndex = AnyNumber(); },
            [&] { state.MaxTurns = AnyNumber(); },
            [&] { (first ? state.CurrentTurnStartedAtTick : state.CurrentTurnWillEndAtTick) = AnyLongNumber(); },
            [&] { (first ? state.Player1Id : state.Player2Id) = AnyLongNumber(); },
            [&] { (first ? state.XLength : state.YLength) = AnyNumber(); },
            [&] { SpoilList(state.BoardLayout, 3000); },
            [&] {
                if (auto* square = AnyOf(state.BoardLayout)) SpoilSquare(*square);
            },
            [&] { state.Sender = AnyLongNumber(); },
            [&] { state.LastTileBagId = AnyNumber(); },
            [&] { (first ? state.Player1Score : state.Player2Score) = AnyNumber(); },
            [&] { SpoilList(hand, many ? 3000 : 20); },
            [&] { (first ? state.Player1HandSize : state.Player2HandSize) = AnyNumber(); },
            [&] {
                if (auto* tile = AnyOf(hand)) SpoilTile(*tile);
            },
            [&] { SpoilList(boosters, many ? 3000 : 20); },
            [&] {
                if (auto* booster = AnyOf(boosters)) SpoilBooster(*booster);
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
