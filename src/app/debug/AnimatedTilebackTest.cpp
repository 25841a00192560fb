#include "app/debug/AnimatedTilebackTest.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(AnimatedTilebackTest)

void AnimatedTilebackTest::OnStart()
{
    m_tile = GetObject().GetParent()->GetComponent<Renderer>();
    m_tile->GetMaterial().SetFloat("_EyeGlowAnimation", 0);
}

void AnimatedTilebackTest::OnUpdate()
{
    m_time += 0.75f * Time::Delta();
    if (m_time > 1.5f) {
        m_time = -1;
        StartSequence(Flare("_EyeGlowAnimation", 0.3f, Ease::OutElastic, 1, Ease::OutExpo));
        StartSequence(Flare("_NetworkAnimation", 0.2f, Ease::OutQuint, 3, Ease::OutCubic));
    }
    m_tile->GetMaterial().SetVector("_Animation", Vector2(m_time, 0.5f));
}

Sequence AnimatedTilebackTest::Flare(std::string_view uniform, float rise, Ease riseEase, float fall, Ease fallEase)
{
    co_await MaterialFloatTo(*m_tile, uniform, 1, rise, riseEase);
    co_await MaterialFloatTo(*m_tile, uniform, 0, fall, fallEase);
}
