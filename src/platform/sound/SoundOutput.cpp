#include "platform/sound/SoundOutput.h"

#include "platform/log/Debug.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <vector>

namespace {

constexpr int Rate = 44100;              // samples a second
constexpr int Channels = 32;             // sounds at a time
constexpr int BufferLength = 512;        // samples: a sound may be delayed by as much
constexpr int AnyChannel = -1;           // to play a sound: a free channel; to stop or pause: all channels
constexpr int Forever = -1;              // for SDL_mixer: the number of repetitions
constexpr size_t MostMemory = 2'000'000; // bytes, for sounds that were played lately and may soon be needed again

class MixerOutput : public SoundOutput {
public:
    MixerOutput() : m_events(Channels) { Mix_AllocateChannels(Channels); }
    ~MixerOutput() override
    {
        Mix_HaltChannel(AnyChannel);
        Mix_HaltMusic();
        Mix_FreeMusic(m_music);
        for (const auto& [file, sound] : m_sounds)
            Mix_FreeChunk(sound.chunk);
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    void Play(std::string_view event, const std::filesystem::path& file, bool loops, float side) override
    {
        if (IsMusic(event)) return PlayMusic(file);
        Mix_Chunk* chunk = Load(file);
        if (!chunk) return;
        const int channel = Mix_PlayChannel(AnyChannel, chunk, loops ? Forever : 0);
        if (channel < 0) return; // all channels are busy: nobody would hear another sound
        m_events[static_cast<size_t>(channel)] = event;

        constexpr float Width = 0.35f; // by how much one side is quieter, at most
        const auto volume = [](float part) { return static_cast<Uint8>(std::lround(255 * part)); };
        Mix_SetPanning(channel, volume(1 - Width * std::max(side, 0.0f)), volume(1 - Width * std::max(-side, 0.0f)));
    }

    void Stop(std::string_view event) override
    {
        constexpr int FadeMilliseconds = 60;
        constexpr int MusicFadeMilliseconds = 800;
        if (IsMusic(event)) Mix_FadeOutMusic(MusicFadeMilliseconds);
        for (int channel = 0; channel < Channels; ++channel)
            if (m_events[static_cast<size_t>(channel)] == event) Mix_FadeOutChannel(channel, FadeMilliseconds);
    }

    void SetMuted(bool muted) override
    {
        Mix_MasterVolume(muted ? 0 : MIX_MAX_VOLUME);
        Mix_VolumeMusic(muted ? 0 : MIX_MAX_VOLUME);
    }
    void SetPaused(bool paused) override
    {
        paused ? Mix_Pause(AnyChannel) : Mix_Resume(AnyChannel);
        paused ? Mix_PauseMusic() : Mix_ResumeMusic();
    }

private:
    struct Sound {
        Mix_Chunk* chunk = nullptr; // null if the file can't be played
        uint64_t lastPlayed = 0;    // the value of `m_plays` at that time
    };

    static bool IsMusic(std::string_view event) { return event.starts_with("MUSIC_"); }

    // Music is read from its file while it plays: loading all of it at once would halt the game.
    void PlayMusic(const std::filesystem::path& file)
    {
        Mix_HaltMusic(); // otherwise the next call would wait until the last music has faded out
        Mix_FreeMusic(m_music);
        m_music = Mix_LoadMUS(file.c_str());
        if (!m_music || Mix_PlayMusic(m_music, Forever) != 0)
            Debug::LogError("can't play " + file.string() + ": " + Mix_GetError());
    }

    Mix_Chunk* Load(const std::filesystem::path& file)
    {
        const auto [entry, isNew] = m_sounds.try_emplace(file.string());
        if (isNew) {
            UnloadOldSounds();
            entry->second.chunk = Mix_LoadWAV(entry->first.c_str());
            if (!entry->second.chunk) Debug::LogError("can't play " + entry->first + ": " + Mix_GetError());
        }
        entry->second.lastPlayed = ++m_plays;
        return entry->second.chunk;
    }

    // If the sounds that aren't playing take up more than `MostMemory`, unloads those that were played longest ago.
    void UnloadOldSounds()
    {
        std::vector<decltype(m_sounds)::iterator> silent;
        size_t memory = 0;
        for (auto sound = m_sounds.begin(); sound != m_sounds.end(); ++sound) {
            if (!sound->second.chunk || IsPlaying(sound->second.chunk)) continue;
            silent.push_back(sound);
            memory += sound->second.chunk->alen;
        }
        std::ranges::sort(silent, {}, [](const auto& sound) { return sound->second.lastPlayed; });
        for (const auto& sound : silent) {
            if (memory <= MostMemory) return;
            memory -= sound->second.chunk->alen;
            Mix_FreeChunk(sound->second.chunk);
            m_sounds.erase(sound);
        }
    }
    static bool IsPlaying(const Mix_Chunk* chunk)
    {
        for (int channel = 0; channel < Channels; ++channel)
            if (Mix_Playing(channel) && Mix_GetChunk(channel) == chunk) return true;
        return false;
    }

    std::map<std::string, Sound> m_sounds; // the loaded sounds, by file
    uint64_t m_plays = 0;                  // how many sounds have been played, for `Sound::lastPlayed`
    Mix_Music* m_music = nullptr;
    std::vector<std::string> m_events; // the event that each channel was used for last
};

} // namespace

std::shared_ptr<SoundOutput> SoundOutput::Open()
{
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        // 2: for stereo.
        if (Mix_OpenAudio(Rate, MIX_DEFAULT_FORMAT, 2, BufferLength) == 0) return std::make_shared<MixerOutput>();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Debug::LogWarning(std::string("the game is silent: ") + SDL_GetError());
    return nullptr;
}
