/*
 * Places one text beside another, and does so again whenever the reference text is refreshed or
 * this object is enabled. Positions are computed in the space of the parent that both share.
 */
#include "ui/toolbox/TextAlign.h"

#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/Transform.h"

REGISTER_COMPONENT(TextAlign)

void TextAlign::OnStart()
{
    m_AlignTo->OnRefresh.Add(this, [this](TextMesh&) { Align(); });
}

void TextAlign::Align()
{
    if (!m_AlignTo || !m_textToAlign) return;
    const Transform& reference = m_AlignTo->GetTransform();
    const Rect bounds = m_AlignTo->GetEstimatedBounds();
    Transform& moved = m_textToAlign->GetTransform();
    if (m_position == Alignment::Left) {
        const Vector3 edge(bounds.left - m_distance, 0, 0);
        // The bounds are multiplied by the reference's scale: a left bound of -50, a distance of
        // 10 and a scale of 2 put the text 120 to the left.
        moved.SetLocalPosition(reference.GetLocalPosition() + reference.GetLocalScale() * edge);
        return;
    }
    const float width = m_textToAlign->GetEstimatedBounds().Width();
    // Must come before the position is set below, which reads the reference's position after this
    // move.
    if (m_centerInView) CenterPair(width);
    const Vector3 edge(bounds.right + m_distance, 0, 0);
    moved.SetLocalPosition(reference.GetLocalPosition() + reference.GetLocalScale() * edge + m_offset +
                           Vector3(width / 2, 0, 0));
}

void TextAlign::CenterPair(float width)
{
    if (m_AlignTo->GetAnchor() != Anchor::MiddleCenter)
        return Debug::LogWarning("only works for center text anchor at the moment");
    const Vector3 position = GetTransform().GetLocalPosition(); // this object's, which gives the pair its y and z
    // A second text 80 wide at a distance of 20 shifts the pair's middle by 50, so the reference
    // goes to x -50.
    m_AlignTo->GetTransform().SetLocalPosition({-(width + m_distance) / 2, position.y, position.z});
}
