#include "app/debug/AnimatedTilebackTest.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(AnimatedTilebackTest)

namespace {

// The positions between which the gleam runs over the tile, as the shader counts them.
constexpr float GleamStart = -1, GleamEnd = 1.5f;
constexpr float GleamSpeed = 0.75f; // per second
constexpr float GleamWidth = 0.5f;

} // namespace

void AnimatedTilebackTest::OnStart()
{
    m_tile = GetObject().GetParent()->GetComponent<Renderer>();
    m_tile->GetMaterial().SetFloat("_EyeGlowAnimation", 0);
}

void AnimatedTilebackTest::OnUpdate()
{
    m_time += GleamSpeed * Time::Delta(); // despite its name, the gleam's position
    if (m_time > GleamEnd) {
        m_time = GleamStart;
        StartSequence(Flare("_EyeGlowAnimation", /*rise=*/0.3f, Ease::OutElastic, /*fall=*/1, Ease::OutExpo));
        StartSequence(Flare("_NetworkAnimation", /*rise=*/0.2f, Ease::OutQuint, /*fall=*/3, Ease::OutCubic));
    }
    m_tile->GetMaterial().SetVector("_Animation", Vector2(m_time, GleamWidth));
}

Sequence AnimatedTilebackTest::Flare(std::string_view uniform, float rise, Ease riseEase, float fall, Ease fallEase)
{
    co_await MaterialFloatTo(*m_tile, uniform, 1, rise, riseEase);
    co_await MaterialFloatTo(*m_tile, uniform, 0, fall, fallEase);
}
