#pragma once

#include "platform/motion/Ease.h"
#include "platform/objects/Math.h"
#include "platform/objects/PublishedField.h"

#include <vector>

// What a value is at a time, and how it gets there from the key before.
template <class T>
struct Key {
    float time = 0;
    T value{};
    Ease ease = Ease::Linear;
};

// Before the first key and after the last one the value stays.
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

// [[0, 1], [0.5, 3, "OutBack"], …]: the time, the value and, where it isn't the usual one, the ease.
template <class ReadKeyValue>
void ReadKeyTimes(const JsonValue& json, Ease usual, ReadKeyValue readValue)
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
        Ease ease = usual;
        if (key.Size() == 3) ReadValue(key[2], ease);
        readValue(time, key[1], ease);
    }
}

template <class T>
void ReadValue(const JsonValue& json, std::vector<Key<T>>& keys)
{
    std::vector<Key<T>> read;
    ReadKeyTimes(json, Ease::Linear, [&](float time, const JsonValue& value, Ease ease) {
        T parsed{};
        ReadValue(value, parsed);
        read.push_back({time, parsed, ease});
    });
    keys = std::move(read);
}
