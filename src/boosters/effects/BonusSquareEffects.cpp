#include "boosters/effects/BonusSquareEffects.h"

#include "boosters/BoosterExecutionState.h"
#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/Trail.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "words/BoardLanguageSettings.h"

#include <cmath>
#include <numbers>

REGISTER_COMPONENT(BonusColorEffect)
REGISTER_COMPONENT(BonusSpawnEffect)
REGISTER_COMPONENT(JumpingDropEffect)
REGISTER_COMPONENT(BonusParticleSplashEffect)
REGISTER_COMPONENT(BonusMoveEffect)

using SquareType = BoardTemplate::SquareType;
using TemplateSquare = BoardTemplate::BoardTemplateSquare;

namespace {

constexpr float FullDistance = 2.6f; // the value of "_DistanceOffset" at which the whole bonus can be seen
constexpr float JumpHeight = 400;
constexpr float JumpTime = 1;
constexpr float SplashTime = 2.5f; // until the last particles have gone

// A list on the blackboard has an entry for each instance of an effect. Returns this effect's entry; null if there is
// none.
template <class T>
const T* FindEntry(const BaseEffect& effect, std::string_view key)
{
    if (!effect.executionState) return nullptr;
    const auto* list = effect.executionState->FindOnBlackboard<std::vector<T>>(key);
    const auto index = static_cast<size_t>(effect.instanceNumber);
    return list && index < list->size() ? &(*list)[index] : nullptr;
}

bool HasBonus(const BoardSquare& square, const TemplateSquare& bonus)
{
    switch (bonus.m_squareType) {
    case SquareType::MultiplyLetter:
        return square.GetLetterMultiplier() == bonus.m_multiplier;
    case SquareType::MultiplyWord:
        return square.GetWordMultiplier() == bonus.m_multiplier;
    default: // the start square
        return square.IsStartTile();
    }
}

std::string_view PictureOf(const TemplateSquare& bonus)
{
    const BoardLanguageSettings& language = GameFlow::Instance()->GetLanguageSettings();
    const bool isDouble = bonus.m_multiplier == 2;
    switch (bonus.m_squareType) {
    case SquareType::MultiplyLetter:
        return isDouble ? language.GetDoubleLetterName() : language.GetTripleLetterName();
    case SquareType::MultiplyWord:
        return isDouble ? language.GetDoubleWordName() : language.GetTripleWordName();
    default:
        return "square_start";
    }
}

} // namespace

BonusColorEffect::Pair BonusColorEffect::GetColors(int32_t letterMultiplier, int32_t wordMultiplier) const
{
    if (wordMultiplier == 3) return {TW_innerColor, TW_outerColor};
    if (wordMultiplier == 2) return {DW_innerColor, DW_outerColor};
    if (letterMultiplier == 3) return {TL_innerColor, TL_outerColor};
    if (letterMultiplier == 2) return {DL_innerColor, DL_outerColor};
    return {};
}

// ---- a bonus appears or disappears ----

void BonusSpawnEffect::SetUp(const Settings& settings)
{
    m_duration = settings.duration;
    m_glowDuration = settings.glowDuration;
    m_glowStrength = settings.glowStrength;
    reverseAnimation = settings.reverseAnimation;
}

void BonusSpawnEffect::OnStart()
{
    SceneObject* target = GetFirstTarget();
    m_targetSquare = target ? target->GetComponent<BoardSquare>() : nullptr;
    const auto* bonus = FindEntry<TemplateSquare>(*this, BoosterBlackboard::BonusSquareTemplateList);
    if (!m_targetSquare || !bonus) {
        DestroyWithDelay(0);
        return;
    }
    GetTransform().SetPosition(target->GetTransform().GetPosition());
    m_sprite->SetSprite(PictureOf(*bonus));
    m_sprite->SetMaterial(m_material);
    m_sprite->GetMaterial().SetVector("_TextureCenter", Vector2(GetTransform().GetPosition()));
    m_sprite->SetEnabled(true);
    StartSequence(Flow());
    StartSequence(Glow());
}

void BonusSpawnEffect::OnUpdate() { m_time += Time::Delta(); }

Sequence BonusSpawnEffect::Flow()
{
    m_sprite->GetMaterial().SetFloat("_DistanceOffset", 0);
    if (reverseAnimation) m_targetSquare->HideBonusSquare();
    for (float time = 0; time < m_duration;) {
        time += Time::Delta();
        const float part = (reverseAnimation ? m_duration - time : time) / m_duration;
        // Despite its name, the curve says how much of the bonus can be seen.
        m_sprite->GetMaterial().SetFloat("_DistanceOffset", FullDistance * m_flowSpeedCurve.At(part));
        co_await NextFrame();
    }
}

// Lets the bonus glow, then ends the effect. From then on, a square that has got a bonus shows it without the effect.
Sequence BonusSpawnEffect::Glow()
{
    m_sprite->GetMaterial().SetFloat("_GlowValue", 1);
    for (float time = 0; time < m_glowDuration;) {
        time += Time::Delta();
        const float done = time / m_glowDuration;
        m_sprite->GetMaterial().SetFloat("_GlowValue", (1 - done) * m_glowStrength);
        // The texture moves along x at a changing speed, and along y evenly. `time` and `m_time` run alike.
        m_sprite->GetMaterial().SetVector("_TextureOffset", Vector2(time * m_glowSpeedCurve.At(done), 0.1f * m_time));
        co_await NextFrame();
    }
    m_sprite->SetEnabled(false);
    // If a later card has changed the bonus again, leave the square to that card's effect. `OnStart` has made sure
    // that there is an entry.
    const auto* bonus = FindEntry<TemplateSquare>(*this, BoosterBlackboard::BonusSquareTemplateList);
    if (!reverseAnimation && m_targetSquare && HasBonus(*m_targetSquare, *bonus))
        m_targetSquare->SetupBonusSquareSprites();
    DestroyWithDelay(0.01f);
}

// ---- drop and splash ----

void JumpingDropEffect::OnStart()
{
    SceneObject* target = GetFirstTarget();
    const auto* to = FindEntry<Ref<BoardSquare>>(*this, BoosterBlackboard::BonusSquareTargetPositionList);
    if (!target || !to || !*to) {
        DestroyWithDelay(0);
        return;
    }
    spriteRenderer->SetColor(dropColor);
    spriteRenderer->SetEnabled(true);
    Gradient colors = trailRenderer->GetColors();
    for (size_t i = 0; i < colors.colors.size() && i < 2; ++i)
        colors.colors[i].value = dropColor;
    trailRenderer->SetColors(std::move(colors));

    lastPosition = target->GetTransform().GetPosition();
    GetTransform().SetPosition(lastPosition);
    trailRenderer->Clear();
    DestroyWithDelay(JumpTime + trailRenderer->GetLifetime());
    constexpr int JumpCount = 1;
    JumpTo(GetTransform(), (*to)->GetTransform().GetPosition(), JumpHeight, JumpCount, JumpTime)
        .OnComplete(this, [this] { spriteRenderer->SetEnabled(false); });
}

void JumpingDropEffect::OnUpdate()
{
    // The tip of the drop points in the direction of its flight. But `lastPosition` only follows a drop that also moves
    // sideways: in a jump within one column, the tip points up as long as the drop is above its first square.
    const Vector3 position = GetTransform().GetPosition();
    const Vector3 moved = position - lastPosition;
    float angle = moved.y > 0 ? 90.0f : -90.0f;
    if (moved.x != 0) {
        angle = std::atan2(moved.y, moved.x) * 180 / std::numbers::pi_v<float>;
        lastPosition = position;
    }
    GetTransform().SetEulerAngles({0, 0, angle});
}

void BonusParticleSplashEffect::OnStart()
{
    const auto* square = GetFirstTarget<BoardSquare>();
    if (!square) {
        DestroyWithDelay(0);
        return;
    }
    m_boardSquareTarget = square->GetObject();
    OnUpdate(); // moves the splash to the square
    const Pair pair = GetColors(square->GetLetterMultiplier(), square->GetWordMultiplier());
    Gradient colors = m_particleSystem->GetColorOverLife();
    if (!colors.colors.empty()) colors.colors[0].value = pair.inner;
    if (colors.colors.size() > 1) colors.colors[1].value = pair.outer;
    m_particleSystem->SetColorOverLife(std::move(colors));
    m_particleSystem->Play();
    DestroyWithDelay(SplashTime);
}

void BonusParticleSplashEffect::OnUpdate()
{
    if (m_boardSquareTarget)
        GetTransform().SetPosition(m_boardSquareTarget->GetTransform().GetPosition() + m_positionOffset);
}

// ---- a bonus moves ----

void BonusMoveEffect::OnStart()
{
    const auto* from = FindEntry<Ref<SceneObject>>(*this, BoosterBlackboard::BonusSquareTargetList);
    const auto* bonus = FindEntry<TemplateSquare>(*this, BoosterBlackboard::BonusSquareTemplateList);
    const auto* to = FindEntry<Ref<BoardSquare>>(*this, BoosterBlackboard::BonusSquareTargetPositionList);
    if (targets.empty() || !from || !*from || !bonus || !to || !*to) {
        DestroyWithDelay(0); // there was no room for this bonus
        return;
    }
    const bool isOfWord = bonus->m_squareType == SquareType::MultiplyWord;
    constexpr int32_t None = 1; // the multiplier without a bonus
    const Pair colors = GetColors(isOfWord ? None : bonus->m_multiplier, isOfWord ? bonus->m_multiplier : None);
    StartSequence(Move(*from, *to, colors.inner));
}

Sequence BonusMoveEffect::Move(Ref<SceneObject> from, Ref<BoardSquare> to, Color color)
{
    GetTransform().SetPosition(from->GetTransform().GetPosition());
    // The bonus flows out of its old square, jumps as a drop, and flows into the new square with a splash.
    Create(*m_spawnEffect, *from).SetUp({.duration = 0.75f, .glowDuration = 1, .reverseAnimation = true});
    co_await Seconds(0.55f);
    Create(*m_dropMoveEffect, *from).SetDropColor(color);
    co_await Seconds(0.75f);
    Create(*m_spawnEffect, to->GetObject()).SetUp({.duration = 1, .glowDuration = 1.1f});
    co_await Seconds(0.1f);
    Create(*m_particleSplashEffect, to->GetObject());
    DestroyWithDelay(0);
}

template <class T>
T& BonusMoveEffect::Create(const T& original, SceneObject& target) const
{
    T& effect =
        *SceneObject::Instantiate(original.GetObject(), GetTransform().GetPosition()).template GetComponent<T>();
    effect.SetIsLocalPlayer(IsLocalPlayer());
    effect.executionState = executionState;
    effect.instanceNumber = instanceNumber; // so that `FindEntry` returns the same bonus
    effect.instanceType = EffectInstanceCount::OneForEachTarget;
    effect.targets.emplace_back(target);
    return effect;
}
