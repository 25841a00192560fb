#include "ui/toolbox/CopyScaleFromText.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(CopyScaleFromText)

void CopyScaleFromText::OnStart()
{
    m_copyScale->OnRefresh.Add(this, [this](TextMesh&) {
        if (IsActiveAndEnabled()) StartCopy();
    });
}

// Waits a frame, since the other text may still be shrunk to fit.
Sequence CopyScaleFromText::Copy()
{
    co_await NextFrame();
    if (!m_copyScale) co_return;
    const Vector3 scale = m_copyScale->GetScale();
    GetComponent<TextMesh>()->SetScale({scale.x, scale.y, 1});
}
