#include "platform/motion/Tweens.h"

#include "platform/objects/WorldValue.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <cmath>

namespace {

using Getter = Vector3 (*)(const Transform&);
using Setter = void (*)(Transform&, Vector3);

Vector3 GetPlace(const Transform& transform) { return transform.GetPosition(); }
void SetPlace(Transform& transform, Vector3 value) { transform.SetPosition(value); }
Vector3 GetLocalPlace(const Transform& transform) { return transform.GetLocalPosition(); }
void SetLocalPlace(Transform& transform, Vector3 value) { transform.SetLocalPosition(value); }
Vector3 GetLocalScale(const Transform& transform) { return transform.GetLocalScale(); }
void SetLocalScale(Transform& transform, Vector3 value) { transform.SetLocalScale(value); }
Quaternion GetLocalTurn(const Transform& transform) { return transform.GetLocalRotation(); }
void SetLocalTurn(Transform& transform, Quaternion value) { transform.SetLocalRotation(value); }

Tween To(Transform& transform, Getter get, Setter set, Vector3 to, float duration, Ease ease)
{
    return TweenValue(
        transform, [&transform, get] { return get(transform); }, to, duration,
        [&transform, set](Vector3 value) { set(transform, value); }, ease);
}

Tween AxisTo(Transform& transform, Getter get, Setter set, Axis axis, float to, float duration, Ease ease)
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

Tween Along(Transform& transform, Getter get, Setter set, std::vector<Vector3> points, float duration, Ease ease,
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

Tween Jump(Transform& transform, Getter get, Setter set, Vector3 to, float height, int count, float duration, Ease ease)
{
    return Tween(transform, duration, ease,
                 [&transform, get, set, to, height, count, from = std::optional<Vector3>()](float done) mutable {
                     if (!from) from = get(transform);
                     const float arc = done < 1 ? std::fmod(done * static_cast<float>(count), 1.0f) : 0;
                     set(transform, Lerp(*from, to, done) + Vector3(0, 4 * height * arc * (1 - arc), 0));
                 });
}

Vector3 Add(Vector3 place, Vector3 offset) { return place + offset; }
Quaternion Add(Quaternion place, Quaternion offset) { return place * offset; }

// All tweens that swing one value of one transform. Their offsets add up, and none takes another's for a new place.
template <class Value>
struct Swings {
    const Transform* transform;
    Value (*get)(const Transform&);
    std::optional<Value> place;
    Value written{};
    std::vector<std::weak_ptr<Value>> offsets;
};

template <class Value>
const WorldValue<std::vector<std::weak_ptr<Swings<Value>>>> s_swings;

template <class Value>
std::shared_ptr<Swings<Value>> SwingsOf(const Transform& transform, Value (*get)(const Transform&))
{
    auto& all = *s_swings<Value>;
    std::erase_if(all, [](const auto& swings) { return swings.expired(); });
    for (const auto& known : all)
        if (auto swings = known.lock(); swings->transform == &transform && swings->get == get) return swings;
    auto swings = std::make_shared<Swings<Value>>(Swings<Value>{&transform, get});
    all.push_back(swings);
    return swings;
}

// Swings a value about its place by an offset. If other code changes the value meanwhile, that is its new place.
template <class Value, class Offset>
Tween::Motion Swinging(Transform& transform, Value (*get)(const Transform&), void (*set)(Transform&, Value),
                       Offset offset)
{
    return
        [=, &transform, swings = std::shared_ptr<Swings<Value>>(), own = std::shared_ptr<Value>()](float done) mutable {
            if (!swings) {
                swings = SwingsOf(transform, get);
                swings->offsets.push_back(own = std::make_shared<Value>());
            }
            const Value current = get(transform);
            if (!swings->place || current != swings->written) swings->place = current;
            *own = offset(done);
            Value value = *swings->place;
            for (const auto& other : swings->offsets)
                if (const auto added = other.lock()) value = Add(value, *added);
            set(transform, value);
            swings->written = get(transform);
        };
}

int SwingCount(int vibrato, float duration)
{
    return std::max(2, static_cast<int>(static_cast<float>(vibrato) * duration + 0.001f));
}

struct Punch {
    Vector3 strength;
    float elasticity;
    int count;

    Vector3 At(float done) const
    {
        const int index = std::clamp(static_cast<int>(done), 0, count - 1);
        return Lerp(Turn(index), Turn(index + 1), done - static_cast<float>(index));
    }

private:
    // Where swing number `index` turns.
    Vector3 Turn(int index) const
    {
        if (index == 0 || index == count) return Vector3(0);
        const float part = 1 - static_cast<float>(index - 1) / static_cast<float>(count);
        return strength * part * (index % 2 == 1 ? 1 : -elasticity);
    }
};

Tween PunchOf(Transform& transform, Getter get, Setter set, const Punch& punch, float duration)
{
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Vector3>(transform, get, set, [punch](float done) { return punch.At(done); }))
        .SetParts(punch.count);
}

// Shakes have their own random numbers: the seeded generator is the boosters'.
const WorldValue<uint32_t> s_shakes(0);

struct Shake {
    Vector3 strength;
    Shaking shaking;
    int count;
    uint32_t seed = ++*s_shakes;

    Vector3 At(float done) const
    {
        const int index = std::clamp(static_cast<int>(done), 0, count - 1);
        const Vector3 offset = Lerp(Turn(index), Turn(index + 1), done - static_cast<float>(index));
        return shaking.snapping ? glm::round(offset) : offset;
    }

private:
    // Where swing number `index` turns.
    Vector3 Turn(int index) const
    {
        if (index == 0 || index == count) return Vector3(0);
        const float fade = shaking.fadeOut ? 1 - static_cast<float>(index - 1) / static_cast<float>(count) : 1;
        const float side = index % 2 == 0 ? 1.0f : -1.0f;
        const float angle = glm::radians(180 * Noise(0) + shaking.randomness * Noise(index));
        return strength * fade * side * Vector3(std::cos(angle), std::sin(angle), std::cos(2 * angle));
    }

    // -1 … 1, always the same for one swing of one shake.
    float Noise(int index) const
    {
        uint32_t bits = seed * 0x9E3779B9u + static_cast<uint32_t>(index) * 0x85EBCA6Bu;
        bits = (bits ^ bits >> 16) * 0x7FEB352Du;
        bits = (bits ^ bits >> 15) * 0x846CA68Bu;
        return static_cast<float>((bits ^ bits >> 16) >> 8) / static_cast<float>(1 << 23) - 1;
    }
};

Quaternion Between(Quaternion from, Quaternion to, float done)
{
    if (done == 1) return to;
    // A half turn has no shorter way; it goes back the way it came.
    if (glm::dot(from, to) < -1e-4f) to = -to;
    const Quaternion turn = to * glm::inverse(from);
    const float sine = glm::length(Vector3(turn.x, turn.y, turn.z));
    if (sine < 1e-6f) return from;
    const float angle = 2 * std::atan2(sine, turn.w);
    return glm::normalize(glm::angleAxis(angle * done, Vector3(turn.x, turn.y, turn.z) / sine) * from);
}

} // namespace

Tween MoveTo(Transform& transform, Vector3 position, float duration, Ease ease)
{
    return To(transform, GetPlace, SetPlace, position, duration, ease);
}

Tween MoveLocalTo(Transform& transform, Vector3 position, float duration, Ease ease)
{
    return To(transform, GetLocalPlace, SetLocalPlace, position, duration, ease);
}

Tween MoveTo(Transform& transform, Axis axis, float value, float duration, Ease ease)
{
    return AxisTo(transform, GetPlace, SetPlace, axis, value, duration, ease);
}

Tween MoveLocalTo(Transform& transform, Axis axis, float value, float duration, Ease ease)
{
    return AxisTo(transform, GetLocalPlace, SetLocalPlace, axis, value, duration, ease);
}

Tween MoveBy(Transform& transform, Vector3 change, float duration, Ease ease)
{
    return Tween(transform, duration, ease, [&transform, change, before = 0.0f](float done) mutable {
        transform.SetLocalPosition(transform.GetLocalPosition() + change * (done - before));
        before = done;
    });
}

Tween MoveAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease, PathKind kind,
                int resolution)
{
    return Along(transform, GetPlace, SetPlace, std::move(points), duration, ease, kind, resolution);
}

Tween MoveLocalAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease, PathKind kind,
                     int resolution)
{
    return Along(transform, GetLocalPlace, SetLocalPlace, std::move(points), duration, ease, kind, resolution);
}

Tween JumpTo(Transform& transform, Vector3 position, float height, int count, float duration, Ease ease)
{
    return Jump(transform, GetPlace, SetPlace, position, height, count, duration, ease);
}

Tween JumpLocalTo(Transform& transform, Vector3 position, float height, int count, float duration, Ease ease)
{
    return Jump(transform, GetLocalPlace, SetLocalPlace, position, height, count, duration, ease);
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
    return Tween(transform, duration, ease, [&transform, degrees, before = 0.0f](float done) mutable {
        const Quaternion change = glm::inverse(FromEulerAngles(degrees * before)) * FromEulerAngles(degrees * done);
        transform.SetLocalRotation(glm::normalize(transform.GetLocalRotation() * change));
        before = done;
    });
}

Tween ScaleTo(Transform& transform, Vector3 scale, float duration, Ease ease)
{
    return To(transform, GetLocalScale, SetLocalScale, scale, duration, ease);
}

Tween ScaleTo(Transform& transform, float scale, float duration, Ease ease)
{
    return ScaleTo(transform, Vector3(scale), duration, ease);
}

Tween ScaleTo(Transform& transform, Axis axis, float scale, float duration, Ease ease)
{
    return AxisTo(transform, GetLocalScale, SetLocalScale, axis, scale, duration, ease);
}

Tween PunchPosition(Transform& transform, Vector3 punch, float duration, int vibrato, float elasticity)
{
    return PunchOf(transform, GetLocalPlace, SetLocalPlace, {punch, elasticity, SwingCount(vibrato, duration)},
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
                 Swinging<Quaternion>(transform, GetLocalTurn, SetLocalTurn,
                                      [swings](float done) { return FromEulerAngles(swings.At(done)); }))
        .SetParts(swings.count);
}

Tween ShakePosition(Transform& transform, float duration, Vector3 strength, Shaking shaking)
{
    const Shake shake{strength, shaking, SwingCount(shaking.vibrato, duration)};
    return Tween(transform, duration, Ease::OutQuad,
                 Swinging<Vector3>(transform, GetLocalPlace, SetLocalPlace,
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
                 Swinging<Quaternion>(transform, GetLocalTurn, SetLocalTurn,
                                      [shake](float done) { return FromEulerAngles(shake.At(done)); }))
        .SetParts(shake.count);
}
