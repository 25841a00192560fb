#include "platform/files/Resources.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/sound/SoundOutput.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <span>
#include <vector>

namespace {

using Calls = std::vector<std::string>;

// Notes what would be played, such as "TILE_LAND.1 right".
class RecordingOutput : public SoundOutput {
public:
    Calls calls;

    void Play(std::string_view event, const std::filesystem::path& file, bool loops, float side) override
    {
        EXPECT_TRUE(std::filesystem::exists(file));
        EXPECT_TRUE(file.stem().string().starts_with(event));
        calls.push_back(file.stem().string() + (loops ? " loops" : "") +
                        (side > 0   ? " right"
                         : side < 0 ? " left"
                                    : ""));
    }
    void Stop(std::string_view event) override { calls.push_back("stop " + std::string(event)); }
    void SetMuted(bool muted) override { calls.push_back(muted ? "muted" : "audible"); }
    void SetPaused(bool) override {}
};

} // namespace

TEST(Audio, PlaysAndStopsSoundsByEvent)
{
    World world;
    const auto output = std::make_shared<RecordingOutput>();
    Audio::SetOutput(output); // also tells the output that it is audible
    SceneObject& tile = SceneObject::Create("tile");
    tile.GetTransform().SetPosition({200, 0, 0});

    Audio::Post("TILE_LAND", &tile);
    Audio::Post("TILE_LAND", &tile); // in the same frame: played only once
    Audio::Post("RUNNING_OUT_OF_TIME");
    world.Step();
    Audio::Post("RUNNING_OUT_OF_TIME"); // loops already: isn't started again
    Audio::Post("AUDIO_MUTE");
    Audio::Post("STOP_RUNNING_OUT_OF_TIME");
    Audio::Post("AUDIO_UNMUTE");
    world.Step();
    Audio::Post("RUNNING_OUT_OF_TIME");
    EXPECT_EQ(output->calls, (Calls{"audible", "TILE_LAND.1 right", "RUNNING_OUT_OF_TIME loops", "muted",
                                    "stop RUNNING_OUT_OF_TIME", "audible", "RUNNING_OUT_OF_TIME loops"}));
    EXPECT_EQ(Audio::CountPosted("TILE_LAND"), 2);
    EXPECT_EQ(Audio::Posted().front().emitter, "tile");
}

TEST(Audio, PlaysTheVersionsOfASoundInTurnOrAsAMelody)
{
    World world;
    const auto output = std::make_shared<RecordingOutput>();
    Audio::SetOutput(output);
    // Posts the event several times, with a pause of so many seconds after each, and returns what was played.
    const auto post = [&](std::string_view event, int times, float pause) {
        output->calls.clear();
        for (int i = 0; i < times; ++i) {
            Audio::Post(event);
            world.Step(pause);
        }
        return output->calls;
    };
    const Calls tiles = post("TILE_LAND", 10, 1);
    EXPECT_EQ(std::ranges::adjacent_find(tiles), tiles.end()) << "the same version was played twice in a row";

    // The melody has seven notes, which are the versions of its sound.
    const Calls melody = post("TILE_BUMP_RARE", 8, 0.2f);
    EXPECT_TRUE(std::ranges::is_sorted(melody));
    EXPECT_EQ(melody.front(), "TILE_BUMP_RARE.1");
    EXPECT_EQ(melody[6], "TILE_BUMP_RARE.7");
    EXPECT_EQ(melody[7], "TILE_BUMP_RARE.7") << "the last note isn't repeated at the end of the melody";
    world.Step(1);
    EXPECT_EQ(post("TILE_BUMP_RARE", 1, 0).front(), "TILE_BUMP_RARE.1")
        << "the melody doesn't begin again after a pause";
}

// If a popup opens shortly after another was closed, only the closing is heard. Here this is so in the first round, but
// not in the second, which has a longer pause.
TEST(Audio, LeavesOutASoundShortlyAfterAnother)
{
    World world;
    const auto output = std::make_shared<RecordingOutput>();
    Audio::SetOutput(output);
    for (const float pause : {0.25f, 1.0f}) {
        Audio::Post("POPUP_CLOSE");
        world.Step(pause);
        Audio::Post("POPUP_OPEN");
        world.Step(1);
    }
    EXPECT_EQ(output->calls, (Calls{"audible", "POPUP_CLOSE.1", "POPUP_CLOSE.2", "POPUP_OPEN.1"}));
}

TEST(Audio, LogsAMissingSoundOnce)
{
    World world;
    const Log::Capture log;
    for (int i = 0; i < 3; ++i)
        Audio::Post("NOBODY_MADE_THIS");
    EXPECT_EQ(log.Count("NOBODY_MADE_THIS"), 1);
}

// Checks the files that the build has made from assets/sounds.
TEST(Sounds, AreAudibleUndistortedAndShort)
{
    constexpr size_t Header = 44; // bytes of a WAV file before the samples
    constexpr double SamplesPerSecond = 44100;
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator(Resources::Folder() / "sounds")) {
        if (entry.path().extension() != ".wav") continue;
        ++count;
        const auto file = Resources::Load("sounds/" + entry.path().filename().string());
        ASSERT_GT(file->Bytes().size(), Header) << entry.path();
        std::vector<int16_t> samples((file->Bytes().size() - Header) / 2);
        std::memcpy(samples.data(), file->Bytes().data() + Header, samples.size() * 2);
        int loudest = 0;
        for (const int16_t sample : samples)
            loudest = std::max(loudest, std::abs(int{sample}));
        EXPECT_GT(loudest, 2000) << "too quiet: " << entry.path();
        EXPECT_LT(loudest, 30000) << "so loud that it may be distorted: " << entry.path();
        const bool isMusic = entry.path().filename().string().starts_with("MUSIC_");
        EXPECT_LT(static_cast<double>(samples.size()) / SamplesPerSecond, isMusic ? 90 : 4)
            << "too long: " << entry.path();
    }
    EXPECT_GE(count, 14) << "sounds are missing";
}
