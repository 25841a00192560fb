#include "platform/sound/Audio.h"

#include "platform/drawing/Screen.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"
#include "platform/sound/SoundOutput.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>
#include <utility>
#include <vector>

namespace {

constexpr size_t MostPosted = 1000; // how many of the last events are kept for `Posted`

struct Sound {
    bool loops = false;
    bool rises = false;                          // the versions are notes of a melody; see `NextVersion`
    std::vector<std::string> stops;              // events whose sounds this one ends
    std::vector<std::string> unless;             // this sound isn't played shortly after one of these events' sounds
    std::vector<std::filesystem::path> versions; // files that are played in turn

    size_t next = 0;        // index of the version to play next
    bool isPlaying = false; // only for sounds that loop
    double lastTime = -1;   // when a version was played last, by the world's clock
    int64_t lastFrame = -1; // the frame in which the event was handled last
};

// Reads sounds/index.txt, with lines such as "TIME_RAN_OUT TIME_RAN_OUT.wav stops RUNNING_OUT_OF_TIME".
std::map<std::string, Sound, std::less<>> ReadSounds()
{
    std::map<std::string, Sound, std::less<>> sounds;
    const auto index = Resources::Load("sounds/index.txt");
    if (!index) {
        Debug::LogError("the game has no sounds: sounds/index.txt is missing");
        return sounds;
    }
    std::istringstream lines{std::string(index->Text())};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        Sound& sound = sounds[word];
        while (words >> word) {
            if (word.ends_with(".wav")) sound.versions.push_back(Resources::Folder() / "sounds" / word);
            if (word == "loop") sound.loops = true;
            if (word == "rises") sound.rises = true;
            if (word == "stops" && words >> word) sound.stops.push_back(word);
            if (word == "unless" && words >> word) sound.unless.push_back(word);
        }
    }
    return sounds;
}

struct AudioState {
    std::map<std::string, Sound, std::less<>> sounds = ReadSounds();
    std::set<std::string, std::less<>> missing; // events without a sound, which have been logged
    std::deque<Audio::PostedEvent> posted;
    std::shared_ptr<SoundOutput> output;
    bool muted = false;
};

const WorldValue<AudioState> s_audio;

void SetMuted(bool muted)
{
    s_audio->muted = muted;
    if (s_audio->output) s_audio->output->SetMuted(muted);
}

bool WasJustHeard(const std::string& event)
{
    constexpr double Moment = 0.4; // seconds
    const auto found = s_audio->sounds.find(event);
    return found != s_audio->sounds.end() && Time::Now() - found->second.lastTime < Moment;
}

// From -1 for the left edge of the screen to 1 for the right.
float SideOf(const SceneObject* emitter)
{
    return emitter ? std::clamp(emitter->GetTransform().GetPosition().x / (Screen::DesignSize.x / 2), -1.0f, 1.0f) : 0;
}

// Returns the file to play now, and notes that it is played. The versions of a sound are played in turn, over and over.
// If the sound `rises`, its last version is repeated instead, until a pause lets the melody begin again.
const std::filesystem::path& NextVersion(Sound& sound)
{
    constexpr double MelodyPause = 0.6; // seconds
    const size_t count = sound.versions.size();
    const double now = Time::Now();
    size_t version = sound.next % count;
    if (sound.rises) version = now - sound.lastTime > MelodyPause ? 0 : std::min(sound.next, count - 1);
    sound.next = version + 1;
    sound.lastTime = now;
    return sound.versions[version];
}

} // namespace

namespace Audio {

void Post(std::string_view event, const SceneObject* emitter)
{
    AudioState& audio = *s_audio;
    audio.posted.push_back({std::string(event), emitter ? emitter->GetName() : ""});
    if (audio.posted.size() > MostPosted) audio.posted.pop_front();

    if (event == "AUDIO_MUTE") return SetMuted(true);
    if (event == "AUDIO_UNMUTE") return SetMuted(false);

    const auto found = audio.sounds.find(event);
    if (found == audio.sounds.end()) {
        if (audio.missing.emplace(event).second) Debug::LogWarning("there is no sound for " + std::string(event));
        return;
    }
    Sound& sound = found->second;
    // A sound is played only once in a frame: playing it twice would only make it louder.
    if (!audio.output || sound.lastFrame == Time::FrameCount() || std::ranges::any_of(sound.unless, WasJustHeard))
        return;
    sound.lastFrame = Time::FrameCount();
    for (const std::string& other : sound.stops) {
        audio.output->Stop(other);
        if (const auto stopped = audio.sounds.find(other); stopped != audio.sounds.end())
            stopped->second.isPlaying = false;
    }
    // Some events only stop other sounds. A sound that loops isn't started again while it plays.
    if (sound.versions.empty() || (sound.loops && std::exchange(sound.isPlaying, true))) return;
    audio.output->Play(event, NextVersion(sound), sound.loops, SideOf(emitter));
}

const std::deque<PostedEvent>& Posted() { return s_audio->posted; }
int CountPosted(std::string_view event)
{
    return static_cast<int>(std::ranges::count(s_audio->posted, event, &PostedEvent::name));
}

void SetOutput(std::shared_ptr<SoundOutput> output)
{
    s_audio->output = std::move(output);
    if (s_audio->output) s_audio->output->SetMuted(s_audio->muted);
}

void SetPaused(bool paused)
{
    if (s_audio->output) s_audio->output->SetPaused(paused);
}

} // namespace Audio
