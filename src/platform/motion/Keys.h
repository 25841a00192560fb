#pragma once

#include "platform/motion/Ease.h"
#include "platform/objects/Math.h"
#include "platform/objects/PublishedField.h"

#include <vector>

// A value at a time, and how the value gets there from the key before.
template <class T>
struct Key {
    float time = 0;
    T value{};
    Ease ease = Ease::Linear;
};

// Returns the value at a time between the keys; before the first key and after the last, the value of that key.
template <class T>
T ValueAt(const std::vector<Key<T>>& keys, float time)
{
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time)
        ++next;
    if (keys.empty()) return T{};
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    const Key<T>& from = keys[next - 1];
    const Key<T>& to = keys[next];
    const float duration = to.time - from.time;
    return Lerp(from.value, to.value, EaseAt(to.ease, (time - from.time) / duration, duration));
}

// Reads keys such as [[0, 1], [0.5, 3, "OutBack"]]: the time, the value and, unless it is the default, the ease. Calls
// `addKey` for each of them.
template <class AddKey>
void ReadKeys(const JsonValue& json, Ease defaultEase, AddKey addKey)
{
    if (!json.IsArray() || json.Size() == 0) throw JsonError(json, "expects a list of keys, [time, value]");
    float last = -1;
    for (size_t i = 0; i < json.Size(); ++i) {
        const JsonValue key = json[i];
        if (!key.IsArray() || key.Size() < 2 || key.Size() > 3) throw JsonError(key, "expects [time, value, ease]");
        float time = 0;
        ReadValue(key[0], time);
        if (time < 0 || time < last) throw JsonError(key, "comes before the key above it");
        last = time;
        Ease ease = defaultEase;
        if (key.Size() == 3) ReadValue(key[2], ease);
        addKey(time, key[1], ease);
    }
}

template <class T>
void ReadValue(const JsonValue& json, std::vector<Key<T>>& keys)
{
    std::vector<Key<T>> read;
    ReadKeys(json, Ease::Linear, [&](float time, const JsonValue& value, Ease ease) {
        T parsed{};
        ReadValue(value, parsed);
        read.push_back({time, parsed, ease});
    });
    keys = std::move(read);
}
