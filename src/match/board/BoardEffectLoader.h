#pragma once

#include "platform/objects/Singleton.h"

class ActiveBoardBlocker;
class BoardSquare;

// Puts stones and ice blocks on squares. A new block is hidden until the booster's effect shows it.
class BoardEffectLoader : public Singleton<BoardEffectLoader> {
public:
    // A stone stays until a booster removes it.
    void InstantiateStone(BoardSquare& square);
    // An ice block melts when the current player's next turn begins.
    void InstantiateIceBlock(BoardSquare& square);
    // Destroys the square's blocker at once, without an animation.
    void RemoveBlocker(BoardSquare& square);

private:
    Ref<ActiveBoardBlocker> m_stoneTemplate;
    Ref<ActiveBoardBlocker> m_iceBlockTemplate;
    PUBLISH(BoardEffectLoader, Singleton<BoardEffectLoader>, m_stoneTemplate, m_iceBlockTemplate)
};
