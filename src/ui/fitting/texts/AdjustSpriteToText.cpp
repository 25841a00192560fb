/*
 * Derives the size and position of a sliced sprite from a text, at the start and after each
 * refresh of the text.
 */
#include "ui/fitting/texts/AdjustSpriteToText.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Transform.h"

#include <glm/common.hpp>

REGISTER_COMPONENT(AdjustSpriteToText)

void AdjustSpriteToText::OnWake()
{
    m_AdjustTo->OnRefresh.Add(this, [this](TextMesh&) { Adjust(); });
}

void AdjustSpriteToText::OnStart()
{
    // `Adjust` places the sprite by the text's position, so the sprite has to grow evenly around
    // its own.
    GetComponent<SlicedSprite>()->SetAnchor(Anchor::MiddleCenter);
    Adjust();
}

void AdjustSpriteToText::Adjust()
{
    const Vector2 padding(m_paddingLeft + m_paddingRight, m_paddingTop + m_paddingBottom);
    const Vector2 size = m_AdjustTo->GetEstimatedBounds().Size() + padding;
    // A text of 100 by 20 with a padding of 10 on each side needs 120 by 40. A minimum of 150 by 0
    // makes that 150 by 40, and a scale of 2 then 300 by 80.
    GetComponent<SlicedSprite>()->SetDimensions(glm::max(size, m_minSize) * m_scale);
    GetTransform().SetPosition(m_AdjustTo->GetTransform().GetPosition() + Vector3(m_offset, 0));
}
