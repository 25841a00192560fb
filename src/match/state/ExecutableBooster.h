#pragma once

#include "match/board/BoosterTargetObject.h"

#include <flatbuffers/flatbuffer_builder.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct Booster;
struct BoosterProto;

// A booster card in a match. It is sent with the match's state, so that the other device can play the card in the same
// way.
class ExecutableBooster {
public:
    // Returns the card's own copy of the definition, which may be changed. Null if no booster has the card's name.
    const std::shared_ptr<Booster>& GetBooster();
    void SetBooster(std::shared_ptr<Booster> definition) { m_booster = std::move(definition); }

    // Keeps the record of a target that is about to be destroyed, since the record may still have to be sent.
    void KeepTargetAsRecord(ActiveLetterTile& tile);
    void ClearTargets();

    // Leaves out targets that only this device knows: cards and blockers.
    flatbuffers::Offset<BoosterProto> ToProto(flatbuffers::FlatBufferBuilder& builder) const;
    // Also finds the targets in the running match. Returns null for a booster that this version of the game doesn't
    // have.
    static std::shared_ptr<ExecutableBooster> FromProto(const BoosterProto& table);

    int32_t m_id = 0; // unique among the cards of its player
    std::string m_boosterName;
    bool m_activated = false;  // the card has been played
    int32_t m_seed = -1;       // -1: none yet, so it is drawn when the card is played
    int32_t m_lockedUntil = 0; // the first turn in which the card can be played again
    bool m_isDiscarded = false;
    std::shared_ptr<const Booster> m_parentBooster; // the booster that has created this card; null if there is none
    std::vector<BoosterTargetObject> m_targets;

private:
    std::shared_ptr<Booster> m_booster;
    std::vector<std::shared_ptr<Tile>> m_destroyedTargets; // see `KeepTargetAsRecord`
};
