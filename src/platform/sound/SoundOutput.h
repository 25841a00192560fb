#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

// Plays sound files on the machine's loudspeakers.
class SoundOutput {
public:
    // Logs a warning and returns null on a machine without sound.
    static std::shared_ptr<SoundOutput> Open();
    virtual ~SoundOutput() = default;

    // `event` is the name by which `Stop` finds the sound; if it begins with "MUSIC_", the file is music, which
    // replaces the music that plays. `side`: where the sound comes from, from -1 at the left edge of the screen to 1 at
    // the right.
    virtual void Play(std::string_view event, const std::filesystem::path& file, bool loops, float side) = 0;
    // Fades out all sounds that were played for the event.
    virtual void Stop(std::string_view event) = 0;
    // Muted sounds go on, but can't be heard.
    virtual void SetMuted(bool muted) = 0;
    // Paused sounds are resumed where they were.
    virtual void SetPaused(bool paused) = 0;
};
