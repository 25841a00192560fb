#include "platform/motion/Tween.h"

#include "platform/motion/TweenState.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <cmath>

namespace {

// Runs the tweens of a world. A tween that is a step of a sequence is advanced by that sequence.
struct TweenRunner {
    std::vector<std::shared_ptr<TweenState>> tweens;

    // A tween's functions may hold a handle of the same tween: then only `Release` frees their memory.
    ~TweenRunner()
    {
        for (const auto& tween : tweens)
            tween->Release();
    }

    void Step()
    {
        const size_t count = tweens.size(); // tweens that are started meanwhile begin in the next frame
        for (size_t i = 0; i < count; ++i)
            if (TweenState& tween = *tweens[i]; !tween.isStep) tween.Advance(Time::Now() - tween.start);
        // Releasing a tween destroys what its functions have captured, which may start other tweens.
        for (size_t i = 0; i < count; ++i)
            if (TweenState& tween = *tweens[i]; !tween.isStep && tween.IsOver()) tween.Release();
        std::erase_if(tweens, [](const auto& tween) { return tween->isStep || tween->released; });
    }

    using End = void (TweenState::*)(); // `Stop` or `Finish`

    // Ends all tweens whose target is accepted, also those in sequences.
    template <class Accepts>
    void EndTweens(End end, Accepts accepts)
    {
        const size_t count = tweens.size();
        for (size_t i = 0; i < count; ++i)
            if (!tweens[i]->isStep) EndTween(*tweens[i], end, accepts);
    }

    template <class Accepts>
    static void EndTween(TweenState& tween, End end, Accepts accepts)
    {
        if (tween.IsOver()) return;
        if (tween.target && accepts(*tween.target)) return (tween.*end)();
        for (size_t i = 0; i < tween.steps.size(); ++i)
            EndTween(*tween.steps[i].tween, end, accepts);
    }
};

const WorldValue<TweenRunner> s_runner;

[[maybe_unused]] const bool s_hooked = World::AddStepHook(StepPhase::Motion, [](World&, double) { s_runner->Step(); });

constexpr double Rounding = 1e-6; // seconds: sixtieths of a second don't add up exactly

void EndTweensOf(const Component& target, TweenRunner::End end)
{
    s_runner->EndTweens(end, [&](const Component& component) { return &component == &target; });
}

void EndTweensOf(const SceneObject& target, TweenRunner::End end)
{
    s_runner->EndTweens(end, [&](const Component& component) { return &component.GetObject() == &target; });
}

} // namespace

std::shared_ptr<TweenState> TweenState::Start(Component* target, double duration)
{
    const auto state = std::make_shared<TweenState>();
    state->target = target;
    state->hasTarget = target != nullptr;
    state->duration = duration;
    state->start = Time::Now();
    s_runner->tweens.push_back(state);
    return state;
}

void TweenState::Advance(double time)
{
    const double passed = time - delay;
    if (IsOver() || passed + Rounding < 0) return;
    for (size_t i = 0; i < steps.size() && !ended; ++i)
        steps[i].tween->Advance(passed - steps[i].at);
    if (IsOver()) return;
    if (passed + Rounding >= duration) return Finish();
    if (!motion) return;
    const double done = std::max(passed, 0.0) / duration * parts;
    const double partsDone = std::floor(done);
    motion(static_cast<float>(partsDone) +
           EaseAt(ease, static_cast<float>(done - partsDone), static_cast<float>(duration / parts), elastic));
}

void TweenState::Finish()
{
    if (IsOver()) return;
    ended = true; // before any function is called, which may kill this tween again
    for (size_t i = 0; i < steps.size(); ++i)
        steps[i].tween->Finish();
    if (motion) motion(static_cast<float>(parts));
    if (hasTarget && !target) return; // the functions above may have destroyed the target
    if (const auto function = std::exchange(onComplete, nullptr)) function();
}

void TweenState::Stop()
{
    ended = true;
    for (size_t i = 0; i < steps.size(); ++i)
        steps[i].tween->Stop();
}

void TweenState::Release()
{
    ended = true;
    released = true;
    motion = nullptr;
    onComplete = nullptr;
    for (const Step& step : std::exchange(steps, {}))
        step.tween->Release();
}

Tween::Tween(Component& target, float duration, Ease ease, Motion motion)
    : m_state(TweenState::Start(&target, duration))
{
    m_state->ease = ease;
    m_state->motion = std::move(motion);
}

Tween Tween::SetDelay(float seconds) const
{
    if (m_state) m_state->delay = seconds;
    return *this;
}

Tween Tween::SetEase(Ease ease, Elastic elastic) const
{
    if (m_state) {
        m_state->ease = ease;
        m_state->elastic = elastic;
    }
    return *this;
}

Tween Tween::SetParts(int count) const
{
    if (m_state) m_state->parts = count;
    return *this;
}

Tween Tween::OnComplete(std::function<void()> function) const
{
    if (m_state) m_state->onComplete = std::move(function);
    return *this;
}

bool Tween::IsRunning() const { return m_state && !m_state->IsOver(); }

void Tween::Kill() const
{
    if (m_state) m_state->Stop();
}

void Tween::Complete() const
{
    if (m_state) m_state->Finish();
}

void KillTweens(const Component& target) { EndTweensOf(target, &TweenState::Stop); }
void KillTweens(const SceneObject& target) { EndTweensOf(target, &TweenState::Stop); }
void CompleteTweens(const Component& target) { EndTweensOf(target, &TweenState::Finish); }
void CompleteTweens(const SceneObject& target) { EndTweensOf(target, &TweenState::Finish); }
