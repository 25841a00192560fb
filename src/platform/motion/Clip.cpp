#include "platform/motion/Clip.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <map>

namespace {

struct ClipLibrary {
    std::map<std::string, std::string, std::less<>> files; // paths, by the clips' names
    std::map<std::string, std::shared_ptr<const Clip>, std::less<>> clips;

    ClipLibrary()
    {
        for (const std::filesystem::path& path : Resources::List("clips", ".json"))
            files.emplace(path.stem(), path);
    }
};

const WorldValue<ClipLibrary> s_library;

std::shared_ptr<const Clip> LoadFile(const std::string& name, const std::string& path)
{
    std::string error = "can't be read";
    const auto resource = Resources::Load(path);
    if (auto clip = resource ? ReadJson<Clip>(resource->Text(), &error) : std::nullopt) {
        clip->name = name;
        return std::make_shared<Clip>(std::move(*clip));
    }
    Debug::LogError(path + ": " + error);
    return nullptr;
}

constexpr int AllNumbers = -1;

// Reads what a track changes, such as "face/light:Sprite.m_color.a", or "position" for the clip player's own object.
// Returns the index of the one number that the track changes (3 for the "a"), or `AllNumbers`, which is negative.
int ReadTarget(std::string_view target, ClipTrack& track)
{
    int part = AllNumbers;
    if (target.size() > 2 && target[target.size() - 2] == '.')
        if (const size_t index = std::string_view("xyzwrgba").find(target.back()); index != std::string_view::npos) {
            part = static_cast<int>(index % 4); // 0 for x and r … 3 for w and a
            target.remove_suffix(2);
        }
    const size_t dot = target.rfind('.');
    track.field = target.substr(dot == std::string_view::npos ? 0 : dot + 1);
    std::string_view object = dot == std::string_view::npos ? std::string_view() : target.substr(0, dot);
    if (const size_t colon = object.find(':'); colon != std::string_view::npos) {
        track.component = object.substr(colon + 1);
        object = object.substr(0, colon);
    }
    if (object != ".") track.object = object; // "." is the clip player's own object, as is nothing
    return part;
}

// Reads a number, a flag, a vector or a colour. Returns how many numbers the value has: 0 if it is something else, such
// as a text.
int ReadNumbers(const JsonValue& json, Vector4& numbers)
{
    if (json.IsBool()) {
        numbers.x = json.AsBool() ? 1.0f : 0.0f;
        return 1;
    }
    if (json.IsNumber()) {
        numbers.x = static_cast<float>(json.AsNumber());
        return 1;
    }
    if (json.IsArray() && json.Size() >= 2 && json.Size() <= 4) {
        for (size_t i = 0; i < json.Size(); ++i)
            ReadValue(json[i], numbers[static_cast<int>(i)]);
        return static_cast<int>(json.Size());
    }
    const std::string_view text = json.AsText();
    if ((text.size() == 6 || text.size() == 8) && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos) {
        Color color;
        ReadValue(json, color);
        numbers = {color.r, color.g, color.b, color.a};
        return text.size() == 6 ? 3 : 4;
    }
    return 0;
}

ClipTrack ReadTrack(std::string_view target, const JsonValue& json)
{
    ClipTrack track;
    const int part = ReadTarget(target, track);
    track.count = 4; // becomes that of the key with the fewest numbers
    ReadKeys(json, Ease::InOutSine, [&](float time, const JsonValue& value, Ease ease) {
        Vector4 numbers(0);
        track.count = std::min(track.count, ReadNumbers(value, numbers));
        track.keys.push_back({time, numbers, ease});
        track.values.push_back(value);
    });
    if (part >= 0 && track.count != 1) throw JsonError(json, "expects one number a key");

    // A "scale" of one number sets all three axes. A rotation of one number sets one of the three Euler angles; the
    // others are then 0, as a track can't leave them as they are.
    const bool isRotation = track.field == "rotation";
    if (track.count == 1 && (isRotation || (track.field == "scale" && part < 0))) {
        track.count = 3;
        for (Key<Vector4>& key : track.keys) {
            const float number = key.value.x;
            key.value = Vector4(isRotation ? 0 : number);
            if (isRotation) key.value[part < 0 ? 2 : part] = number; // without ".x" or ".y", the angle about z
        }
    } else if (part >= 0) {
        track.first = part;
    }
    return track;
}

} // namespace

std::shared_ptr<const Clip> Clip::Load(std::string_view name)
{
    ClipLibrary& library = *s_library;
    if (const auto known = library.clips.find(name); known != library.clips.end()) return known->second;
    const auto file = library.files.find(name);
    const auto clip = file == library.files.end() ? nullptr : LoadFile(file->first, file->second);
    library.clips.emplace(name, clip);
    return clip;
}

std::vector<std::string> Clip::Names()
{
    std::vector<std::string> names;
    for (const auto& [name, path] : s_library->files)
        names.push_back(name);
    return names;
}

void ReadValue(const JsonValue& json, Clip& clip)
{
    if (!json.IsObject()) throw JsonError(json, "expects an object");
    for (size_t i = 0; i < json.Size(); ++i) {
        constexpr std::string_view Members[] = {"about", "tracks", "calls", "length", "loops"}; // "about" is a comment
        if (std::ranges::find(Members, json.Name(i)) == std::end(Members))
            throw JsonError(json[i], "a clip has \"tracks\", \"calls\", \"length\" and \"loops\"");
    }

    const JsonValue tracks = json["tracks"];
    for (size_t i = 0; i < tracks.Size(); ++i) {
        clip.tracks.push_back(ReadTrack(tracks.Name(i), tracks[i]));
        clip.length = std::max(clip.length, clip.tracks.back().keys.back().time);
    }
    if (const JsonValue calls = json["calls"]; calls.Exists())
        ReadKeys(calls, Ease::Linear, [&](float time, const JsonValue& value, Ease) {
            const std::string_view call = value.AsText(); // "Land", or "lock.Snap" for an object below the player's
            const size_t dot = call.rfind('.');
            const bool isOwn = dot == std::string_view::npos;
            clip.calls.push_back({time, std::string(isOwn ? "" : call.substr(0, dot)),
                                  std::string(isOwn ? call : call.substr(dot + 1))});
            clip.length = std::max(clip.length, time);
        });
    if (const JsonValue length = json["length"]; length.Exists()) ReadValue(length, clip.length);
    clip.loops = json["loops"].AsBool();
    if (clip.loops && clip.length <= 0) throw JsonError(json, "loops without a length");
}
