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

// A change that spreads over time, such as `MoveTo(…)`. This is a light handle: keep it, copy it or drop it. The tween
// runs on its own, ends with its target, and reads as ended from then on. In a sequence:
//
//     co_await MoveTo(GetTransform(), target, 0.2f, Ease::OutBounce).SetDelay(0.1f);
//
// Time counts from the call that made it. What it starts from is read when its delay is over.
class Tween {
public:
    // Takes how much of the way is done: 0 … 1, beyond it where the ease overshoots, exactly 1 at the end.
    using Motion = std::function<void(float done)>;

    Tween() = default;
    Tween(Component& target, float duration, Ease ease, Motion motion);

    Tween SetDelay(float seconds) const;
    Tween SetEase(Ease ease, Elastic elastic = {}) const;
    // Divides the tween into equal parts, each eased by itself. The motion then takes 0 … count.
    Tween SetParts(int count) const;

    // Called once it has reached its end; never if it is killed before. One function a tween.
    Tween OnComplete(std::function<void()> function) const;
    // Only while `owner` is there, for owners that may go before the target: `OnComplete(this, &Tile::Settle)`.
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
    // Stops where it is, or jumps to its end first.
    void Kill(bool complete = false) const;

protected:
    friend class TweenSequence;
    explicit Tween(std::shared_ptr<TweenState> state) : m_state(std::move(state)) {}

    std::shared_ptr<TweenState> m_state;
};

// All tweens of one component (its colour, its material …), or of an object with all its components.
void KillTweens(const Component& target, bool complete = false);
void KillTweens(const SceneObject& target, bool complete = false);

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
