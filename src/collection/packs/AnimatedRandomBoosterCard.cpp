/*
 * Animates three pictures on the face of a card through one shared array, `m_spriteTransforms`.
 * Sequences and their tweens change its sizes, offsets and visibility over time, and `OnUpdate`
 * copies the values to the material in each frame. `OnEnable` fills the array before it starts the
 * sequences of the chosen animation, since they read their ranges from it. The pulse of the
 * background bypasses the array and tweens the material directly.
 */
#include "collection/packs/AnimatedRandomBoosterCard.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"

#include <cmath>
#include <string_view>

REGISTER_COMPONENT(AnimatedRandomBoosterCard)

void AnimatedRandomBoosterCard::OnEnable()
{
    // Also resets what an earlier run left in the array, such as a half-dissolved picture.
    Build();
    if (m_animationType == AnimationType::Hoover) {
        StartSequence(Hoover(/*startDelay=*/1));
        return;
    }
    // At a time scale of 1 the pictures start after 0, 1.67 and 3.33 seconds. A round takes 4
    // seconds to grow and 1 to dissolve, so they stay evenly staggered.
    constexpr float Interval = 5.0f / 3; // a picture is visible for 5 seconds, and there are three
    for (size_t i = 0; i < m_spriteTransforms.size(); ++i)
        StartSequence(TheJoker(i, Interval * static_cast<float>(i)));
}

void AnimatedRandomBoosterCard::OnDisable()
{
    // The sequences don't wait for all of their tweens, so those of the pictures are ended
    // separately, once no sequence can start another.
    StopAllSequences();
    KillTweens(*this);
}

void AnimatedRandomBoosterCard::Build()
{
    constexpr float Size = 0.6f;

    // For `Hoover`, the pictures start at their height at rest, the second value of
    // `positionRange`, so the first bob begins without a jump. For `TheJoker`, scale and dissolve
    // stay 0, which hides a picture until its sequence begins.
    if (m_animationType == AnimationType::Hoover)
        m_spriteTransforms = {{{.scale = Vector2(0.75f) * Size,
                                .offset = {0.35f, 0.1f, 0, 0},
                                .rotation = -0.3f,
                                .dissolve = 1, // fully visible
                                .scaleRange = Vector2(0.5f, 0.75f) * Size,
                                .positionRange = {0.2f, 0.1f, 0, 0}},
                               {.scale = Vector2(0.65f) * Size,
                                .offset = {-0.35f, 0.1f, 0, 0},
                                .rotation = 0.4f,
                                .dissolve = 1,
                                .scaleRange = Vector2(0.5f, 0.65f) * Size,
                                .positionRange = {0.2f, 0.1f, 0, 0},
                                .animationDelay = 0.075f},
                               {.scale = Vector2(1.1f, 1) * Size,
                                .dissolve = 1,
                                .scaleRange = Vector2(0.75f, 1.1f) * Size,
                                .positionRange = {0.1f, 0, 0, 0},
                                .animationDelay = 0.125f}}};
    else
        m_spriteTransforms = {{{.scaleRange = Vector2(0.5f, 0.75f) * Size, .positionRange = {0.4f, 0.2f, 0.3f, 0.4f}},
                               {.scaleRange = Vector2(0.5f, 0.75f) * Size, .positionRange = {-0.4f, -0.2f, 0.3f, 0.4f}},
                               {.scaleRange = Vector2(0.75f, 1) * Size, .positionRange = {-0.15f, 0.15f, 0.3f, 0.4f}}}};
}

// Shows a picture again and again: each time it grows at a random position while it sinks, then dissolves.
Sequence AnimatedRandomBoosterCard::TheJoker(size_t index, float startDelay)
{
    // The array has a fixed size and is refilled in place, so this reference stays valid across
    // the waits.
    SpriteTransform& sprite = m_spriteTransforms[index];
    const auto dissolve = [&sprite](float value) { sprite.dissolve = value; };
    co_await Seconds(startDelay * m_timeScale);
    for (;;) {
        // Not awaited: the picture fades in during the first moments of its growth.
        TweenValue(*this, 0, 1, 0.25f * m_timeScale, dissolve);
        // The tween below starts from this size, so it must be set first.
        sprite.scale = Vector2(0.05f);
        sprite.rotation = Random::Range(-0.3f, 0.3f);
        const Vector4 range = sprite.positionRange; // lowest and highest x, then y
        sprite.offset = {Random::Range(range.x, range.y), Random::Range(range.z, range.w), 0, 0};
        const float size = Random::Range(sprite.scaleRange.x, sprite.scaleRange.y);
        co_await TweenValue(
            *this, sprite.scale, Vector2(size), 4 * m_timeScale, [&sprite](Vector2 value) { sprite.scale = value; },
            Ease::OutCubic);
        // Awaited, so the picture is invisible when the next round moves it elsewhere.
        co_await TweenValue(*this, 1, 0, m_timeScale, dissolve);
    }
}

// Lets all pictures bob up and down together, again and again.
Sequence AnimatedRandomBoosterCard::Hoover(float startDelay)
{
    co_await Seconds(startDelay * m_timeScale);
    for (;;) {
        StartSequence(PulseBackground());
        for (size_t i = 0; i < m_spriteTransforms.size(); ++i)
            StartSequence(Bob(i));
        // The sequences above run side by side, and this wait alone sets the rhythm. At a time
        // scale of 1, the slowest bob ends after 0.125 + 0.5 + 2.5 = 3.125 seconds, well before
        // the next round.
        co_await Seconds(5 * m_timeScale);
    }
}

Sequence AnimatedRandomBoosterCard::PulseBackground()
{
    // Takes as long as the rise in `Bob`, and the return as long as the fall, so the background
    // moves in step with the pictures.
    co_await MaterialFloatTo(*m_renderer, "_BackgroundPulse", 0.6f, 0.5f * m_timeScale, Ease::InOutSine);
    co_await MaterialFloatTo(*m_renderer, "_BackgroundPulse", 1, 2 * m_timeScale, Ease::OutElastic);
}

// Raises and shrinks the picture, then lets it spring back. `positionRange` begins with the raised height and the
// height at rest, `scaleRange` holds the two sizes.
Sequence AnimatedRandomBoosterCard::Bob(size_t index)
{
    SpriteTransform& sprite = m_spriteTransforms[index];
    // Starts two tweens but returns only that of the height, so a caller that awaits the result
    // doesn't wait for the size.
    const auto move = [this, &sprite](float height, float size, float moveTime, float sizeTime, Ease ease) {
        TweenValue(
            *this, sprite.scale, Vector2(size), sizeTime * m_timeScale,
            [&sprite](Vector2 value) { sprite.scale = value; }, ease);
        return TweenValue(
            *this, sprite.offset.y, height, moveTime * m_timeScale, [&sprite](float value) { sprite.offset.y = value; },
            ease);
    };
    // The small differences between the delays let the pictures follow each other slightly instead
    // of moving as one.
    if (sprite.animationDelay > 0) co_await Seconds(sprite.animationDelay);
    // The first picture rises from 0.1 to 0.2 and shrinks from 0.75 * 0.6 = 0.45 to 0.5 * 0.6 =
    // 0.3. The fall has to wait for this, as it changes the same values.
    co_await move(sprite.positionRange.x, sprite.scaleRange.x, /*moveTime=*/0.5f, /*sizeTime=*/0.5f, Ease::InOutSine);
    move(sprite.positionRange.y, sprite.scaleRange.y, /*moveTime=*/2, /*sizeTime=*/2.5f, Ease::OutElastic);
}

void AnimatedRandomBoosterCard::OnUpdate()
{
    constexpr float SinkingSpeed = 0.12f; // halves of the face per second

    // Each list needs one name for every picture in the array, in the same order.
    constexpr std::string_view Dissolves[] = {"_SpriteDissolve1", "_SpriteDissolve2", "_SpriteDissolve3"};
    constexpr std::string_view Offsets[] = {"_spriteOffset1", "_spriteOffset2", "_spriteOffset3"};
    constexpr std::string_view Transforms[] = {"_spriteTransform1", "_spriteTransform2", "_spriteTransform3"};

    Material& face = m_renderer->GetMaterial();
    for (size_t i = 0; i < m_spriteTransforms.size(); ++i) {
        SpriteTransform& sprite = m_spriteTransforms[i];
        // The matrix divides by the size, which is still 0 before a picture of `TheJoker` first
        // appears.
        const Vector2 size = glm::max(sprite.scale, Vector2(0.01f));
        const float cosine = std::cos(sprite.rotation), sine = std::sin(sprite.rotation);
        face.SetFloat(Dissolves[i], sprite.dissolve);
        face.SetVector(Offsets[i], sprite.offset);
        // A matrix that turns a position on the face into a position in the picture.
        face.SetVector(Transforms[i], Vector4(cosine / size.x, -sine / size.x, sine / size.y, cosine / size.y));
        // Dividing by the time scale keeps the path equally long at any speed: a round sinks a
        // picture by 0.12 * 5 = 0.6, such as from 0.35 to -0.25. The next round sets a new offset,
        // so the sinking doesn't add up.
        if (m_animationType == AnimationType::TheJoker) sprite.offset.y -= SinkingSpeed * Time::Delta() / m_timeScale;
    }
}
