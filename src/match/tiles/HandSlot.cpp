/*
 * Places a slot of the hand: at once the first time, and by a short glide whenever its target
 * changes later.
 */
#include "match/tiles/HandSlot.h"

#include "match/tiles/PlayerHand.h"
#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(HandSlot)

namespace {

constexpr float GlideTime = 0.2f;

} // namespace

void HandSlot::SetUp(PlayerHand& fromHand, int index, Vector3 position, float scale)
{
    const bool isNew = !m_playerHand;
    m_playerHand = fromHand;
    m_index = index;
    // Compares with the target, not with the current place, so a glide that is under way isn't
    // restarted. The index is stored before this, as it must be right in any case.
    if (!isNew && position == m_position && scale == m_scale) return; // the layout is updated whenever a tile moves
    m_position = position;
    m_scale = scale;
    if (isNew) {
        GetTransform().SetLocalPosition(position);
        m_locationNode->SetLocalScale(scale);
        return;
    }
    // Ends an unfinished glide, which would otherwise pull towards the old target.
    KillTweens(GetTransform());
    KillTweens(*m_locationNode);
    MoveLocalTo(GetTransform(), position, GlideTime, Ease::OutCubic);
    ScaleTo(*m_locationNode, scale, GlideTime, Ease::OutCubic);
}
