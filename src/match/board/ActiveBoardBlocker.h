#pragma once

#include "platform/objects/Component.h"

#include <cstdint>

class BoardSquare;
class ParticleSystem;
class Turn;

// A stone or an ice block. No tile can be laid on its square.
class ActiveBoardBlocker : public Component {
public:
    enum class BoardBlockerType : int32_t { Stone = 1, IceBlock = 2 };

    BoardBlockerType GetBlockerType() const { return m_type; }
    BoardSquare* GetBoardSquare() const { return m_parentBoardSquare.Get(); }

    // When the turn with the index `removeOnTurn` begins, the blocker breaks and the square is free.
    void SetupTurnModifier(int removeOnTurn, BoardSquare& square);
    // The index of the turn that frees the square; 0 for a stone.
    int GetTurn() const { return m_turnToUnlock; }
    // Changes that turn, for a blocker that already waits for one.
    void SetTurn(int removeOnTurn) { m_turnToUnlock = removeOnTurn; }
    // Breaks the blocker apart and destroys it. The caller has already removed it from the square.
    void AnimateDestroy();

private:
    void OnTurnBegin(const Turn& turn);
    void StopWaitingForTurn();
    void BreakAfter(float delay);
    Sequence AnimateOut(float delay);

    BoardBlockerType m_type = BoardBlockerType::Stone;
    Ref<SceneObject> m_shatterObject; // its children are the pieces
    Ref<SceneObject> m_meshNode;      // the whole block
    Ref<ParticleSystem> m_dustSystem;
    Ref<SceneObject> m_shadow;

    int m_turnToUnlock = 0;
    Ref<BoardSquare> m_parentBoardSquare;
    PUBLISH(ActiveBoardBlocker, Component, m_type, m_shatterObject, m_meshNode, m_dustSystem, m_shadow)
};

ENUMERATORS(ActiveBoardBlocker::BoardBlockerType, Stone, IceBlock)
