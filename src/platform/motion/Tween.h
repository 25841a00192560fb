#pragma once

#include "platform/motion/Ease.h"
#include "platform/objects/Ref.h"
#include "platform/objects/Sequence.h"

#include <concepts>
#include <functional>
#include <memory>

class Component;
class SceneObject;
struct TweenState;

// A value that changes over time. `Tweens.h` has functions that start one, such as `MoveTo`. This class is only a
// handle, which may be kept, copied or ignored: the tween runs by itself, until its end or that of its target. A
// sequence can wait for it:
//
//     co_await MoveTo(GetTransform(), target, 0.2f, Ease::OutBounce).SetDelay(0.1f);
//
// The delay counts from the call that makes the tween. The value to start from is read when the delay is over.
class Tween {
public:
    // Called in every frame with the fraction of the way that is done: from 0 to 1, but also beyond that if the ease
    // overshoots. In the last call it is exactly 1.
    using Motion = std::function<void(float done)>;

    Tween() = default;
    Tween(Component& target, float duration, Ease ease, Motion motion);

    Tween SetDelay(float seconds) const;
    Tween SetEase(Ease ease, Elastic elastic = {}) const;
    // Divides the tween into equal parts, each with the ease for itself. `done` then runs from 0 to `count`.
    Tween SetParts(int count) const;

    // Sets the function that is called when the tween reaches its end. A tween that is killed before never calls it.
    Tween OnComplete(std::function<void()> function) const;
    // The same, but calls the function only if `owner` still exists: `OnComplete(this, &Tile::Settle)`.
    template <std::derived_from<Object> Owner, class Function>
    Tween OnComplete(Owner* owner, Function function) const
    {
        return OnComplete([owner = Ref<Owner>(owner), function = std::move(function)]() mutable {
            if (!owner) return;
            if constexpr (std::invocable<Function, Owner*>)
                std::invoke(function, owner.Get());
            else
                function();
        });
    }

    bool IsRunning() const;
    // Ends the tween, with the value as it is now.
    void Kill() const;
    // Ends the tween, with the value at its end, and calls the function of `OnComplete`.
    void Complete() const;

protected:
    friend class TweenSequence;
    explicit Tween(std::shared_ptr<TweenState> state) : m_state(std::move(state)) {}

    std::shared_ptr<TweenState> m_state;
};

// These end all tweens of one component, such as those of a sprite's colour, or of an object with all its components,
// as `Tween::Kill` and `Tween::Complete` do.
void KillTweens(const Component& target);
void KillTweens(const SceneObject& target);
void CompleteTweens(const Component& target);
void CompleteTweens(const SceneObject& target);

namespace SequenceWaits {

class ForTween : public SequenceWait {
public:
    explicit ForTween(Tween tween) : m_tween(std::move(tween)) {}
    bool IsOver() override { return !m_tween.IsRunning(); }

private:
    Tween m_tween;
};

} // namespace SequenceWaits

// Awaiting a tween that has ended takes no time.
class TweenAwaiter : public WaitAwaiter<SequenceWaits::ForTween> {
public:
    using WaitAwaiter::WaitAwaiter;
    bool await_ready() { return IsOver(); }
};
inline TweenAwaiter operator co_await(const Tween& tween) { return TweenAwaiter(tween); }
