#pragma once

#include "platform/objects/Component.h"

#include <cstdint>

class BoardSquare;
class Turn;

// A stone or an ice block on a square, which takes no tile while it stands.
class ActiveBoardBlocker : public Component {
public:
    enum class BoardBlockerType : int32_t { Stone = 1, IceBlock = 2 };

    BoardBlockerType GetBlockerType() const { return m_type; }
    BoardSquare* GetBoardSquare() const { return m_parentBoardSquare.Get(); }

    // It frees the square when the turn with that index begins.
    void SetupTurnModifier(int removeOnTurn, BoardSquare& square);

private:
    void OnTurnBegin(const Turn& turn);

    BoardBlockerType m_type = BoardBlockerType::Stone;
    int m_turnToUnlock = 0;
    Ref<BoardSquare> m_parentBoardSquare;
    PUBLISH(ActiveBoardBlocker, Component, m_type)
};

ENUMERATORS(ActiveBoardBlocker::BoardBlockerType, Stone, IceBlock)
