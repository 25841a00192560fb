#include "platform/motion/Tweens.h"

#include "platform/objects/WorldValue.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <cmath>

namespace {

using Getter = Vector3 (*)(const Transform&);
using Setter = void (*)(Transform&, Vector3);

Vector3 GetPosition(const Transform& transform) { return transform.GetPosition(); }
void SetPosition(Transform& transform, Vector3 value) { transform.SetPosition(value); }
Vector3 GetLocalPosition(const Transform& transform) { return transform.GetLocalPosition(); }
void SetLocalPosition(Transform& transform, Vector3 value) { transform.SetLocalPosition(value); }
Vector3 GetLocalScale(const Transform& transform) { return transform.GetLocalScale(); }
void SetLocalScale(Transform& transform, Vector3 value) { transform.SetLocalScale(value); }
Quaternion GetLocalRotation(const Transform& transform) { return transform.GetLocalRotation(); }
void SetLocalRotation(Transform& transform, Quaternion value) { transform.SetLocalRotation(value); }

// ---- tweens of any position or scale, which `get` and `set` read and write ----

// A tween's function is first called when the delay is over, and only then reads the value to start from.

Tween ChangeTo(Transform& transform, Getter get, Setter set, Vector3 to, float duration, Ease ease)
{
    return TweenValue(
        transform, [&transform, get] { return get(transform); }, to, duration,
        [&transform, set](Vector3 value) { set(transform, value); }, ease);
}

Tween ChangeAxisTo(Transform& transform, Getter get, Setter set, Axis axis, float to, float duration, Ease ease)
{
    const int index = static_cast<int>(axis);
    return TweenValue(
        transform, [&transform, get, index] { return get(transform)[index]; }, to, duration,
        [&transform, get, set, index](float value) {
            Vector3 all = get(transform);
            all[index] = value;
            set(transform, all);
        },
        ease);
}

Tween ChangeAlong(Transform& transform, Getter get, Setter set, std::vector<Vector3> points, float duration, Ease ease,
                  PathKind kind, int resolution)
{
    return Tween(transform, duration, ease,
                 [&transform, get, set, points = std::move(points), kind, resolution,
                  path = std::optional<Path>()](float done) mutable {
                     if (!path) {
                         points.insert(points.begin(), get(transform));
                         path.emplace(std::move(points), kind, resolution);
                     }
                     set(transform, path->At(done));
                 });
}

Tween ChangeInJumps(Transform& transform, Getter get, Setter set, Vector3 to, float height, int count, float duration,
                    Ease ease)
{
    return Tween(transform, duration, ease,
                 [&transform, get, set, to, height, count, from = std::optional<Vector3>()](float done) mutable {
                     if (!from) from = get(transform);
                     // How much of the present jump is done. Each jump is a parabola, `height` high in its middle.
                     const float jump = done < 1 ? std::fmod(done * static_cast<float>(count), 1.0f) : 0;
                     set(transform, Lerp(*from, to, done) + Vector3(0, 4 * height * jump * (1 - jump), 0));
                 });
}

// ---- punches and shakes ----

Vector3 Add(Vector3 value, Vector3 offset) { return value + offset; }
Quaternion Add(Quaternion value, Quaternion offset) { return value * offset; }

// What all punches and shakes of the same value of the same object share, so that their offsets add up.
template <class Value>
struct Swings {
    const Transform* transform;
    Value (*get)(const Transform&);
    std::optional<Value> center; // the value without any offsets
    Value written{};             // what the tweens have set last; if the value differs, other code has changed it
    std::vector<std::weak_ptr<Value>> offsets; // each is held by its punch or shake
};

template <class Value>
const WorldValue<std::vector<std::weak_ptr<Swings<Value>>>> s_swings;

template <class Value>
std::shared_ptr<Swings<Value>> FindOrAddSwings(const Transform& transform, Value (*get)(const Transform&))
{
    auto& all = *s_swings<Value>;
    std::erase_if(all, [](const auto& swings) { return swings.expired(); });
    for (const auto& known : all)
        if (auto swings = known.lock(); swings->transform == &transform && swings->get == get) return swings;
    auto swings = std::make_shared<Swings<Value>>(Swings<Value>{&transform, get});
    all.push_back(swings);
    return swings;
}

// Makes a value swing about its `center`: `offset` returns how far the value is from there. If other code changes the
// value meanwhile, the new value becomes the `center`. `own` is the offset of this tween, one of `swings->offsets`.
template <class Value, class Offset>
Tween::Motion Swinging(Transform& transform, Value (*get)(const Transform&), void (*set)(Transform&, Value),
                       Offset offset)
{
    return
        [=, &transform, swings = std::shared_ptr<Swings<Value>>(), own = std::shared_ptr<Value>()](float done) mutable {
            if (!swings) {
                swings = FindOrAddSwings(transform, get);
                swings->offsets.push_back(own = std::make_shared<Value>());
            }
            const Value current = get(transform);
            if (!swings->center || current != swings->written) swings->center = current;
            *own = offset(done);
            Value value = *swings->center;
            for (const auto& each : swings->offsets)
                if (const auto added = each.lock()) value = Add(value, *added);
            set(transform, value);
            swings->written = get(transform);
        };
}

// `vibrato` is the number of swings a second. There are at least two: one away and one back.
int SwingCount(int vibrato, float duration)
{
    constexpr float Rounding = 0.001f; // the product may be a little less than the whole number that it should be
    return std::max(2, static_cast<int>(static_cast<float>(vibrato) * duration + Rounding));
}

struct Punch {
    Vector3 strength;
    float elasticity; // how far the object swings to the other side, as a part of `strength`
    int count;        // of swings

    // The offset after `done` swings, 0 … `count`: see `Tween::SetParts`.
    Vector3 At(float done) const
    {
        const int index = std::clamp(static_cast<int>(done), 0, count - 1);
        return Lerp(TurningPoint(index), TurningPoint(index + 1), done - static_cast<float>(index));
    }

private:
    // The offset after `index` swings: 0 before the first and after the last.
    Vector3 TurningPoint(int index) const
    {
        if (index == 0 || index == count) return Vector3(0);
        const float fade = 1 - static_cast<float>(index - 1) / static_cast<float>(count);
        return strength * fade * (index % 2 == 1 ? 1 : -elasticity);
    }
};

Tween PunchOf(Transform& transform, Getter get, Setter set, const Punch& punch, float duration)
{
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Vector3>(transform, get, set, [punch](float done) { return punch.At(done); }))
        .SetParts(punch.count);
}

// Shakes have random numbers of their own: those of `Random` must be the same on both players' devices.
const WorldValue<uint32_t> s_shakes(0); // how many there were: each takes the next number as its seed

struct Shake {
    Vector3 strength;
    Shaking shaking;
    int count; // of swings
    uint32_t seed = ++*s_shakes;

    // The offset after `done` swings, 0 … `count`: see `Tween::SetParts`.
    Vector3 At(float done) const
    {
        const int index = std::clamp(static_cast<int>(done), 0, count - 1);
        const Vector3 offset = Lerp(TurningPoint(index), TurningPoint(index + 1), done - static_cast<float>(index));
        return shaking.snapping ? glm::round(offset) : offset;
    }

private:
    // The offset after `index` swings: 0 before the first and after the last.
    Vector3 TurningPoint(int index) const
    {
        if (index == 0 || index == count) return Vector3(0);
        const float fade = shaking.fadeOut ? 1 - static_cast<float>(index - 1) / static_cast<float>(count) : 1;
        const float side = index % 2 == 0 ? 1.0f : -1.0f;
        // Each shake has a random direction, from which its swings differ by up to `randomness`.
        const float angle = glm::radians(180 * Noise(0) + shaking.randomness * Noise(index));
        // x and y give the direction on the screen, and z varies with it.
        return strength * fade * side * Vector3(std::cos(angle), std::sin(angle), std::cos(2 * angle));
    }

    // A random number from -1 to 1, always the same for one swing of one shake.
    float Noise(int index) const
    {
        uint32_t bits = seed * 0x9E3779B9u + static_cast<uint32_t>(index) * 0x85EBCA6Bu;
        bits = (bits ^ bits >> 16) * 0x7FEB352Du;
        bits = (bits ^ bits >> 15) * 0x846CA68Bu;
        return static_cast<float>((bits ^ bits >> 16) >> 8) / static_cast<float>(1 << 23) - 1;
    }
};

// Rotates from one rotation towards the other, the shorter way.
Quaternion Between(Quaternion from, Quaternion to, float done)
{
    if (done == 1) return to;
    // Both ways are equally long if the angle is 180 degrees. Then the sign stays, so that an object that is rotated
    // there and back comes back the same way.
    if (glm::dot(from, to) < -1e-4f) to = -to;
    const Quaternion rotation = to * glm::inverse(from);
    const float sine = glm::length(Vector3(rotation.x, rotation.y, rotation.z));
    if (sine < 1e-6f) return from;
    const float angle = 2 * std::atan2(sine, rotation.w);
    return glm::normalize(glm::angleAxis(angle * done, Vector3(rotation.x, rotation.y, rotation.z) / sine) * from);
}

} // namespace

Tween MoveTo(Transform& transform, Vector3 position, float duration, Ease ease)
{
    return ChangeTo(transform, GetPosition, SetPosition, position, duration, ease);
}

Tween MoveLocalTo(Transform& transform, Vector3 position, float duration, Ease ease)
{
    return ChangeTo(transform, GetLocalPosition, SetLocalPosition, position, duration, ease);
}

Tween MoveTo(Transform& transform, Axis axis, float value, float duration, Ease ease)
{
    return ChangeAxisTo(transform, GetPosition, SetPosition, axis, value, duration, ease);
}

Tween MoveLocalTo(Transform& transform, Axis axis, float value, float duration, Ease ease)
{
    return ChangeAxisTo(transform, GetLocalPosition, SetLocalPosition, axis, value, duration, ease);
}

Tween MoveBy(Transform& transform, Vector3 change, float duration, Ease ease)
{
    return Tween(transform, duration, ease, [&transform, change, lastDone = 0.0f](float done) mutable {
        transform.SetLocalPosition(transform.GetLocalPosition() + change * (done - lastDone));
        lastDone = done;
    });
}

Tween MoveAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease, PathKind kind,
                int resolution)
{
    return ChangeAlong(transform, GetPosition, SetPosition, std::move(points), duration, ease, kind, resolution);
}

Tween MoveLocalAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease, PathKind kind,
                     int resolution)
{
    return ChangeAlong(transform, GetLocalPosition, SetLocalPosition, std::move(points), duration, ease, kind,
                       resolution);
}

Tween JumpTo(Transform& transform, Vector3 position, float height, int count, float duration, Ease ease)
{
    return ChangeInJumps(transform, GetPosition, SetPosition, position, height, count, duration, ease);
}

Tween JumpLocalTo(Transform& transform, Vector3 position, float height, int count, float duration, Ease ease)
{
    return ChangeInJumps(transform, GetLocalPosition, SetLocalPosition, position, height, count, duration, ease);
}

Tween RotateTo(Transform& transform, Quaternion rotation, float duration, Ease ease)
{
    return Tween(transform, duration, ease,
                 [&transform, rotation, from = std::optional<Quaternion>()](float done) mutable {
                     if (!from) from = transform.GetRotation();
                     transform.SetRotation(Between(*from, rotation, done));
                 });
}

Tween RotateTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease)
{
    return RotateTo(transform, FromEulerAngles(eulerAngles), duration, ease);
}

Tween RotateLocalTo(Transform& transform, Quaternion rotation, float duration, Ease ease)
{
    return Tween(transform, duration, ease,
                 [&transform, rotation, from = std::optional<Quaternion>()](float done) mutable {
                     if (!from) from = transform.GetLocalRotation();
                     transform.SetLocalRotation(Between(*from, rotation, done));
                 });
}

Tween RotateLocalTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease)
{
    return RotateLocalTo(transform, FromEulerAngles(eulerAngles), duration, ease);
}

Tween RotateBy(Transform& transform, Vector3 degrees, float duration, Ease ease)
{
    return Tween(transform, duration, ease, [&transform, degrees, lastDone = 0.0f](float done) mutable {
        const Quaternion change = glm::inverse(FromEulerAngles(degrees * lastDone)) * FromEulerAngles(degrees * done);
        transform.SetLocalRotation(glm::normalize(transform.GetLocalRotation() * change));
        lastDone = done;
    });
}

Tween ScaleTo(Transform& transform, Vector3 scale, float duration, Ease ease)
{
    return ChangeTo(transform, GetLocalScale, SetLocalScale, scale, duration, ease);
}

Tween ScaleTo(Transform& transform, float scale, float duration, Ease ease)
{
    return ScaleTo(transform, Vector3(scale), duration, ease);
}

Tween ScaleTo(Transform& transform, Axis axis, float scale, float duration, Ease ease)
{
    return ChangeAxisTo(transform, GetLocalScale, SetLocalScale, axis, scale, duration, ease);
}

Tween PunchPosition(Transform& transform, Vector3 punch, float duration, int vibrato, float elasticity)
{
    return PunchOf(transform, GetLocalPosition, SetLocalPosition, {punch, elasticity, SwingCount(vibrato, duration)},
                   duration);
}

Tween PunchScale(Transform& transform, Vector3 punch, float duration, int vibrato, float elasticity)
{
    return PunchOf(transform, GetLocalScale, SetLocalScale, {punch, elasticity, SwingCount(vibrato, duration)},
                   duration);
}

Tween PunchRotation(Transform& transform, Vector3 punch, float duration, int vibrato, float elasticity)
{
    const Punch swings{punch, elasticity, SwingCount(vibrato, duration)};
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Quaternion>(transform, GetLocalRotation, SetLocalRotation,
                                      [swings](float done) { return FromEulerAngles(swings.At(done)); }))
        .SetParts(swings.count);
}

Tween ShakePosition(Transform& transform, float duration, Vector3 strength, Shaking shaking)
{
    const Shake shake{strength, shaking, SwingCount(shaking.vibrato, duration)};
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Vector3>(transform, GetLocalPosition, SetLocalPosition,
                                   [shake](float done) { return shake.At(done); }))
        .SetParts(shake.count);
}

Tween ShakePosition(Transform& transform, float duration, float strength, Shaking shaking)
{
    return ShakePosition(transform, duration, Vector3(strength, strength, 0), shaking);
}

Tween ShakeRotation(Transform& transform, float duration, Vector3 strength, Shaking shaking)
{
    const Shake shake{strength, shaking, SwingCount(shaking.vibrato, duration)};
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Quaternion>(transform, GetLocalRotation, SetLocalRotation,
                                      [shake](float done) { return FromEulerAngles(shake.At(done)); }))
        .SetParts(shake.count);
}
