#pragma once

#include "platform/motion/Keys.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// One value of one object over the time of a clip.
struct ClipTrack {
    std::string object;    // its path from the clip player's object; empty: that object itself
    std::string component; // the type of the component that has the field; empty: the first that has it
    std::string field;     // "position", "rotation", "scale", "active" or a published field
    int first = 0;         // the index of the first number that the track sets: 1 for "position.y"
    int count = 0;         // how many numbers the track sets; 0 for texts and assets

    std::vector<Key<Vector4>> keys;
    std::vector<JsonValue> values; // the value of each key, as written in the file
};

// Calls an operation of the components on an object; see `Component::CallOperation`.
struct ClipCall {
    float time = 0;
    std::string object; // as in `ClipTrack`
    std::string operation;
};

// An authored animation, played by a `ClipPlayer`: assets/clips/**/NAME.json, in templates "clip:NAME".
//
//     {"loops": false,
//      "tracks": {"position.y": [[0, 0], [0.2, 40, "OutBack"]],
//                 "face.rotation": [[0, 0], [0.3, 180]],
//                 "face/light.m_color": [[0, "FFFFFF00"], [0.1, "FFFFFF"]],
//                 "face:Sprite.m_sprite": [[0, "sprite:tile_back"], [0.15, "sprite:tile_own"]]},
//      "calls": [[0.2, "Land"], [0.3, "lock.Snap"]]}
//
// A key is [time, value] or [time, value, ease]. The ease says how the value gets there from the key before; the
// default is InOutSine. Whole numbers, flags, texts and assets jump to a key's value at the key's time.
//
// A position or scale of two numbers leaves z as it is, and a colour of six digits the alpha. A rotation is three Euler
// angles, or only the one about z; angles may exceed 360. ".x" or ".a" behind a field sets that number alone.
struct Clip {
    std::string name;
    float length = 0; // in seconds: "length" in the file, or else the time of the last key or call
    bool loops = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipCall> calls; // by time

    static constexpr std::string_view AssetPrefix = "clip";
    // Returns the same clip each time. Null if there is no such clip, or if its file has a mistake, which is logged.
    static std::shared_ptr<const Clip> Load(std::string_view name);
    static std::vector<std::string> Names(); // of all clips
};

void ReadValue(const JsonValue& json, Clip& clip);
