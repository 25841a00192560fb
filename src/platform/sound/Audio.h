#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>

class SceneObject;
class SoundOutput;

// Plays sounds. Code says only what has happened, such as Audio::Post("TILE_LAND"); what that sounds like is written in
// assets/sounds. An event without a sound is silent, and logged once.
//
// The events "AUDIO_MUTE" and "AUDIO_UNMUTE" switch all sounds of the world off and on.
namespace Audio {

// `emitter`: the object that makes the sound. An object at the left of the screen is heard a little more from the left.
void Post(std::string_view event, const SceneObject* emitter = nullptr);

struct PostedEvent {
    std::string name;
    std::string emitter; // the object's name; empty if there is none
};
// For tests: the last thousand events of this world, the oldest first, muted or not.
const std::deque<PostedEvent>& Posted();
int CountPosted(std::string_view event);

// Makes the world audible. Without an output, events are only listed for `Posted`.
void SetOutput(std::shared_ptr<SoundOutput> output);
// Pauses or resumes all sounds. They are paused while the game can't be seen.
void SetPaused(bool paused);

} // namespace Audio
