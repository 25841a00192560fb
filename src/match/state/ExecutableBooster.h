#pragma once

#include "match/board/BoosterTargetObject.h"

#include <flatbuffers/flatbuffer_builder.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct Booster;
struct BoosterProto;

// A booster card in a match. Travels in the match's state, so that the other device can play the card in the same way.
class ExecutableBooster {
public:
    // A copy of the definition that this card may change; none for an unknown name.
    const std::shared_ptr<Booster>& GetBooster();
    void SetBooster(std::shared_ptr<Booster> definition) { m_booster = std::move(definition); }

    // Keeps a target that leaves the match as a record, since the other device may still have to be told of it.
    void KeepAsRecord(ActiveLetterTile& tile);
    void ClearTargets();

    // Targets that only this device knows, cards and blockers, stay here.
    flatbuffers::Offset<BoosterProto> ToProto(flatbuffers::FlatBufferBuilder& builder) const;
    // Finds the targets in the running match. None for a booster that this version of the game doesn't know.
    static std::shared_ptr<ExecutableBooster> FromProto(const BoosterProto& table);

    int32_t m_id = 0; // within its player's hand
    std::string m_boosterName;
    bool m_activated = false;
    int32_t m_seed = -1;       // drawn when the card is played, if it has none yet
    int32_t m_lockedUntil = 0; // the first turn in which it can be played again
    bool m_isDiscarded = false;
    std::shared_ptr<const Booster> m_parentBooster; // whose action has made this card
    std::vector<BoosterTargetObject> m_targets;

private:
    std::shared_ptr<Booster> m_booster;
    std::vector<std::shared_ptr<Tile>> m_targetsGone;
};
