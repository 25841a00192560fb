/*
 * Keeps the picture in step with the opponent's boosters. `OnStart` catches up with what was
 * played before this component started. After that, `BoosterWasPlayed` picks the boosters that
 * matter and, after a wait, calls `Flash`, which swaps the picture through `Show`. Meanwhile
 * `OnUpdate` sways the reflection by `m_warpSpeed` and `m_warpStrength`, which `Flash` animates.
 */
#include "boosters/cards/MirrorCardEffect.h"

#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/steps/BoosterActionSteps.h"
#include "match/flow/GameFlow.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"
#include "services/boosters/Booster.h"

#include <cmath>

REGISTER_COMPONENT(MirrorCardEffect)

namespace {

constexpr float ArrivalTime = 2;                 // until the other player's card has flown in
constexpr float FlashTime = 0.25f, FadeTime = 2; // until the picture is brightest, and until that light has gone
constexpr float CalmTime = 4;                    // until the water is calm again
constexpr float Sway = 40;                       // of the reflection, at a strength of 1

} // namespace

void MirrorCardEffect::OnStart()
{
    const GameFlow& match = *GameFlow::Instance();
    BoosterExecutor::Of(match).FinishedExecutingBoosterSteps.Add(this, &MirrorCardEffect::BoosterWasPlayed);
    const auto played = BoosterCardManager::Of(match.GetOpponentPlayer()).GetBoostersPlayedSoFar();
    if (const BoosterCard* last = BoosterActionStepActivateBoosterCopy::FindOriginal({played.begin(), played.end()}))
        Show(last->GetBooster()->image);
}

void MirrorCardEffect::OnUpdate()
{
    // Adds up the speed frame by frame, so that a change of speed alters the pace but not the
    // point reached in the swing. At speed 1, a full swing takes about 3.1 seconds.
    m_warpTime = std::fmod(m_warpTime + Time::Delta() * m_warpSpeed, 100.0f);
    // A strength of 0.125 moves the reflection 5 units to each side, and 0.25 moves it 10.
    const float sway = std::sin(2 * m_warpTime) * m_warpStrength * Sway;
    Transform& reflection = m_reflection->GetTransform();
    reflection.SetLocalPosition({sway, reflection.GetLocalPosition().y, 0});
}

void MirrorCardEffect::BoosterWasPlayed(BoosterExecutionWrapper& wrapper)
{
    const Booster& booster = *wrapper.executableBooster->GetBooster();
    if (wrapper.executedByLocalPlayer || booster.boosterInternalName == "mirror" || booster.image.empty()) return;
    // The lambda holds its own copy of the name, so it doesn't depend on `wrapper` after the wait.
    CallLater(ArrivalTime, [this, image = booster.image] { Flash(image); });
}

void MirrorCardEffect::Show(const std::string& image)
{
    m_picture->SetSprite("art_mirror_empty"); // the scene with room for the booster's picture
    for (Sprite* part : {m_copy.Get(), m_reflection.Get()}) {
        part->SetSprite(image);
        part->SetEnabled(true);
    }
}

void MirrorCardEffect::Flash(const std::string& image)
{
    const auto shine = [this](float strength) {
        for (Sprite* part : {m_picture.Get(), m_copy.Get(), m_reflection.Get()})
            part->GetMaterial().SetFloat("_Flash", strength);
    };
    const auto ripple = [this](float strength) {
        // Strength 0 gives the same values as the members' initial ones, so the water ends as it
        // began. Change them together.
        m_warpSpeed = Lerp(1.0f, 4.0f, strength);
        m_warpStrength = Lerp(0.125f, 0.25f, strength);
    };
    // The picture changes after 0.25 seconds, when the light is strongest and covers the swap. The
    // ripple runs alongside: the light has gone after 2.25 seconds, the water is calm after 4.25.
    TweenSequence(*this)
        .Append(TweenValue(*this, 0.0f, 1.0f, FlashTime, shine))
        .AppendCallback([this, image] { Show(image); })
        .Append(TweenValue(*this, 1.0f, 0.0f, FadeTime, shine, Ease::OutExpo));
    TweenSequence(*this)
        .Append(TweenValue(*this, 0.0f, 1.0f, FlashTime, ripple))
        .Append(TweenValue(*this, 1.0f, 0.0f, CalmTime, ripple, Ease::OutExpo));
}
