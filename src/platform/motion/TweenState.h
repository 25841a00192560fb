#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"

#include <memory>
#include <vector>

// The state that all handles of one tween share.
struct TweenState {
    Ref<Component> target;
    bool hasTarget = false;
    Tween::Motion motion;
    std::function<void()> onComplete;
    Ease ease = Ease::OutQuad;
    Elastic elastic;
    int parts = 1;
    float delay = 0;
    double duration = 0;
    double start = 0;
    bool ended = false;
    bool released = false;

    struct Step {
        double at;
        std::shared_ptr<TweenState> tween;
    };
    std::vector<Step> steps; // of a sequence
    bool isStep = false;     // a sequence moves it

    // Makes a tween that runs from now on.
    static std::shared_ptr<TweenState> Start(Component* target, double duration);

    bool IsOver() const { return ended || (hasTarget && !target); }
    // Moves the tween to where it is that many seconds after its start.
    void Advance(double time);
    void Finish();
    void Stop();
    // Gives back what its functions hold.
    void Release();
};
