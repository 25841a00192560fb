/*
 * Shows beams, a meteor and lightning that strike a target. `OnStart` places the effect and builds
 * its mesh where it needs one, then starts a sequence that animates material values or the
 * position over `m_duration`. `OnUpdate` runs beside that sequence and does what has no end of its
 * own, such as scrolling a texture or giving the bolt a new shape. The sequences finish by
 * destroying the effect, except for a healing beam started by `ManualStart`, which is only
 * deactivated.
 */
#include "boosters/effects/TargetEffects.h"

#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "profile/TilebackLoader.h"

#include <algorithm>

REGISTER_COMPONENT(TargetBeamEffect)
REGISTER_COMPONENT(TargetHealingBeamEffect)
REGISTER_COMPONENT(TargetMeteorEffect)
REGISTER_COMPONENT(LightningBoltEffect)

namespace {

constexpr float FadeTime = 1;
constexpr float FlareTime = 3;
constexpr int AboveAll = 1000;    // a sorting order
constexpr int FramesPerShape = 4; // for which the lightning keeps its shape
constexpr float NoJitter = 0, FullJitter = 1;

// Places a beam on its target. The beam leans away from the middle of the screen.
void StandOn(const SceneObject& target, Transform& beam)
{
    // Read once, so a beam placed here stays put if its target moves.
    const Vector3 position = target.GetTransform().GetPosition();
    beam.SetPosition(position);
    beam.SetLocalEulerAngles({0, 0, BeamShape::LeanAt(position.x)});
}

} // namespace

// Builds a flat strip with its foot on the local origin, so that moving or turning the object
// moves or turns the beam about its foot. `width` is half the width of the foot, and `topTaper`
// multiplies it for the top: a width of 10 and a taper of 2 give a foot from -10 to 10 and a top
// from -20 to 20.
void BeamShape::Build(MeshRenderer& renderer) const
{
    const float top = width * topTaper;
    Mesh& mesh = renderer.GetMesh();
    mesh.positions = {{-width, 0, 0},       {0, 0, 0},         {width, 0, 0},
                      {-top, length, topZ}, {0, length, topZ}, {top, length, topZ}};
    mesh.uvs = {{0, 0}, {0.5f, 0}, {1, 0}, {0, 1}, {0.5f, 1}, {1, 1}};
    // All four triangles meet in corner 1, the middle of the foot, and are wound the same way.
    mesh.triangles = {0, 3, 1, 3, 4, 1, 4, 5, 1, 5, 2, 1};
}

// ---- beam ----

void TargetBeamEffect::OnStart()
{
    const SceneObject* target = GetFirstTarget();
    if (!target) {
        DestroyWithDelay(0);
        return;
    }
    StandOn(*target, GetTransform());
    BeamShape{m_beamWidth, m_beamLength, m_beamTopZ, m_topTaper}.Build(*m_meshRenderer);
    // The front runs from the middle of the beam to just above its foot. Corners 0 to 2 are the foot, 3 to 5 the top.
    const std::vector<Vector3>& corners = m_meshRenderer->GetMesh().positions;
    // This reads the corners, so the mesh has to be built first. With a width of 100, a length of
    // 1000, a taper of 1 and a top z of 0, the front runs from (0, 600, 0) to (-50, 100, 0).
    beamFrontStartPosition = (corners[2] + corners[3]) / 2.0f + Vector3(0, 100, 0);
    beamFrontEndPosition = (corners[0] + corners[1]) / 2.0f + Vector3(0, 100, 0);
    // A random start keeps beams that appear together from showing the same pattern.
    m_startTextureOffset = Random::Range(0.0f, 1.0f);
    StartSequence(Shine());
}

void TargetBeamEffect::OnUpdate()
{
    m_totalTime += Time::Delta();
    m_meshRenderer->GetMaterial().SetVector("_TextureOffset", Vector4(m_startTextureOffset, 2 * m_totalTime, 0, 0));
}

Sequence TargetBeamEffect::Shine()
{
    Material& beam = m_meshRenderer->GetMaterial();
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        beam.SetFloat("_Motion", 1 - done); // the part that is still hidden
        m_beamFrontMeshRenderer->GetTransform().SetLocalPosition(
            Lerp(beamFrontStartPosition, beamFrontEndPosition, std::min(done, 1.0f)));
        m_beamFrontMeshRenderer->GetMaterial().SetFloat("_Fade", 2 * done);
    }
    // The front and the particles end here, while the beam itself takes another `FadeTime` to go.
    m_beamFrontMeshRenderer->SetEnabled(false);
    m_particleSystem->Stop();
    for (float time = 0; time < FadeTime; co_await NextFrame()) {
        time += Time::Delta();
        // The curve is given seconds, which are also the finished part only because `FadeTime` is
        // 1. Another value would need a division.
        beam.SetFloat("_Fade", m_fadeCurve.At(time));
    }
    DestroyWithDelay(0);
}

// ---- coloured beam ----

void TargetHealingBeamEffect::OnStart()
{
    if (GetFirstTarget()) {
        CreateMesh();
        Begin();
    } else if (executionState) {
        DestroyWithDelay(0); // only outside a booster's run, a beam without a target waits for `ManualStart`
    }
}

// Starts a beam that `OnStart` left waiting. The fields are set first because `CreateMesh` reads
// the top's z and taper. The object is kept, inactive, when the animation ends.
void TargetHealingBeamEffect::ManualStart(float topTaper)
{
    m_beamTopZ = 0;
    m_topTaper = topTaper;
    m_destroyWhenComplete = false;
    CreateMesh();
    Begin();
    m_meshRenderer->SetSortingOrder(AboveAll);
}

void TargetHealingBeamEffect::CreateMesh()
{
    const SceneObject* target = GetFirstTarget();
    if (target) GetTransform().SetPosition(target->GetTransform().GetPosition());
    const auto* back =
        target && m_parentToTile ? target->GetComponentInChildren<TilebackLoader>(IncludeInactive) : nullptr;
    // The beam gets its new parent before it is turned, because the lean below is a local rotation
    // and so depends on the parent.
    if (back) GetObject().SetParent(back->GetObject().GetParent());
    BeamShape{m_beamWidth, m_beamLength, m_beamTopZ, m_topTaper}.Build(*m_meshRenderer);
    // A fixed direction is in world angles and needs no target. Without either, the rotation stays
    // as it was.
    if (!m_useTargetForDirection)
        GetTransform().SetEulerAngles(m_direction);
    else if (target)
        GetTransform().SetLocalEulerAngles({0, 0, BeamShape::LeanAt(target->GetTransform().GetPosition().x)});
}

void TargetHealingBeamEffect::Begin()
{
    Material& beam = m_meshRenderer->GetMaterial();
    beam.SetColor("_Color2", m_innerColor);
    beam.SetColor("_Color1", m_outerColor);
    m_startTextureOffset = Random::Range(0.0f, 1.0f);
    StartSequence(ExecuteAnimation());
}

void TargetHealingBeamEffect::OnUpdate()
{
    m_totalTime += Time::Delta();
    m_meshRenderer->GetMaterial().SetVector(
        "_TextureOffset", Vector4(m_startTextureOffset, 0.025f * m_totalTime, 0.01f * m_totalTime, 0));
    // A beam meant to be parented to its tile is left out here; the others copy the target's
    // position each frame.
    if (const SceneObject* target = GetFirstTarget(); target && !m_parentToTile)
        GetTransform().SetPosition(target->GetTransform().GetPosition());
}

Sequence TargetHealingBeamEffect::ExecuteAnimation()
{
    Material& beam = m_meshRenderer->GetMaterial();
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        const float strength = m_fadeCurve.At(done);
        beam.SetFloat("_Motion", 1 - done); // the part that is still hidden
        beam.SetFloat("_Fade", strength);
        beam.SetFloat("_Alpha", strength);
    }
    if (m_destroyWhenComplete)
        DestroyWithDelay(0);
    else
        GetObject().SetActive(false);
}

// ---- meteor ----

void TargetMeteorEffect::OnStart()
{
    // The position is passed by value, so the meteor still lands if its target moves or disappears
    // during the fall.
    if (const SceneObject* target = GetFirstTarget())
        StartSequence(Fall(target->GetTransform().GetPosition()));
    else
        DestroyWithDelay(0);
}

Sequence TargetMeteorEffect::Fall(Vector3 endPosition)
{
    const Vector3 startPosition = endPosition + Vector3(900, 400, 0); // beyond the right edge of the screen
    GetTransform().SetPosition(startPosition);
    m_smokeSystem->Play();
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        // The limit of 1 makes the last step land exactly on the end position, even after a long
        // frame.
        GetTransform().SetPosition(Lerp(startPosition, endPosition, std::min(time / m_duration, 1.0f)));
    }
    m_smokeSystem->Stop();
    // Only the sprite disappears on impact. The object has to stay for `FlareTime`, while the
    // flare fades out.
    m_spriteRenderer->SetEnabled(false);
    m_flare->GetTransform().SetLocalScale({4, 4, 1});
    AlphaTo(*m_flare, 0, FlareTime);
    DestroyWithDelay(FlareTime);
}

// ---- lightning ----

void LightningBoltEffect::OnStart()
{
    const SceneObject* target = GetFirstTarget();
    if (!target) {
        DestroyWithDelay(0);
        return;
    }
    StandOn(*target, GetTransform());
    // The first shape is straight, and `OnUpdate` replaces it with jittered ones.
    Build(NoJitter);
    StartSequence(Fade());
}

void LightningBoltEffect::OnUpdate()
{
    // After a rebuild the counter is 1. The next three frames see 1, 2 and 3 and return, and the
    // fourth sees 4 and builds again, so each shape lasts four frames. The mesh is empty if there
    // was no target, and then nothing is built.
    if (counter++ < FramesPerShape || m_meshRenderer->GetMesh().positions.empty()) return;
    Build(FullJitter);
    counter = 1; // this frame counts already
}

// Builds the mesh of the bolt. Its foot stands still, its top jitters most.
void LightningBoltEffect::Build(float jitter)
{
    // One value for the whole bolt, so the texture shifts as a piece with each new shape.
    const float scroll = jitter * Random::Range(0.0f, 1.0f);
    Mesh& mesh = m_meshRenderer->GetMesh();
    mesh.Clear();
    for (int32_t i = 0; i <= m_segments; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(m_segments); // 0 at the foot, 1 at the top
        // With a beam width of 10 and full jitter, a row halfway up moves by up to 10 to either
        // side, and the top by up to 20.
        const float aside = jitter * 2 * part * Random::Range(-1.0f, 1.0f) * m_beamWidth;
        // The taper is added to 1 here, unlike in `BeamShape::Build`: 0.5 makes the top one and a
        // half times as wide as the foot, not half as wide.
        const float halfWidth = m_beamWidth * (part * m_topTaper + 1);
        mesh.positions.emplace_back(aside - halfWidth, part * m_beamLength, part * m_beamTopZ);
        mesh.positions.emplace_back(aside + halfWidth, part * m_beamLength, part * m_beamTopZ);
        mesh.uvs.emplace_back(0, scroll + part);
        mesh.uvs.emplace_back(1, scroll + part);
        if (i == 0) continue;
        // Each row adds two corners. For i = 1 this is 0, and the triangles join corners 0 and 1
        // to 2 and 3.
        const auto previous = static_cast<uint32_t>(2 * i - 2); // first corner of the segment
        mesh.triangles.insert(mesh.triangles.end(),
                              {previous, previous + 2, previous + 1, previous + 1, previous + 2, previous + 3});
    }
}

Sequence LightningBoltEffect::Fade()
{
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        // Changes only the material, so the fade goes on smoothly while `OnUpdate` swaps the
        // shapes.
        m_meshRenderer->GetMaterial().SetFloat("_Alpha", m_alphaCurve.At(time / m_duration));
    }
    DestroyWithDelay(0);
}
