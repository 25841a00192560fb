/*
 * Puts two icons at equal distances to the left and right of a text. Enabling the component and
 * refreshing the object's own text both start `Align`, which measures at the end of the frame.
 */
#include "ui/toolbox/AlignSpritesToSidesofText.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(AlignSpritesToSidesofText)

namespace {

void SetX(const Ref<SceneObject>& icon, float x)
{
    if (!icon) return;
    const Vector3 position = icon->GetTransform().GetLocalPosition();
    icon->GetTransform().SetLocalPosition({x, position.y, position.z});
}

} // namespace

void AlignSpritesToSidesofText::OnStart()
{
    if (m_text) return; // a text that the template names is measured only in `OnEnable`
    m_text = GetComponent<TextMesh>();
    m_text->OnRefresh.Add(this, &AlignSpritesToSidesofText::Refresh);
}

void AlignSpritesToSidesofText::Refresh(TextMesh&)
{
    if (IsActiveAndEnabled()) StartSequence(Align());
}

Sequence AlignSpritesToSidesofText::Align()
{
    co_await EndOfFrame();
    if (!m_text || !m_text->IsActiveAndEnabled()) co_return;
    // A width of 100 and a padding of 8 put the icons at x = -58 and 58.
    const float side = m_text->GetEstimatedBounds().Width() / 2 + m_padding;
    SetX(m_leftIcon, -side);
    SetX(m_rightIcon, side);
}
