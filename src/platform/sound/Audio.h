#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>

class SceneObject;
class SoundOutput;

// Sounds by the name of what happened: Audio::Post("TILE_LAND"). What it sounds like is a recipe in assets/sounds; an
// event without one is silent and logged once.
//
// "AUDIO_MUTE" and "AUDIO_UNMUTE" switch the world's sound.
namespace Audio {

// `emitter` is the object that the sound comes from, to be heard a little to its side.
void Post(std::string_view event, const SceneObject* emitter = nullptr);

// What was posted in this world, oldest first, muted or not; the last thousand. For tests.
struct PostedEvent {
    std::string name;
    std::string emitter; // the object's name; empty without one
};
const std::deque<PostedEvent>& Posted();
int CountPosted(std::string_view event);

// Makes the world audible. Without an output it only keeps the list above.
void SetOutput(std::shared_ptr<SoundOutput> output);
// Pauses all sounds, for as long as the game can't be seen.
void SetPaused(bool paused);

} // namespace Audio
