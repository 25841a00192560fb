#include "match/tiles/HandSlot.h"

#include "match/tiles/PlayerHand.h"
#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(HandSlot)

namespace {

constexpr float GlideTime = 0.2f;

} // namespace

void HandSlot::SetUp(PlayerHand& fromHand, int index, Vector3 place, float scale)
{
    const bool isNew = !m_playerHand;
    m_playerHand = fromHand;
    m_index = index;
    if (!isNew && place == m_place && scale == m_scale) return; // a hand is laid out for each of its tiles that moves
    m_place = place;
    m_scale = scale;
    if (isNew) {
        GetTransform().SetLocalPosition(place);
        m_locationNode->SetLocalScale(scale);
        return;
    }
    KillTweens(GetTransform());
    KillTweens(*m_locationNode);
    MoveLocalTo(GetTransform(), place, GlideTime, Ease::OutCubic);
    ScaleTo(*m_locationNode, scale, GlideTime, Ease::OutCubic);
}
