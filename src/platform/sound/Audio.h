#pragma once

#include <string>
#include <string_view>
#include <vector>

class SceneObject;

// Sounds by the name of what happened: Audio::Post("TILE_LAND"). What an event sounds like is a recipe in
// assets/sounds; one without a recipe is silent and logged once. An event may also stop another's sound.
//
// "AUDIO_MUTE" and "AUDIO_UNMUTE" switch the world's sound.
namespace Audio {

// `emitter` is the object that it comes from; the sound stays within the screen whatever its place.
void Post(std::string_view event, const SceneObject* emitter = nullptr);

void SetMuted(bool muted);
bool IsMuted();

// What was posted in this world, oldest first, muted or not. For tests; the last thousand.
struct PostedEvent {
    std::string name;
    std::string emitter; // name of the object; empty without one
};
const std::vector<PostedEvent>& Posted();
int CountPosted(std::string_view event);

} // namespace Audio
