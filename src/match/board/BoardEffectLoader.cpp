/*
 * Copies a template block, hides the copy and hands it to a square, which becomes its parent. An
 * ice block also gets the turn that frees its square.
 */
#include "match/board/BoardEffectLoader.h"

#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"

REGISTER_COMPONENT(BoardEffectLoader)

namespace {

ActiveBoardBlocker& InstantiateHidden(const ActiveBoardBlocker& original)
{
    ActiveBoardBlocker& blocker = SceneObject::Instantiate(original);
    blocker.GetTransform().SetLocalPosition({0, 0, 0}); // the middle of the square that will be its parent
    blocker.GetObject().SetActive(false);
    return blocker;
}

} // namespace

void BoardEffectLoader::InstantiateStone(BoardSquare& square)
{
    square.AddBlockerToSquare(InstantiateHidden(*m_stoneTemplate));
}

void BoardEffectLoader::InstantiateIceBlock(BoardSquare& square)
{
    ActiveBoardBlocker& iceBlock = InstantiateHidden(*m_iceBlockTemplate);
    // Two players take turns: during turn 5 the opponent's is 6, and the current player's next is
    // 7.
    const int playersNextTurn = GameFlow::Instance()->GetCurrentTurn()->m_index + 2;
    iceBlock.SetupTurnModifier(playersNextTurn, square);
    square.AddBlockerToSquare(iceBlock);
}

void BoardEffectLoader::RemoveBlocker(BoardSquare& square)
{
    ActiveBoardBlocker* blocker = square.GetCurrentBlocker();
    if (!blocker) return;
    // This only makes the square forget the blocker, so the object is destroyed separately.
    square.RemoveBlocker();
    blocker->GetObject().Destroy();
}
