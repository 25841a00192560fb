#pragma once

#include "platform/motion/Path.h"
#include "platform/motion/Tween.h"
#include "platform/motion/TweenSequence.h"
#include "platform/objects/Transform.h"

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// What can be tweened. Each returns a `Tween`; out-quadratic unless another ease is given.

// ---- place ----

enum class Axis { X, Y, Z };

Tween MoveTo(Transform& transform, Vector3 position, float duration, Ease ease = Ease::OutQuad);
Tween MoveLocalTo(Transform& transform, Vector3 position, float duration, Ease ease = Ease::OutQuad);
// One axis alone: the others may move by themselves meanwhile.
Tween MoveTo(Transform& transform, Axis axis, float value, float duration, Ease ease = Ease::OutQuad);
Tween MoveLocalTo(Transform& transform, Axis axis, float value, float duration, Ease ease = Ease::OutQuad);
// From where it is, relative to its parent. Adds only its own change, so several at once add up.
Tween MoveBy(Transform& transform, Vector3 change, float duration, Ease ease = Ease::OutQuad);

// From where it is through all the points at an even speed. `resolution`: how finely a curve is measured, in steps from
// point to point.
Tween MoveAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease = Ease::OutQuad,
                PathKind kind = PathKind::CatmullRom, int resolution = 10);
Tween MoveLocalAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease = Ease::OutQuad,
                     PathKind kind = PathKind::CatmullRom, int resolution = 10);
// In `count` arcs of that height.
Tween JumpTo(Transform& transform, Vector3 position, float height, int count, float duration,
             Ease ease = Ease::OutQuad);
Tween JumpLocalTo(Transform& transform, Vector3 position, float height, int count, float duration,
                  Ease ease = Ease::OutQuad);

// ---- rotation and scale ----

// The shortest way.
Tween RotateTo(Transform& transform, Quaternion rotation, float duration, Ease ease = Ease::OutQuad);
Tween RotateTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease = Ease::OutQuad);
Tween RotateLocalTo(Transform& transform, Quaternion rotation, float duration, Ease ease = Ease::OutQuad);
Tween RotateLocalTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease = Ease::OutQuad);
// About its own axes, beyond 360 degrees too. Adds up like `MoveBy`.
Tween RotateBy(Transform& transform, Vector3 degrees, float duration, Ease ease = Ease::OutQuad);

Tween ScaleTo(Transform& transform, Vector3 scale, float duration, Ease ease = Ease::OutQuad);
Tween ScaleTo(Transform& transform, float scale, float duration, Ease ease = Ease::OutQuad);
Tween ScaleTo(Transform& transform, Axis axis, float scale, float duration, Ease ease = Ease::OutQuad);

// ---- punches and shakes: they end where they began, against the parent ----

// Thrown off by `punch`, then swinging back, weaker each time. `vibrato` is the swings in a second; with an elasticity
// of 0 it never swings past its place.
Tween PunchPosition(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);
// Degrees about each axis.
Tween PunchRotation(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);

struct Shaking {
    int vibrato = 10;      // swings in a second
    float randomness = 90; // degrees by which a swing may miss the opposite direction
    bool snapping = false; // whole units only
    bool fadeOut = true;   // weaker and weaker
};
Tween ShakePosition(Transform& transform, float duration, Vector3 strength, Shaking shaking = {});
// In the plane of the screen.
Tween ShakePosition(Transform& transform, float duration, float strength, Shaking shaking = {});
// Degrees about each axis.
Tween ShakeRotation(Transform& transform, float duration, Vector3 strength, Shaking shaking = {});

// ---- any value ----

// Through a setter, from a value, or from what a function reads when the tween begins:
//
//     TweenValue(*this, 0.0f, 1.0f, 0.5f, [this](float value) { SetBlend(value); });
template <class From, class To, class Set>
Tween TweenValue(Component& target, From from, To to, float duration, Set set, Ease ease = Ease::OutQuad)
{
    using Value = std::conditional_t<std::is_arithmetic_v<To>, float, To>;
    if constexpr (std::invocable<From&>)
        return Tween(target, duration, ease,
                     [from = std::move(from), begin = std::optional<Value>(), to = Value(to),
                      set = std::move(set)](float done) mutable {
                         if (!begin) begin = from();
                         set(done == 1 ? to : Lerp(*begin, to, done));
                     });
    else
        return Tween(target, duration, ease,
                     [from = Value(from), to = Value(to), set = std::move(set)](float done) mutable {
                         set(done == 1 ? to : Lerp(from, to, done));
                     });
}

// ---- looks: sprites, texts and whatever else has the value ----

template <class T>
    requires requires(T& target) { target.SetColor(target.GetColor()); }
Tween ColorTo(T& target, Color color, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetColor(); }, color, duration,
        [&target](Color value) { target.SetColor(value); }, ease);
}

// Leaves the colour alone.
template <class T>
    requires requires(T& target) { target.SetColor(target.GetColor()); }
Tween AlphaTo(T& target, float alpha, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetColor().a; }, alpha, duration,
        [&target](float value) { target.SetColor(target.GetColor().WithAlpha(value)); }, ease);
}

// The dimensions of a panel or bar.
template <class T>
    requires requires(T& target) { target.SetDimensions(target.GetDimensions()); }
Tween SizeTo(T& target, Vector2 dimensions, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetDimensions(); }, dimensions, duration,
        [&target](Vector2 value) { target.SetDimensions(value); }, ease);
}

// Values of a renderer's own material, by name: MaterialFloatTo(*m_frame, "_DistanceOffset", 1.3f, 0.25f,
// Ease::InBack). `KillTweens(*m_frame)` ends them.
template <class T>
    requires requires(T& target) { target.GetMaterial(); }
Tween MaterialFloatTo(T& target, std::string_view name, float value, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target, name = std::string(name)] { return target.GetMaterial().GetFloat(name); }, value, duration,
        [&target, name = std::string(name)](float value) { target.GetMaterial().SetFloat(name, value); }, ease);
}

template <class T>
    requires requires(T& target) { target.GetMaterial(); }
Tween MaterialColorTo(T& target, std::string_view name, Color color, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target, name = std::string(name)] { return target.GetMaterial().GetColor(name); }, color, duration,
        [&target, name = std::string(name)](Color value) { target.GetMaterial().SetColor(name, value); }, ease);
}

// Adds only the difference between the colour at its beginning and `color`, so several at once add up.
template <class T>
    requires requires(T& target) { target.GetMaterial(); }
Tween MaterialColorBlend(T& target, std::string_view name, Color color, float duration, Ease ease = Ease::OutQuad)
{
    return Tween(
        target, duration, ease,
        [&target, name = std::string(name), color, change = std::optional<Vector4>(), done = 0.0f](float now) mutable {
            const Color current = target.GetMaterial().GetColor(name);
            const Vector4 value(current.r, current.g, current.b, current.a);
            if (!change) change = Vector4(color.r, color.g, color.b, color.a) - value;
            const Vector4 next = value + *change * (now - done);
            done = now;
            target.GetMaterial().SetColor(name, {next.x, next.y, next.z, next.w});
        });
}
