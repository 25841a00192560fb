#include "collection/packs/BoosterPack.h"

#include "boosters/effects/TargetEffects.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"

REGISTER_COMPONENT(BoosterPack)

namespace {

constexpr float BeamTaper = 3;
constexpr Elastic SwingOut{.amplitude = 1.1f, .period = 0.75f};
constexpr float SwingTime = 1.5f;

struct PackLook {
    std::string_view book;
    Color innerGlow, outerGlow;
};

PackLook LookOf(BoosterPack::PackType type)
{
    if (type == BoosterPack::PackType::Common) return {"pack_book_common", Color::Hex(0x00D2FF), Color::Hex(0x0059A5)};
    return {"pack_book", Color::Hex(0xFFF4CF), Color::Hex(0xFFCB52)};
}

} // namespace

void BoosterPack::Setup(PackType type)
{
    m_packType = type;
    const PackLook look = LookOf(type);
    m_book->SetSprite(look.book);
    m_shockwave->SetColor(look.innerGlow.WithAlpha(m_shockwave->GetAlpha()));
    for (const auto* beams : {&m_glowBeam, &m_gemGlowBeam})
        for (const auto& beam : *beams)
            beam->SetColors(look.innerGlow, look.outerGlow);
}

void BoosterPack::SwingIn(float flightTime)
{
    RotateLocalTo(*m_turnNode, {0, 20, 10}, flightTime * 0.75f, Ease::OutCubic).OnComplete([node = m_turnNode] {
        RotateLocalTo(*node, {0, 0, 0}, SwingTime).SetEase(Ease::OutElastic, SwingOut);
    });
    RotateLocalTo(GetTransform(), {10, 0, 0}, flightTime * 0.5f, Ease::OutCubic).OnComplete(this, [this] {
        RotateLocalTo(GetTransform(), {0, 0, 0}, SwingTime).SetEase(Ease::OutElastic, SwingOut);
    });
}

Vector3 BoosterPack::GetCardPosition(float offset, float planarOffset) const
{
    constexpr float Unit = 0.005f; // of the book's size

    const float x = Random::Range(-1.0f, 1.0f), y = Random::Range(-1.0f, 1.0f);
    return m_cardSource->TransformPoint(Vector3(x * planarOffset, y * planarOffset, offset) * Unit);
}

// ---- its opening ----

void BoosterPack::PlayOpening() { m_opening->Play(); }
bool BoosterPack::IsOpening() const { return m_opening->IsPlaying(); }

void BoosterPack::StartShake()
{
    m_glowBeamIndex = 0;
    ShakePosition(*m_animNode, 3, 10, {.fadeOut = false}).SetEase(Ease::InExpo);
}

Sequence BoosterPack::Torque()
{
    co_await RotateLocalTo(*m_turnNode, {5, 5, 0}, 0.35f, Ease::InOutExpo);
    co_await Seconds(0.5);
    co_await RotateLocalTo(*m_turnNode, {11, -12, 0}, 0.35f, Ease::InOutExpo);
}

void BoosterPack::AdvanceGlow()
{
    if (m_glowBeamIndex >= m_glowBeam.size()) return;
    TargetHealingBeamEffect& beam = *m_glowBeam[m_glowBeamIndex++];
    beam.GetObject().SetActive(true);
    beam.ManualStart(BeamTaper);
}

void BoosterPack::StartGemGlow()
{
    for (const auto& beam : m_gemGlowBeam) {
        beam->GetObject().SetActive(true);
        beam->ManualStart(BeamTaper);
    }
}

// From here on the clip moves its parts, each on its own way.
void BoosterPack::Fracture()
{
    KillTweens(*m_animNode);
    HideBeams();
    for (const Ref<ParticleSystem>& burst : m_bursts)
        burst->Play();
}

void BoosterPack::ResetAnimation()
{
    StopAllSequences();
    m_opening->Stop();
    for (const Ref<Transform>& node : {m_animNode, m_turnNode}) {
        KillTweens(*node);
        node->SetLocalPosition({0, 0, 0});
        node->SetLocalRotation(Quaternion(1, 0, 0, 0));
    }
    m_opening->Sample(m_opening->GetClip(), 0);
    HideBeams();
}

void BoosterPack::HideBeams()
{
    for (const auto* beams : {&m_glowBeam, &m_gemGlowBeam})
        for (const auto& beam : *beams)
            beam->GetObject().SetActive(false);
}
