#pragma once

#include "platform/motion/Keys.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// One value of one object over the time of a clip.
struct ClipTrack {
    std::string object;    // path below the clip's player; empty: the player's own object
    std::string component; // its class, where several have the field
    std::string field;     // "position", "rotation", "scale", "active" or a published one
    int first = 0;         // the first of a vector's or colour's numbers that it sets
    int count = 0;         // how many it sets; 0 for texts and assets, which change at their keys

    std::vector<Key<Vector4>> keys;
    std::vector<JsonValue> values; // as written in the file, one for each key
};

// Calls an operation of the components on an object; see `Component::CallOperation`.
struct ClipCall {
    float time = 0;
    std::string object;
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
// A position or scale of two numbers leaves z alone. A rotation is three Euler angles, or one about z; it may pass 360.
// ".x" … ".a" behind a field sets one of its numbers. A colour of six digits leaves the alpha alone. Numbers are
// reached in-out-sine unless their key names another ease; whole numbers, flags, texts and assets change at their keys.
struct Clip {
    std::string name;
    float length = 0; // "length", or the last key's time
    bool loops = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipCall> calls; // by time

    static constexpr std::string_view AssetPrefix = "clip";
    // Null if there is none or if it has a mistake, which is in the log. The same one each time.
    static std::shared_ptr<const Clip> Load(std::string_view name);
    static std::vector<std::string> Names();
};

void ReadValue(const JsonValue& json, Clip& clip);
