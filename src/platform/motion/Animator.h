#pragma once

#include "platform/motion/ClipPlayer.h"

#include <string>
#include <string_view>
#include <vector>

// A way out of a state. `when`: "Show" while the flag is set, "!Show" while it isn't, the name of a trigger, or nothing
// for the end of the state's clip.
struct AnimatorExit {
    std::string when;
    std::string to;
    float crossFade = 0;
    FIELDS(AnimatorExit, when, to, crossFade)
};

struct AnimatorState {
    std::string name;
    std::string tag;
    std::shared_ptr<const Clip> clip;
    std::vector<AnimatorExit> exits; // the first that holds is taken
    FIELDS(AnimatorState, name, tag, clip, exits)
};

// A clip player that goes from clip to clip by itself, as flags and triggers ask. It begins in its first state whenever
// it is enabled. A popup that appears while "Show" is set:
//
//     {"type": "Animator", "m_states": [
//         {"name": "hidden", "tag": "Hidden", "exits": {"when": "Show", "to": "appearing"}},
//         {"name": "appearing", "clip": "clip:popup_show", "exits": [{"when": "!Show", "to": "leaving"}, {"to":
//         "shown"}]},
//         {"name": "shown", "tag": "Showing", "exits": {"when": "!Show", "to": "leaving"}},
//         {"name": "leaving", "clip": "clip:popup_hide", "exits": {"to": "hidden"}}]}
class Animator : public ClipPlayer {
public:
    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    // Holds until an exit has used it.
    void SetTrigger(std::string_view name);

    const std::string& GetState() const;
    // Of the state it is in: "Showing", "Hidden".
    const std::string& GetTag() const;

protected:
    void OnEnable() override;
    void OnMoved() override;

private:
    bool Holds(const AnimatorExit& exit) const;
    void Enter(size_t state, float crossFade);

    std::vector<AnimatorState> m_states;

    size_t m_state = 0;
    PlayingClip m_playing;
    std::vector<std::string> m_flags; // that are set
    std::vector<std::string> m_triggers;
    PUBLISH(Animator, ClipPlayer, m_states)
};
