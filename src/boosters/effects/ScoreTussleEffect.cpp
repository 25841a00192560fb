#include "boosters/effects/ScoreTussleEffect.h"

#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ScoreTussleEffect)

namespace {

constexpr float LongestDelay = 1; // the most seconds before a tile's points leave it
constexpr float SizeInAir = 3;
constexpr float BounceHeight = 200;
constexpr float ReturnSpeed = 1200;
constexpr float ShadowInAir = 0.15f, ShadowAtRest = 0.29f; // alphas
constexpr float BehindTile = 2;                            // in z
constexpr Color ColorInAir = Color::Hex(0xFFEDB3);
constexpr float FirstAngle = 2.3561945f; // 135 degrees

// Picks a place in a ring around the middle of the screen, in front of the tiles.
Vector3 PickPositionInAir(size_t index)
{
    const float angle = FirstAngle + 0.35f * Random::Range(0.5f, 1.5f) * static_cast<float>(index);
    const float radius = 240 + 80 * Random::Range(0.85f, 1.9f) * std::cos(3 * Random::Range(0.5f, 1.5f));
    return {std::cos(angle) * radius, std::sin(angle) * radius, -200};
}

} // namespace

void ScoreTussleEffect::OnStart()
{
    std::vector<RunningSequence> tosses;
    for (const Ref<SceneObject>& target : targets)
        if (auto* tile = target ? target->GetComponent<ActiveLetterTile>() : nullptr)
            tosses.push_back(StartSequence(Toss(tile, tosses.size())));
    StartSequence(EndAfter(std::move(tosses)));
}

Sequence ScoreTussleEffect::Toss(Ref<ActiveLetterTile> tile, size_t index)
{
    TextMesh& text = tile->GetScoreTextMesh();
    Transform& label = text.GetTransform();
    const auto [home, size, color] = tile->GetPointsAtRest(); // `home` is a local position
    const float delay = Random::Range(0.0f, LongestDelay);
    co_await Seconds(delay);
    if (!tile) co_return;

    // Children of the effect, not of the tile, which may be destroyed first.
    SceneObject& glow = SceneObject::Instantiate(*m_glowTemplate, &GetObject());
    SceneObject& sparks = SceneObject::Instantiate(*m_sparkTemplate, &GetObject());
    const auto moveTo = [&](Vector3 position) {
        label.SetPosition(position);
        if (tile->IsFaceDown()) text.SetText("?"); // the points of a face-down tile stay hidden
        // The points are drawn at the depth of their tile, so the glow has to lie behind the tile.
        glow.GetTransform().SetPosition({position.x, position.y, tile->GetTransform().GetPosition().z + BehindTile});
    };

    text.GetMaterial().SetCull(CullMode::None); // the points also stay visible from behind, as they spin
    ColorTo(text, ColorInAir, 0.3f);
    ScaleTo(label, size * SizeInAir, 1, Ease::InOutCubic);
    tile->FadeShadow(/*duration=*/1, ShadowInAir);
    const Vector3 start = label.GetPosition(), inAir = PickPositionInAir(index);
    // Degrees per second about each axis.
    Vector3 spin(Random::Range(-240.0f, -200.0f), Random::Range(-380.0f, -170.0f), Random::Range(-300.0f, -100.0f));
    size_t bounces = 0;
    for (float time = 0; tile && time < m_minimumDuration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = std::min(time / m_minimumDuration, 1.0f);
        moveTo(Lerp(start, inAir, m_lerpCurve.At(done)) + Vector3(0, BounceHeight * m_tossBouceCurve.At(done), 0));
        label.SetLocalRotation(label.GetLocalRotation() * FromEulerAngles(spin * Time::Delta()));
        if (bounces == m_tossBounceTimes.size() || m_tossBounceTimes[bounces] >= done) continue;
        ++bounces;
        spin = -spin; // each bounce reverses the rotation
        sparks.GetTransform().SetPosition(label.GetPosition());
        sparks.GetComponent<ParticleSystem>()->Play();
    }
    co_await Seconds(LongestDelay - delay); // the points of all tiles come back together

    if (tile) {
        const Vector3 from = label.GetPosition();
        const auto homeInWorld = [&] { return label.GetObject().GetParent()->GetTransform().TransformPoint(home); };
        const float duration = std::max(glm::distance(from, homeInWorld()) / ReturnSpeed, 0.01f);
        tile->FadeShadow(/*duration=*/1, ShadowAtRest);
        KillTweens(label); // after a long frame, the tweens of the way up may still run
        KillTweens(text);
        RotateLocalTo(label, Vector3(0, 0, 0), duration, Ease::OutBack);
        ScaleTo(label, size, duration, Ease::InOutCubic);
        ColorTo(text, color, duration, Ease::InCubic);
        tile->Refresh(); // shows the new points
        for (float time = 0; tile && time < duration; co_await NextFrame()) {
            time += Time::Delta();
            moveTo(Lerp(from, homeInWorld(), m_lerpCurve.At(std::min(time / duration, 1.0f))));
        }
    }
    if (tile) {
        label.SetLocalPosition(home);
        text.SetColor(color);
        text.GetMaterial().SetCull(CullMode::Back);
        tile->Refresh(); // replaces the "?" of a face-down tile
    }
    glow.Destroy();
    sparks.Destroy();
}
