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
    void SetMuted(bool muted) override { calls.push_back(muted ? "muted" : "heard"); }
    void SetPaused(bool) override {}
};

} // namespace

TEST(Audio, PlaysByNameAndStopsWhatARecipeSays)
{
    World world;
    const auto output = std::make_shared<RecordingOutput>();
    Audio::SetOutput(output);
    SceneObject& tile = SceneObject::Create("tile");
    tile.GetTransform().SetPosition({200, 0, 0});

    Audio::Post("TILE_LAND", &tile);
    Audio::Post("TILE_LAND", &tile); // at once: heard as one
    Audio::Post("RUNNING_OUT_OF_TIME");
    world.Step();
    Audio::Post("RUNNING_OUT_OF_TIME"); // goes on
    Audio::Post("AUDIO_MUTE");
    Audio::Post("STOP_RUNNING_OUT_OF_TIME");
    Audio::Post("AUDIO_UNMUTE");
    world.Step();
    Audio::Post("RUNNING_OUT_OF_TIME");
    EXPECT_EQ(output->calls, (Calls{"heard", "TILE_LAND.1 right", "RUNNING_OUT_OF_TIME loops", "muted",
                                    "stop RUNNING_OUT_OF_TIME", "heard", "RUNNING_OUT_OF_TIME loops"}));
    EXPECT_EQ(Audio::CountPosted("TILE_LAND"), 2);
    EXPECT_EQ(Audio::Posted().front().emitter, "tile");
}

TEST(Audio, MelodiesRiseAndOthersNeverSoundTheSameTwiceInARow)
{
    World world;
    const auto output = std::make_shared<RecordingOutput>();
    Audio::SetOutput(output);
    const auto hear = [&](std::string_view event, int times, float pause) {
        output->calls.clear();
        for (int i = 0; i < times; ++i) {
            Audio::Post(event);
            world.Step(pause);
        }
        return output->calls;
    };
    const Calls tiles = hear("TILE_LAND", 10, 1);
    EXPECT_EQ(std::ranges::adjacent_find(tiles), tiles.end());

    Calls word = hear("TILE_BUMP_RARE", 8, 0.2f);
    EXPECT_TRUE(std::ranges::is_sorted(word));
    EXPECT_EQ(word.front(), "TILE_BUMP_RARE.1");
    EXPECT_EQ(word[6], "TILE_BUMP_RARE.7");
    EXPECT_EQ(word[7], "TILE_BUMP_RARE.7") << "a long word stays on the highest note";
    world.Step(1);
    EXPECT_EQ(hear("TILE_BUMP_RARE", 1, 0).front(), "TILE_BUMP_RARE.1");
}

TEST(Audio, OfAPopupThatTakesAnothersPlaceOnlyTheOtherIsHeard)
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
    EXPECT_EQ(output->calls, (Calls{"heard", "POPUP_CLOSE.1", "POPUP_CLOSE.2", "POPUP_OPEN.1"}));
}

TEST(Audio, AMissingSoundIsLoggedOnce)
{
    World world;
    const Log::Capture log;
    for (int i = 0; i < 3; ++i)
        Audio::Post("NOBODY_MADE_THIS");
    EXPECT_EQ(log.Count("NOBODY_MADE_THIS"), 1);
}

// Every rendered recipe is heard, short, and never distorted.
TEST(Sounds, AreSoundAndShort)
{
    constexpr size_t Header = 44;
    constexpr double BytesPerSecond = 2 * 44100;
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
        EXPECT_GT(loudest, 2000) << entry.path();
        EXPECT_LT(loudest, 30000) << entry.path();
        const bool isMusic = entry.path().filename().string().starts_with("MUSIC_");
        EXPECT_LT(static_cast<double>(samples.size()) * 2 / BytesPerSecond, isMusic ? 90 : 4) << entry.path();
    }
    EXPECT_GE(count, 14);
}
