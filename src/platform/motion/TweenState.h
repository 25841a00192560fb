#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

#include <memory>
#include <vector>

// The state that all handles of one tween share.
struct TweenState {
    Ref<Component> target;
    bool hasTarget = false; // stays true when the target is destroyed, which ends the tween
    Tween::Motion motion;
    std::function<void()> onComplete;
    Ease ease = Ease::OutQuad;
    Elastic elastic;
    int parts = 1; // of the duration, equally long, each with the ease for itself
    float delay = 0;
    double duration = 0;
    double start = 0; // by the world's clock
    bool ended = false;
    bool released = false; // `Release` was called

    struct Step {
        double at; // seconds from the start of the sequence
        std::shared_ptr<TweenState> tween;
    };
    std::vector<Step> steps; // of a `TweenSequence`
    bool isStep = false;     // the tween belongs to a sequence, which advances it

    // Makes a tween and starts it now. The target may be null.
    static std::shared_ptr<TweenState> Start(Component* target, double duration);

    bool IsOver() const { return ended || (hasTarget && !target); }
    // Sets the value to what it is `time` seconds after the start, or ends the tween if that is its end.
    void Advance(double time);
    // Sets the value to that of the end, and calls `onComplete`.
    void Finish();
    // Ends the tween with its value as it is.
    void Stop();
    // Destroys the functions of the ended tween, with all that they have captured.
    void Release();
};
