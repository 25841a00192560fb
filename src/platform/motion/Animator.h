#pragma once

#include "platform/motion/ClipPlayer.h"

#include <string>
#include <string_view>
#include <vector>

// A way from one state to another.
struct AnimatorExit {
    // The condition: "Show" while the flag "Show" is set, "!Show" while it isn't, the name of a trigger once the
    // trigger is set, or nothing for the end of the state's clip.
    std::string when;
    std::string to;      // the name of the next state
    float crossFade = 0; // seconds
    FIELDS(AnimatorExit, when, to, crossFade)
};

struct AnimatorState {
    std::string name;
    std::string tag;
    std::shared_ptr<const Clip> clip;
    std::vector<AnimatorExit> exits; // the first whose condition is met is taken
    FIELDS(AnimatorState, name, tag, clip, exits)
};

// A clip player with states, each with a clip. Flags and triggers lead from one state to the next. Whenever the
// animator is enabled, it begins in its first state, without flags. A single exit needs no list. A popup that appears
// when "Show" is set:
//
//     {"type": "Animator", "m_states": [
//         {"name": "hidden", "tag": "Hidden", "exits": {"when": "Show", "to": "appearing"}},
//         {"name": "appearing", "clip": "clip:popup_show",
//          "exits": [{"when": "!Show", "to": "leaving"}, {"to": "shown"}]},
//         {"name": "shown", "tag": "Showing", "exits": {"when": "!Show", "to": "leaving"}},
//         {"name": "leaving", "clip": "clip:popup_hide", "exits": {"to": "hidden"}}]}
class Animator : public ClipPlayer {
public:
    // Sets or clears a flag.
    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    // Sets a trigger, which stays set until an exit has used it.
    void SetTrigger(std::string_view name);

    const std::string& GetState() const; // the name of the present state
    const std::string& GetTag() const;   // the tag of the present state, such as "Showing"

protected:
    void OnEnable() override;
    void OnClipsAdvanced() override;

private:
    bool IsConditionMet(const AnimatorExit& exit) const;
    void Enter(size_t state, float crossFade);

    std::vector<AnimatorState> m_states;

    size_t m_state = 0;                  // the index of the present state
    PlayingClip m_playing;               // the clip of the present state
    std::vector<std::string> m_flags;    // those that are set
    std::vector<std::string> m_triggers; // those that are set
    PUBLISH(Animator, ClipPlayer, m_states)
};
