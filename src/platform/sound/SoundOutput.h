#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

// Plays sound files on the machine's loudspeakers.
class SoundOutput {
public:
    // Null, and a line in the log, on a machine without sound.
    static std::shared_ptr<SoundOutput> Open();
    virtual ~SoundOutput() = default;

    // `side` is where the sound comes from: -1 for the left edge of the screen, 1 for the right.
    virtual void Play(std::string_view event, const std::filesystem::path& file, bool loops, float side) = 0;
    virtual void Stop(std::string_view event) = 0;
    // Sounds go on unheard.
    virtual void SetMuted(bool muted) = 0;
    // Sounds stand still.
    virtual void SetPaused(bool paused) = 0;
};
