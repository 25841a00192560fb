/*
 * Plays what a tile shows and sounds like when it is raised, flipped, bumped, lit or shaken. Clips
 * go through `Play`, whose result, the clip's length, `Bump` and `FlipFace` hand on to their
 * callers. `m_isRaised` and `m_isFaceDown` change as soon as a clip starts, so a repeated request
 * to raise, lower or flip does nothing. The glow and the shadow fade by tweens and a coroutine,
 * and a new fade first ends the one before it. `SetTileHighlight` and `SetBuffed` together see to
 * it that the glow of a pending word and that of a raised score are not lit at once.
 */
#include "effects/RumbleLocalTransform.h"
#include "effects/VelocityAngler.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"

#include <cmath>
#include <utility>

namespace {

// The glow, the buffed glow and the shadow are all coloured through this material property.
constexpr std::string_view Tint = "_TintColor";
constexpr float GlowFadeTime = 0.4f;
constexpr float GlowPopTime = 0.75f;
constexpr float GlowStartScale = 0.9f; // from which the glow of a valid word pops up
constexpr float BlendTime = 0.05f;     // from one clip to the next
constexpr float ResetTime = 0.12f, ShrinkTime = 0.4f;
constexpr float RumbleTime = 0.5f;

} // namespace

float ActiveLetterTile::Play(const std::shared_ptr<const Clip>& clip)
{
    m_animation->Play(clip, BlendTime);
    // The length doesn't include the blend. Without a clip the animation counts as 0 seconds long.
    return clip ? clip->length : 0;
}

// ---- at rest ----

void ActiveLetterTile::ResetAnimationNode()
{
    KillTweens(*m_animationNode);
    // Position and rotation are at rest after 0.12 seconds, but the size only after 0.4, so the
    // node isn't fully at rest before that.
    MoveLocalTo(*m_animationNode, {0, 0, 0}, ResetTime);
    RotateLocalTo(*m_animationNode, Vector3(0, 0, 0), ResetTime);
    ScaleTo(*m_animationNode, 1, ShrinkTime);
}

void ActiveLetterTile::CancelEffect()
{
    ResetAnimationNode();
    Refresh();
}

// ---- up and down ----

void ActiveLetterTile::Raise()
{
    // `exchange` sets the flag and returns its old value, so the clip starts only when the tile
    // wasn't raised. `RaiseOpponent` and `LowerOpponent` use the same flag.
    if (std::exchange(m_isRaised, true)) return;
    Play(m_raiseAnimation);
}

void ActiveLetterTile::Lower()
{
    // A tile that was never raised, such as one that is put on a square without being lifted,
    // passes here without a clip.
    if (!std::exchange(m_isRaised, false)) return;
    Play(m_lowerAnimation);
}

void ActiveLetterTile::RaiseOpponent()
{
    if (std::exchange(m_isRaised, true)) return;
    Play(m_raiseOpponentAnimation);
    // This turns the tile's own transform, not the animation node. With the delay, the tile is
    // upright 0.35 seconds after the call.
    RotateLocalTo(GetTransform(), Vector3(0, 0, 0), 0.25f, Ease::InCubic).SetDelay(0.1f);
}

void ActiveLetterTile::LowerOpponent()
{
    if (!std::exchange(m_isRaised, false)) return;
    Play(m_lowerOpponentAnimation);
    ScaleTo(GetTransform(), 1, 0.25f, Ease::OutCubic);
    RotateLocalTo(GetTransform(), Vector3(0, 0, 0), 0.25f, Ease::OutCubic);
}

// ---- face and back ----

float ActiveLetterTile::Reveal(int32_t wordScore, bool localPlayer)
{
    // The opponent's tiles lie face down until their word is revealed.
    return localPlayer ? Bump(wordScore) : FlipFace(/*shouldBeFaceDown=*/false, wordScore);
}

float ActiveLetterTile::Bump(int32_t wordScore)
{
    // Both limits are exclusive. With the defaults of 30 and 10, a word worth 31 is epic, 30 and
    // 11 are rare, and 10 is basic.
    const bool isEpic = wordScore > m_scoreToShowEpicReveal;
    const bool isRare = wordScore > m_scoreToShowRareReveal;
    Audio::Post(isEpic ? "TILE_BUMP_EPIC" : isRare ? "TILE_BUMP_RARE" : "TILE_BUMP_BASIC", &GetObject());
    return Play(isEpic ? m_epicBumpAnimation : isRare ? m_rareBumpAnimation : m_normalBumpAnimation);
}

float ActiveLetterTile::FlipFace(bool shouldBeFaceDown, int32_t wordScore)
{
    // A tile that already lies as wanted plays nothing and takes 0 seconds. A new tile starts face
    // down, so its first `ShowFace` does play.
    if (std::exchange(m_isFaceDown, shouldBeFaceDown) == shouldBeFaceDown) return 0;
    // Turning face down has a single clip, whatever the word's score, and posts no sound here.
    if (shouldBeFaceDown) return Play(m_flipToFaceDownAnimation);
    if (wordScore < 0) return Play(m_drawAnimation); // the tile is no part of a word
    const bool isEpic = wordScore > m_scoreToShowEpicReveal;
    const bool isRare = wordScore > m_scoreToShowRareReveal;
    Audio::Post(isEpic ? "TILE_FLIP_EPIC" : isRare ? "TILE_FLIP_RARE" : "TILE_FLIP_BASIC", &GetObject());
    return Play(isEpic   ? m_flipToFaceUpEpicAnimation
                : isRare ? m_flipToFaceUpRareAnimation
                         : m_flipToFaceUpBasicAnimation);
}

// The clip is only for show: the tile doesn't count as face down afterwards.
void ActiveLetterTile::PlayFlipAnimation() { Play(m_flipToFaceDownAnimation); }

void ActiveLetterTile::Peek(bool show)
{
    // The tile must still be in the hand, also to end a peek. That is why `OnDragLetterStart`
    // calls `Peek(false)` before it takes the tile out. `m_isFaceDown` stays as it is, so a later
    // reveal still turns the tile over.
    if (m_owner->IsLocalPlayer() || !IsInHand()) return;
    m_isPeekedAt = show;
    Play(show ? m_peekAnimation : m_unPeekAnimation);
}

void ActiveLetterTile::FlipTile(float duration)
{
    m_velocityAngler->TurnOfAt(0); // turns the tilting off at once, since it rotates the same node
    RotateLocalTo(*m_angleVelocityNode, Vector3(-180, 0, 0), duration, Ease::OutCubic);
}

void ActiveLetterTile::HideLetter()
{
    // `Refresh` only sets the texts, so it doesn't bring these two objects back.
    m_letterTextMesh->GetObject().SetActive(false);
    m_scoreTextMesh->GetObject().SetActive(false);
    SetBuffed(false);
}

// ---- light ----

void ActiveLetterTile::SetTileHighlight(bool highlightActive, bool correctWord)
{
    // `SetBuffed` reads this flag too: a score that rises during the highlight gets its mark at
    // once, but its glow only when the highlight ends.
    m_isHighlighted = highlightActive;
    m_isInCorrectWord = correctWord;
    SceneObject& glow = m_glowSprite->GetObject();
    m_buffedGlow->GetObject().SetActive(m_isBuffed && !highlightActive);
    if (!highlightActive) {
        if (!glow.IsActiveSelf()) return;
        KillTweens(glow);
        // Only the alpha fades, so the glow keeps its colour while it disappears. The object stays
        // active until the fade is over.
        MaterialColorTo(*m_glowSprite, Tint, m_glowSprite->GetMaterial().GetColor(Tint).WithAlpha(0), GlowFadeTime)
            .OnComplete([&glow] { glow.SetActive(false); });
        return;
    }

    // A fade-out may still be running, and its completion would switch the glow off again. A glow
    // caught in that fade stays active and goes on from its present colour and size.
    KillTweens(glow);
    if (!glow.IsActiveSelf()) {
        // Starts fully transparent, so that the glow fades in. Only the glow of a valid word
        // starts smaller; at size 1 the pop below is skipped.
        m_glowSprite->GetMaterial().SetColor(Tint, {0, 0, 0, 0});
        glow.GetTransform().SetLocalScale(correctWord ? GlowStartScale : 1);
        glow.SetActive(true);
    }
    MaterialColorTo(*m_glowSprite, Tint, correctWord ? m_highlightCorrectWordColor : m_highlightColor, GlowFadeTime);
    // The glow may have been switched off before it had its full size.
    if (glow.GetTransform().GetLocalScale() != Vector3(1, 1, 1))
        ScaleTo(glow.GetTransform(), 1, GlowPopTime, Ease::OutElastic);
}

void ActiveLetterTile::OnLateUpdate()
{
    // The glow is active only while the tile is buffed and not highlighted, so other tiles do no
    // work here.
    if (!m_buffedGlow->GetObject().IsActiveSelf()) return;
    // Swings between 0.5 and 1, once in about 3.1 seconds. The time since the scene was loaded is
    // the same for all tiles, so they pulse in step.
    const float pulse = 0.75f + 0.25f * static_cast<float>(std::sin(2 * Time::SinceSceneLoad()));
    Material& material = m_buffedGlow->GetMaterial();
    material.SetColor(Tint, material.GetColor(Tint).WithAlpha(pulse));
    // The glow lies behind all tiles, so it isn't a child of the part that rotates.
    m_buffedGlow->GetTransform().SetRotation(GetTilebackgroundMesh().GetTransform().GetRotation());
}

void ActiveLetterTile::EnableDustEffect() { StartSequence(ShowFor(m_dustEffect, /*seconds=*/2)); }

void ActiveLetterTile::EnableEpicDustEffect() { StartSequence(ShowFor(m_epicDustEffect, /*seconds=*/5)); }

// The reference is taken by value, so the coroutine still has its own copy when it resumes after
// the wait.
Sequence ActiveLetterTile::ShowFor(Ref<SceneObject> effect, float seconds)
{
    effect->SetActive(true);
    co_await Seconds(seconds);
    effect->SetActive(false);
}

// ---- shadow ----

void ActiveLetterTile::FadeShadow(float duration, float alpha)
{
    // Two fades at once would both write the alpha in each frame. The new one reads the alpha that
    // the old one had reached, so the shadow doesn't jump.
    m_shadowFade.Stop();
    m_shadowFade = StartSequence(FadeShadowTo(alpha, duration));
}

Sequence ActiveLetterTile::FadeShadowTo(float alpha, float duration)
{
    Material& material = m_shadowSprite->GetMaterial();
    const Color from = material.GetColor(Tint);
    // The time starts at one frame's length, so the first step already shows a change. Fading from
    // 0.4 to 0 in 0.1 seconds gives 0.2 after 0.05 seconds. With a duration of 0 the loop is
    // skipped, and the alpha is set without waiting for a frame.
    for (float time = Time::Delta(); time < duration; time += Time::Delta()) {
        material.SetColor(Tint, from.WithAlpha(Lerp(from.a, alpha, time / duration)));
        co_await NextFrame();
    }
    // The loop ends before it reaches the full duration, so the exact final value is set here.
    material.SetColor(Tint, from.WithAlpha(alpha));
}

// ---- shaking ----

void ActiveLetterTile::RumbleTile() { m_rumbler->DoRumble(RumbleTime); }

// Takes no duration, unlike `RumbleTile`; `StopRumbleTile` is its counterpart.
void ActiveLetterTile::StartRumbleTile() { m_rumbler->StartRumble(); }

void ActiveLetterTile::StopRumbleTile() { m_rumbler->StopRumble(); }
