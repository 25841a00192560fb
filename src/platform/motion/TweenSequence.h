#pragma once

#include "platform/motion/Tween.h"

// Several tweens, one after another or at the same time, that together are one tween. The sequence ends with its owner.
//
//     TweenSequence(*this)
//         .Append(ScaleTo(tile, 1.2f, 0.3f))
//         .Join(MoveTo(tile, target, 0.3f))
//         .AppendInterval(0.5f)
//         .AppendCallback([this] { Refresh(); });
class TweenSequence : public Tween {
public:
    explicit TweenSequence(Component& owner);

    // Adds a tween that begins when all tweens before it have ended.
    TweenSequence& Append(const Tween& tween);
    TweenSequence& AppendInterval(float seconds);
    TweenSequence& AppendCallback(std::function<void()> function);
    // Adds a tween that begins at the same time as what was appended last.
    TweenSequence& Join(const Tween& tween);

private:
    // Times are in seconds from the start of the sequence.
    TweenSequence& Insert(double at, const Tween& tween);
    double m_lastAppended = 0; // when the tween or interval that was appended last begins
};
