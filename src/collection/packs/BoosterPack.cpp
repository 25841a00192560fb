#include "collection/packs/BoosterPack.h"

#include "boosters/effects/TargetEffects.h"
#include "collection/packs/SpreadCracks.h"
#include "effects/SpritePiece.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(BoosterPack)

namespace {

constexpr float BeamTaper = 3; // how many times as wide as its foot the top of a beam is
constexpr Elastic SwingOut{.amplitude = 1.1f, .period = 0.75f};
constexpr float SwingTime = 1.5f;

struct PackLook {
    std::string_view book;
    Color innerGlow, outerGlow, wave;
};

PackLook LookOf(BoosterPack::PackType type)
{
    if (type == BoosterPack::PackType::Common)
        return {"pack_book_common", Color::Hex(0x00D2FF), Color::Hex(0x0059A5), Color::Hex(0x00D2FF)};
    return {"pack_book", Color::Hex(0x87FF00), Color::Hex(0x00B010), Color::Hex(0x00FF0C)};
}

} // namespace

void BoosterPack::OnStart()
{
    Setup(m_packType);
    GatherPieces();
}

void BoosterPack::Setup(PackType type)
{
    m_packType = type;
    const PackLook look = LookOf(type);
    m_book->SetSprite(look.book);
    for (SpritePiece* piece : m_bookFractureNode->GetComponentsInChildren<SpritePiece>(IncludeInactive))
        piece->SetSprite(look.book);
    m_cracks->SetColor(look.innerGlow.WithAlpha(m_cracks->GetAlpha()));
    m_shockwave->SetColor(look.wave.WithAlpha(m_shockwave->GetAlpha()));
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

// `offset` leads from the middle of the book to one side, `planarOffset` limits the random part of the position.
Vector3 BoosterPack::GetCardPosition(float offset, float planarOffset) const
{
    constexpr float Unit = 0.005f; // of the book's size

    const float x = Random::Range(-1.0f, 1.0f), y = Random::Range(-1.0f, 1.0f);
    return m_cardSource->TransformPoint(Vector3(x * planarOffset, y * planarOffset, offset) * Unit);
}

// ---- opening ----

void BoosterPack::PlayOpening() { m_opening->Play(); }
bool BoosterPack::IsOpening() const { return m_opening->IsPlaying(); }

void BoosterPack::StartShake()
{
    constexpr float Time = 3, Strength = 10;

    m_glowBeamIndex = 0; // `AdvanceGlow` begins with the first beam
    ShakePosition(*m_animNode, Time, Strength, {.fadeOut = false}).SetEase(Ease::InExpo);
}

// Rotates the pack a little to one side, then to the other.
Sequence BoosterPack::Torque()
{
    co_await RotateLocalTo(*m_turnNode, {5, 5, 0}, 0.35f, Ease::InOutExpo);
    co_await Seconds(0.5);
    co_await RotateLocalTo(*m_turnNode, {11, -12, 0}, 0.35f, Ease::InOutExpo);
}

// Lights up the next beam.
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

// Makes the texture of the cracks from thin lines. Most packs are never opened, so this waits until it is needed.
void BoosterPack::GenerateCracksTexture()
{
    if (m_cracks->GetSharedMaterial().GetMainTexture()) return;
    if (const auto lines = Texture::Load(m_cracksTemp)) m_cracks->GetMaterial().SetMainTexture(SpreadCracks(*lines));
}

void BoosterPack::Fracture()
{
    KillTweens(*m_animNode);
    HideBeams();
    m_whole->SetActive(false);
    m_fractureNode->GetObject().SetActive(true);
    for (const auto& node : {m_bookFractureNode, m_bandFractureNode, m_gemFractureNode})
        for (SpritePiece* piece : node->GetComponentsInChildren<SpritePiece>())
            Throw(*piece, node == m_gemFractureNode); // the pieces of the gem only fly upwards
    for (const Ref<ParticleSystem>& burst : m_bursts)
        burst->Play();
}

void BoosterPack::Throw(SpritePiece& piece, bool upwards)
{
    constexpr float FlightTime = 1.5f, Reach = 500, Spin = 1500;

    Transform& transform = piece.GetTransform();
    const Vector3 position = transform.GetLocalPosition();
    const float distance = glm::length(position);
    const Vector3 direction = distance > 0 ? position / distance : Vector3(0); // a piece in the very middle only spins
    // Ten times as far up or down as to the side.
    const Vector3 flight(direction.x, 10 * (upwards ? std::abs(direction.y) : direction.y), direction.z);
    const auto spin = [] { return Random::Range(-Spin, Spin); };
    MoveLocalTo(transform, position + Reach * flight, FlightTime);
    ScaleTo(transform, 0, FlightTime);
    RotateBy(transform, {spin(), spin(), spin()}, FlightTime);
}

void BoosterPack::GatherPieces()
{
    constexpr float Shrunk = 0.93f; // leaves gaps between the pieces, to be seen when the pack bursts

    const float size = 1 / m_fractureNode->GetLocalScale().x; // makes the pieces as large as the whole pack
    for (SpritePiece* piece : m_fractureNode->GetObject().GetComponentsInChildren<SpritePiece>(IncludeInactive)) {
        Transform& transform = piece->GetTransform();
        KillTweens(transform);
        transform.SetLocalPosition(Vector3(piece->GetMiddle() * size, 0));
        transform.SetLocalRotation(Quaternion(1, 0, 0, 0));
        transform.SetLocalScale(Vector3(Shrunk * size));
    }
    m_fractureNode->GetObject().SetActive(false);
    m_whole->SetActive(true);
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
    m_opening->Sample(m_opening->GetClip(), 0); // shows the closed pack
    HideBeams();
    GatherPieces();
}

void BoosterPack::HideBeams()
{
    for (const auto* beams : {&m_glowBeam, &m_gemGlowBeam})
        for (const auto& beam : *beams)
            beam->GetObject().SetActive(false);
}
