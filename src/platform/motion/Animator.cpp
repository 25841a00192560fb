/*
 * Runs a state machine on top of the clip player. Setting a flag or a trigger only records its
 * name; the state changes when `OnClipsAdvanced` next checks the present state's exits. `Enter`
 * then stores the new state and plays its clip, whose end can in turn meet an exit without a
 * condition.
 */
#include "platform/motion/Animator.h"

#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(Animator)

void Animator::SetBool(std::string_view name, bool value)
{
    // A name is listed at most once, so erasing one entry clears the flag.
    const auto found = std::ranges::find(m_flags, name);
    if (value && found == m_flags.end())
        m_flags.emplace_back(name);
    else if (!value && found != m_flags.end())
        m_flags.erase(found);
}

bool Animator::GetBool(std::string_view name) const { return std::ranges::find(m_flags, name) != m_flags.end(); }

void Animator::SetTrigger(std::string_view name)
{
    if (std::ranges::find(m_triggers, name) == m_triggers.end()) m_triggers.emplace_back(name);
}

const std::string& Animator::GetState() const
{
    // Static, because the caller gets a reference that must outlive the call.
    static const std::string none;
    return m_states.empty() ? none : m_states[m_state].name;
}

const std::string& Animator::GetTag() const
{
    static const std::string none;
    return m_states.empty() ? none : m_states[m_state].tag;
}

void Animator::OnEnable()
{
    ClipPlayer::OnEnable();
    m_flags.clear();
    m_triggers.clear();
    if (!m_states.empty()) Enter(0, 0); // the first state, without a cross-fade
}

void Animator::OnClipsAdvanced()
{
    if (m_states.empty()) return;
    // Takes one exit at most per call. It must return after `Enter`, as the loop runs over the
    // exits of the state just left.
    for (const AnimatorExit& exit : m_states[m_state].exits) {
        if (!IsConditionMet(exit)) continue;
        std::erase(m_triggers, exit.when); // a trigger is used only once
        const auto next = std::ranges::find(m_states, exit.to, &AnimatorState::name);
        if (next == m_states.end())
            return Debug::LogError("the animator's state \"" + GetState() + "\" leads to \"" + exit.to +
                                       "\", which doesn't exist",
                                   &GetObject());
        return Enter(static_cast<size_t>(next - m_states.begin()), exit.crossFade);
    }
}

bool Animator::IsConditionMet(const AnimatorExit& exit) const
{
    if (exit.when.empty()) return !m_playing.IsPlaying(); // also true in a state without a clip
    // Looks at flags only: with "!Show", a set trigger named "Show" makes no difference.
    if (exit.when[0] == '!') return !GetBool(std::string_view(exit.when).substr(1));
    return GetBool(exit.when) || std::ranges::find(m_triggers, exit.when) != m_triggers.end();
}

void Animator::Enter(size_t state, float crossFade)
{
    m_state = state;
    if (!m_states[state].clip) Stop(); // without a clip, `Play` would leave the last state's playing
    m_playing = Play(m_states[state].clip, crossFade);
}
