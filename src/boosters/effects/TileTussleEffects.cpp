#include "boosters/effects/TileTussleEffects.h"

#include "boosters/BoosterExecutionState.h"
#include "boosters/effects/EffectFactory.h"
#include "effects/LightningArcEffect2.h"
#include "match/board/BoardSquare.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>
#include <utility>

REGISTER_COMPONENT(TileTussleEffect)
REGISTER_COMPONENT(TileLightningTussleEffect)
REGISTER_COMPONENT(TileParticleTrail)

namespace {

constexpr float Pi = 3.1415927f;
constexpr float TimeBetweenTiles = 0.15f;
constexpr float LandingTime = 0.5f;
constexpr float TimeToKnock = 0.3f; // seconds from the start of the sound "TILE_LAND" until its knock
constexpr float ShadowInAir = 0.07f, ShadowAtRest = 0.29f; // alphas
constexpr float TrailFadeTime = 1.5f;

// The way of one tile that circles round the middle of the screen.
class Orbit {
public:
    explicit Orbit(size_t index)
        : m_speed(Random::Range(1.0f, 1.2f) * (index % 2 == 0 ? -Pi : Pi)),
          m_sway(80 * Random::Range(0.85f, 1.9f)),
          m_swaySpeed(Random::Range(0.5f, 1.5f)),
          m_angle(0.75f * Pi + Random::Range(0.5f, 1.5f) * 0.35f * static_cast<float>(index))
    {
    }

    Vector3 Advance(float seconds)
    {
        m_time += seconds;
        m_angle += m_speed * seconds;
        const float radius = 240 + m_sway * std::cos(m_time * m_swaySpeed);
        return {std::cos(m_angle) * radius, std::sin(m_angle) * radius, -200};
    }

private:
    float m_speed, m_sway, m_swaySpeed, m_angle;
    float m_time = 0;
};

} // namespace

// ---- the tiles ----

void TileTussleEffect::OnStart()
{
    std::vector<RunningSequence> flights;
    for (const Ref<SceneObject>& target : targets)
        if (auto* tile = target ? target->GetComponent<ActiveLetterTile>() : nullptr) {
            if (!IsLocalPlayer()) tile->ObfuscateLetterAndScore(); // its face is seen as it spins
            flights.push_back(StartSequence(Fly(tile, flights.size())));
        }
    StartSequence(EndAfter(std::move(flights)));
}

Sequence TileTussleEffect::Fly(Ref<ActiveLetterTile> tile, size_t index)
{
    co_await Seconds(TimeBetweenTiles * static_cast<float>(index));
    if (!tile) co_return;
    const SceneObject* const home = tile->GetObject().GetParent(); // where it will land
    // False once something else moves the tile: the player's finger, or a new parent.
    const auto isFlying = [&] { return tile && !tile->IsDragged() && tile->GetObject().GetParent() == home; };

    Orbit orbit(index);
    const Vector3 start = tile->GetTransform().GetPosition();
    const Vector3 spin(Random::Range(-240.0f, -200.0f), Random::Range(-380.0f, -170.0f),
                       Random::Range(-300.0f, -100.0f)); // degrees per second
    Vector3 position = start;
    tile->FadeShadow(/*duration=*/1, ShadowInAir);
    // If the word is submitted meanwhile, its tiles land at once.
    for (float time = 0; isFlying() && !tile->IsLockedOnBoard() && time < m_minimumDuration; co_await NextFrame()) {
        time += Time::Delta();
        position = Lerp(start, orbit.Advance(Time::Delta()), EaseAt(Ease::InOutSine, std::min(time, 1.0f)));
        Transform& transform = tile->GetTransform();
        transform.SetPosition(position);
        transform.SetLocalRotation(transform.GetLocalRotation() * FromEulerAngles(spin * Time::Delta()));
    }
    if (isFlying()) {
        tile->FadeShadow(/*duration=*/1, ShadowAtRest);
        RotateLocalTo(tile->GetTransform(), Vector3(0, 0, 0), LandingTime, Ease::OutBack);
        ScaleTo(tile->GetTransform(), 1, LandingTime, Ease::InOutCubic);
        CallLater(LandingTime - TimeToKnock, [tile] {
            if (tile && !tile->IsDragged()) EffectFactory::PlaySound("TILE_LAND", &tile->GetObject());
        });
    }
    for (float time = 0; isFlying() && time < LandingTime; co_await NextFrame()) {
        time += Time::Delta();
        const float done = EaseAt(Ease::InOutSine, std::min(time / LandingTime, 1.0f));
        const Vector3 end = home ? home->GetTransform().GetPosition() : start;
        tile->GetTransform().SetPosition(Lerp(orbit.Advance(Time::Delta()), end, done));
    }
    if (isFlying()) Land(*tile);
    if (tile && !IsLocalPlayer()) tile->UnobfuscateLetterAndScore();
    if (!executionState) co_return;
    // The first tile that lands ends the sparks of all tiles, and the lightning.
    executionState->TriggerEvent(TussleSignal::ParticleTrailStop);
    executionState->TriggerEvent(TussleSignal::LightningStop);
}

void TileTussleEffect::Land(ActiveLetterTile& tile) const
{
    // Only the word that the local player's booster has laid on the board is marked and scored.
    if (!IsLocalPlayer() || !tile.IsPlayedForNextMove()) return;
    tile.SetTileHighlight(/*highlightActive=*/true, /*correctWord=*/true);
    // Now that the tile has landed, the board may score the word.
    tile.GetBoardSquare()->SetContainedTileWithoutPlacement(&tile, /*sendSquareModified=*/true);
}

// ---- lightning ----

void TileLightningTussleEffect::OnStart()
{
    if (executionState) executionState->onExecutionEvent.Add(this, &TileLightningTussleEffect::OnExecutionEvent);
    StartSequence(Flash());
}

void TileLightningTussleEffect::OnExecutionEvent(const std::string& name)
{
    if (m_waitForEvent && name == TussleSignal::LightningStop) m_effectRunning = false;
}

Sequence TileLightningTussleEffect::Flash()
{
    const double start = Time::Now();
    while (m_effectRunning && (m_waitForEvent || Time::Now() - start <= m_duration)) {
        GetRandomTargets();         // lets the lightning leap between two tiles
        if (targets.empty()) break; // without tiles, no signal will end the lightning
        co_await Seconds(Random::Range(0.25f, 0.5f));
    }
    DestroyWithDelay(0);
}

void TileLightningTussleEffect::GetRandomTargets()
{
    std::erase_if(targets, [](const Ref<SceneObject>& target) { return !target; });
    const auto count = static_cast<int32_t>(targets.size());
    if (count < 2) return;
    const int32_t first = Random::Range(0, count);
    const int32_t second = (first + Random::Range(1, count)) % count;
    m_lightningArc->target1 = targets[first]->GetTransform();
    m_lightningArc->target2 = targets[second]->GetTransform();
}

// ---- sparks ----

void TileParticleTrail::OnStart()
{
    auto* tile = GetFirstTarget<ActiveLetterTile>();
    if (!tile) {
        DestroyWithDelay(0);
        return;
    }
    m_tileTarget = targets.front();
    if (executionState) executionState->onExecutionEvent.Add(this, &TileParticleTrail::OnExecutionEvent);
    m_sparkSystem->SetSurface(&tile->GetTilebackMesh());
    m_sparkSystem->SetStartColors(m_sparksColor1, m_sparksColor2);
    m_smokeSystem->SetStartColors(m_smokeColor1, m_smokeColor2);
    m_sparkSystem->Play();
    m_smokeSystem->Play();
}

void TileParticleTrail::OnUpdate()
{
    if (m_tileTarget)
        GetTransform().SetPosition(m_tileTarget->GetTransform().GetPosition());
    else
        Fade();
}

void TileParticleTrail::OnExecutionEvent(const std::string& name)
{
    if (name == TussleSignal::ParticleTrailStop) Fade();
}

void TileParticleTrail::Fade()
{
    if (std::exchange(m_isFading, true)) return;
    m_sparkSystem->Stop();
    m_smokeSystem->Stop();
    DestroyWithDelay(TrailFadeTime);
}
