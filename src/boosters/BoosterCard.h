/*
 * Ties a booster's shared record to its player, and adds two marks: whether it is activated and
 * whether it is locked. The setters only store their value, so rules about when a card may change
 * are up to the callers.
 */
#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>

class ExecutableBooster;
class GamePlayer;

enum class BoosterCardState : int32_t { InRack = 0, Activated = 1 };

// A booster card on the match screen.
class BoosterCard : public Component {
public:
    void SetUp(std::shared_ptr<ExecutableBooster> record, GamePlayer& player);

    const std::shared_ptr<ExecutableBooster>& GetExecutableBooster() const { return m_executableBooster; }
    bool IsLocalPlayer() const;
    bool IsActivated() const { return m_state == BoosterCardState::Activated; }
    bool IsLocked() const { return m_locked; }
    void SetBoosterAsActivated() { m_state = BoosterCardState::Activated; }
    void SetBoosterNotActivated() { m_state = BoosterCardState::InRack; }
    void LockBooster(bool lock) { m_locked = lock; }

private:
    // Null until `SetUp`. `BoosterCardManager` reads the id through it, so a listed card needs a
    // record.
    std::shared_ptr<ExecutableBooster> m_executableBooster;
    Ref<GamePlayer> m_player;
    BoosterCardState m_state = BoosterCardState::InRack;
    bool m_locked = false;
    PUBLISH(BoosterCard, Component)
};
