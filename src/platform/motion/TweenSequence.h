#pragma once

#include "platform/motion/Tween.h"

// Tweens one after another or side by side, as one tween. It ends with its owner.
//
//     TweenSequence(*this)
//         .Append(ScaleTo(tile, 1.2f, 0.3f))
//         .Join(MoveTo(tile, target, 0.3f))
//         .AppendInterval(0.5f)
//         .AppendCallback([this] { Refresh(); });
class TweenSequence : public Tween {
public:
    explicit TweenSequence(Component& owner);

    // Begins when all before it have ended.
    TweenSequence& Append(const Tween& tween);
    TweenSequence& AppendInterval(float seconds);
    TweenSequence& AppendCallback(std::function<void()> function);
    // Begins together with what was appended last.
    TweenSequence& Join(const Tween& tween);

private:
    TweenSequence& Insert(double at, const Tween& tween);
    double m_lastAppended = 0;
};
