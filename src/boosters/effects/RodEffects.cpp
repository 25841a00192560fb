#include "boosters/effects/RodEffects.h"

#include "effects/CatmullRomSpline.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>
#include <numbers>

REGISTER_COMPONENT(FlagDropEffect)
REGISTER_COMPONENT(DynamiteLobberEffect)

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

constexpr float FallTime = 0.3f, UnfurlDelay = 0.2f, UnfurlTime = 0.4f;
constexpr float WaveTime = 2.2f, BurnTime = 2;
constexpr float FlagPosition = 0.4f; // on the pole, 0 … 1
constexpr int FlagSegments = 10;     // of the cloth's mesh, from the pole to the notched end
constexpr float FlagDrop = 2; // how far the cloth hangs below `FlagPosition`, so that it stays below the pole's end

constexpr Vector3 LobStart{400, -890, -30};
constexpr float LobTime = 1;

// Returns the control points of a rod that stands on the origin and leans by an angle, in radians. The rod goes from
// the second point to the third; the outer two only shape the curve.
std::vector<Vector3> BentRod(float lean, float length)
{
    const float angle = Pi / 2 + lean;
    const Vector3 direction(std::cos(angle), std::sin(angle), 0);
    return {{0, -3 * length, 0}, {0, 0, 0}, direction * length, direction * (2 * length)};
}

// Places an object on the rod, in line with it. `position` is 0 at the foot of the rod and 1 at its end.
void PlaceOnRod(Transform& transform, const CatmullRomCurve& rod, float position)
{
    const Vector3 point = rod.EvaluateSpline(position),
                  ahead = rod.EvaluateSpline(std::min(position + 0.05f, 1.0f)) - point;
    transform.SetLocalPosition({point.x, point.y, transform.GetLocalPosition().z});
    if (ahead != Vector3(0)) transform.SetLocalEulerAngles({0, 0, std::atan2(-ahead.x, ahead.y) * 180 / Pi});
}

} // namespace

// ---- flag ----

void FlagDropEffect::OnStart()
{
    const SceneObject* target = GetFirstTarget();
    if (!target) {
        DestroyWithDelay(0);
        return;
    }
    const Vector3 position = target->GetTransform().GetPosition();
    GetTransform().SetPosition(position);
    GetTransform().SetLocalEulerAngles({0, 0, -0.05f * position.x}); // flags lean away from the middle of the screen
    OnUpdate();                                                      // builds the meshes

    Transform& pole = m_flagpole->GetTransform();
    pole.SetLocalPosition({0, 1200, -400}); // high above the target, and larger, as if near to the viewer
    pole.SetLocalScale(60);
    ScaleTo(pole, 20, FallTime, Ease::Linear); // its size on the target
    MoveLocalTo(pole, {0, 0, 0}, FallTime, Ease::Linear).OnComplete(this, &FlagDropEffect::Land);
}

void FlagDropEffect::Land()
{
    m_time = 0; // the pole begins to sway
    TweenValue(*this, m_bendAmplitude, 0, m_bendDuration, [this](float value) { m_amplitude = value; }, Ease::OutExpo);
    CallLater(UnfurlDelay, [this] {
        Transform& flag = m_flagMeshRenderer->GetTransform();
        flag.SetLocalScale({0, 1.7f, 1}); // still furled
        m_flagMeshRenderer->SetEnabled(true);
        ScaleTo(flag, Vector3(2.2f, 1.7f, 1), UnfurlTime);
        StartSequence(BurnAway());
    });
}

Sequence FlagDropEffect::BurnAway()
{
    co_await Seconds(WaveTime);
    Burn(*m_flagpoleMeshRenderer, m_flagpoleDissolveMaterial);
    Burn(*m_flagMeshRenderer, m_flagDissolveMaterial);
    DestroyWithDelay(BurnTime);
}

void FlagDropEffect::Burn(Renderer& part, const std::shared_ptr<const Material>& material) const
{
    part.SetMaterial(material);
    part.GetMaterial().SetVector("_Center", Vector4(GetTransform().GetPosition(), 0));
    part.GetMaterial().SetFloat("_DissolveValue", 0);
    part.GetMaterial().SetFloat("_Fade", 1);
    MaterialFloatTo(part, "_DissolveValue", 4.5f, BurnTime); // how far the fire comes, in steps of 80 units
    MaterialFloatTo(part, "_Fade", 0.5f, BurnTime);
}

void FlagDropEffect::OnUpdate()
{
    m_time += Time::Delta();
    m_flagpole->CreateSpline(BentRod(m_amplitude * std::sin(m_time * m_bendFrequency), m_length));
    PlaceOnRod(m_flagMeshRenderer->GetTransform(), m_flagpole->GetCurve(), FlagPosition);
    BuildCloth();
}

// Builds the mesh of the flag, whose end is notched. It swings more the farther it is from the pole.
void FlagDropEffect::BuildCloth()
{
    Mesh& cloth = m_flagMeshRenderer->GetMesh();
    cloth.Clear();
    for (int i = 0; i <= FlagSegments; ++i) {
        const float along = static_cast<float>(i) / FlagSegments;
        const float phase = 8 * m_time - 5 * along;
        const float lift = 0.35f * along * std::sin(phase);
        const Color color = Lerp(m_flagColor, m_flagShade, along * (0.5f + 0.5f * std::cos(phase)));
        const float notch = i == FlagSegments ? -1 : 0; // moves the middle corner of the end towards the pole
        for (const auto& [x, y] : {std::pair{0.0f, 5.0f}, {notch, 2.5f}, {0.0f, 0.0f}}) {
            cloth.positions.emplace_back(4 * along + x, y + lift - FlagDrop, 0);
            cloth.uvs.emplace_back(along, y / 5);
            cloth.colors.push_back(color);
        }
        if (i == 0) continue;
        // Join this column of three corners to the previous one.
        const auto previousColumn = static_cast<uint32_t>(cloth.positions.size()) - 6;
        for (const uint32_t corner : {previousColumn, previousColumn + 1})
            cloth.triangles.insert(cloth.triangles.end(),
                                   {corner, corner + 3, corner + 1, corner + 1, corner + 3, corner + 4});
    }
}

// ---- dynamite ----

void DynamiteLobberEffect::OnStart()
{
    OnUpdate(); // builds the fuse
    GetTransform().SetPosition(LobStart);
    MoveTo(GetTransform(), {0, 0, 0}, LobTime, Ease::Linear).OnComplete(this, [this] { GetObject().Destroy(); });
    TweenSequence(*m_dynamite) // towards the viewer, and back
        .Append(MoveLocalTo(*m_dynamite, Axis::Z, -250, LobTime / 2, Ease::OutCubic))
        .Append(MoveLocalTo(*m_dynamite, Axis::Z, -30, LobTime / 2, Ease::InCubic));
}

void DynamiteLobberEffect::OnUpdate()
{
    const float seconds = Time::Delta();
    m_time += seconds;
    m_fuseProgress = std::max(m_fuseProgress - seconds, 0.0f); // the part that hasn't burnt yet
    m_dynamite->SetLocalRotation(m_dynamite->GetLocalRotation() * FromEulerAngles({0, 0, 300 * seconds}));
    // The dynamite looks larger while it is nearer to the viewer. Its scale is 1 where it starts and lands, at z = -30.
    m_dynamite->SetLocalScale(6000 / (m_dynamite->GetLocalPosition().z + 350) / 18.75f);

    m_fuse->CreateSpline(BentRod(m_amplitude * std::sin(m_time * m_bendFrequency), m_length));
    m_fuse->SetStartAndLength(0, std::max(m_fuseProgress, 0.01f));
    PlaceOnRod(m_fuseParticleSystem->GetTransform(), m_fuse->GetCurve(), m_fuseProgress);
}
