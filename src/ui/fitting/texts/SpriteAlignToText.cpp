/*
 * Places a sprite at the left or right edge of a text, and can shift the text so that the two are
 * centred together. `Align` runs when the component is enabled, at the start and after each
 * refresh of the text. It lets `CenterPair` move the text first, because the sprite's position is
 * then derived from the text's.
 */
#include "ui/fitting/texts/SpriteAlignToText.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/Transform.h"

REGISTER_COMPONENT(SpriteAlignToText)

void SpriteAlignToText::OnStart()
{
    if (m_AlignTo) m_AlignTo->OnRefresh.Add(this, [this](TextMesh&) { Align(); });
    Align(); // the text may have changed between `OnEnable` and the subscription
}

void SpriteAlignToText::Align()
{
    if (!m_AlignTo || !m_spriteToAlign) return;
    const Transform& reference = m_AlignTo->GetTransform();
    const Rect bounds = m_AlignTo->GetEstimatedBounds();
    Transform& moved = m_spriteToAlign->GetTransform();
    // The sprite's width as its parent sees it: 40 with a scale of 0.5 counts as 20.
    const float width = m_spriteToAlign->GetLocalBounds().GetSize().x * moved.GetLocalScale().x;
    if (m_centerInView) CenterPair(width);

    const bool isLeft = m_position == Alignment::Left;
    const Vector3 edge(isLeft ? bounds.left - m_distance : bounds.right + m_distance, 0, 0);
    // The text's scale applies to the distance as well. With the text at x = 10, a scale of 2, a
    // right edge at 50 and a distance of 5, the result is 10 + 2 * 55 = 120.
    const Vector3 position = reference.GetLocalPosition() + reference.GetLocalScale() * edge;
    // On the left, `m_distance` leads to the sprite's middle, on the right to its edge.
    moved.SetLocalPosition(isLeft ? position - m_offset : position + m_offset + Vector3(width / 2, 0, 0));
}

void SpriteAlignToText::CenterPair(float width)
{
    // The shift is right only if the text's position is its middle. With another anchor the text
    // stays in place, and `Align` still positions the sprite.
    if (m_AlignTo->GetAnchor() != Anchor::MiddleCenter)
        return Debug::LogWarning("only works for center text anchor at the moment");
    Transform& reference = m_AlignTo->GetTransform();
    // For a text 100 wide at scale 1, with a sprite 20 wide at a distance of 10 on the right, the
    // shift is 15. The text then reaches from -65 to 35 and the sprite from 45 to 65.
    const float shift = (width + m_distance) / 2;
    const Vector3 position = reference.GetLocalPosition();
    // Replaces x instead of adding to it, so repeated calls don't make the text drift.
    reference.SetLocalPosition({m_position == Alignment::Left ? shift : -shift, position.y, position.z});
}
