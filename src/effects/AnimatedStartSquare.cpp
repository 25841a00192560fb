#include "effects/AnimatedStartSquare.h"

#include "platform/motion/Tweens.h"

REGISTER_COMPONENT(AnimatedStartSquare)

void AnimatedStartSquare::StartAnimation()
{
    GetTransform().SetLocalPosition({0, 20, 100}); // its position in the template
    m_renderer->SetMaterial(m_flashingMaterial);
    m_renderer->GetMaterial().SetVector("_Center", Vector2(GetTransform().GetPosition()));
    StopAllSequences();
    StartSequence(RepeatSweep());
}

Sequence AnimatedStartSquare::RepeatSweep()
{
    for (;;) {
        // The light runs from the left edge of the square, -1, to the right one, 1.
        m_renderer->GetMaterial().SetFloat("_DistanceOffset", -1);
        MaterialFloatTo(*m_renderer, "_DistanceOffset", 1, /*duration=*/0.35f);
        co_await Seconds(2);
    }
}

void AnimatedStartSquare::AnimateHighlight()
{
    Transform& transform = GetTransform();
    KillTweens(transform);
    transform.SetLocalScale(1);
    // Grows to twice its size within a second, then shrinks back.
    ScaleTo(transform, 2, 1, Ease::OutElastic).OnComplete(this, [&transform] { ScaleTo(transform, 1, 0.5f); });
}
