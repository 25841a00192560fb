#include "effects/screen/ScreenColorizeEffect.h"

#include "effects/screen/Approximately.h"
#include "platform/objects/Time.h"

#include <cmath>

REGISTER_COMPONENT(ScreenColorizeEffect)

void ScreenColorizeEffect::OnWake()
{
    if (m_material) m_materialInstance = *m_material;
    SetColorizeData(nullptr); // selects the default colours
}

void ScreenColorizeEffect::SetColorizeData(std::shared_ptr<const ScreenColorizeData> data)
{
    if (!data) data = m_defaultColorizeData;
    if (!data) return;
    m_activeColorizeData = std::move(data);
    m_materialInstance.SetColor("_Color1", m_activeColorizeData->m_tintColor1);
    m_materialInstance.SetColor("_Color2", m_activeColorizeData->m_tintColor2);
    m_materialInstance.SetColor("_Blob1Color", m_activeColorizeData->m_blob1Color1);
    m_materialInstance.SetColor("_Blob2Color", m_activeColorizeData->m_blob2Color2);
}

const Material* ScreenColorizeEffect::Prepare()
{
    if (Approximately(m_blend, 0)) return nullptr; // the picture stays as it is
    const double t = Time::SinceSceneLoad();
    // The lights' positions: -1 … 1 leads from the left to the right, and from the bottom to the top of the screen.
    const auto offset = [](double x, double y) { return Vector4(x, y, 0, 0); };
    m_materialInstance.SetVector("_Blob1Offset",
                                 offset(0.38 + 0.2 * std::sin(0.75 * t), 0.55 + 0.05 * std::sin(0.15 * t)));
    m_materialInstance.SetVector("_Blob2Offset",
                                 offset(0.37 + 0.15 * std::sin(1.05 * t), -0.47 + 0.1 * std::sin(0.11 * t)));
    m_materialInstance.SetFloat("_Blend", m_blend);
    return &m_materialInstance;
}
