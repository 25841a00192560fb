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

// Functions that start a `Tween`, such as MoveTo(GetTransform(), target, 0.2f). Durations are in seconds.

// ---- position ----

enum class Axis { X, Y, Z };

Tween MoveTo(Transform& transform, Vector3 position, float duration, Ease ease = Ease::OutQuad);
Tween MoveLocalTo(Transform& transform, Vector3 position, float duration, Ease ease = Ease::OutQuad);
// Changes one coordinate only; other code may change the other two meanwhile.
Tween MoveTo(Transform& transform, Axis axis, float value, float duration, Ease ease = Ease::OutQuad);
Tween MoveLocalTo(Transform& transform, Axis axis, float value, float duration, Ease ease = Ease::OutQuad);
// Moves the object by `change`, in the coordinates of its parent. Several such tweens at a time add up.
Tween MoveBy(Transform& transform, Vector3 change, float duration, Ease ease = Ease::OutQuad);

// Moves the object from its position through all points, at the same speed between all of them. To measure a curve, it
// is divided into `resolution` steps from point to point.
Tween MoveAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease = Ease::OutQuad,
                PathKind kind = PathKind::CatmullRom, int resolution = 10);
Tween MoveLocalAlong(Transform& transform, std::vector<Vector3> points, float duration, Ease ease = Ease::OutQuad,
                     PathKind kind = PathKind::CatmullRom, int resolution = 10);
// Moves the object in `count` jumps of that height.
Tween JumpTo(Transform& transform, Vector3 position, float height, int count, float duration,
             Ease ease = Ease::OutQuad);
Tween JumpLocalTo(Transform& transform, Vector3 position, float height, int count, float duration,
                  Ease ease = Ease::OutQuad);

// ---- rotation and scale ----

// These rotate the shortest way.
Tween RotateTo(Transform& transform, Quaternion rotation, float duration, Ease ease = Ease::OutQuad);
Tween RotateTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease = Ease::OutQuad);
Tween RotateLocalTo(Transform& transform, Quaternion rotation, float duration, Ease ease = Ease::OutQuad);
Tween RotateLocalTo(Transform& transform, Vector3 eulerAngles, float duration, Ease ease = Ease::OutQuad);
// Rotates the object about its own axes, by more than 360 degrees if wanted. Several such tweens at a time add up.
Tween RotateBy(Transform& transform, Vector3 degrees, float duration, Ease ease = Ease::OutQuad);

Tween ScaleTo(Transform& transform, Vector3 scale, float duration, Ease ease = Ease::OutQuad);
Tween ScaleTo(Transform& transform, float scale, float duration, Ease ease = Ease::OutQuad);
Tween ScaleTo(Transform& transform, Axis axis, float scale, float duration, Ease ease = Ease::OutQuad);

// ---- punches and shakes: the object swings, and ends as it was before ----

// Pushes the object by `punch` and lets it swing back, less each time. `vibrato` is the number of swings a second. With
// an elasticity of 1 the object swings as far to the other side; with 0 it only comes back. All values are relative to
// the object's parent.
Tween PunchPosition(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);
// `punch`: degrees about each axis.
Tween PunchRotation(Transform& transform, Vector3 punch, float duration, int vibrato = 10, float elasticity = 1);

struct Shaking {
    int vibrato = 10;      // swings a second
    float randomness = 90; // degrees by which the direction of a swing may differ from the opposite of the last
    bool snapping = false; // moves by whole units only
    bool fadeOut = true;   // swings less and less
};
Tween ShakePosition(Transform& transform, float duration, Vector3 strength, Shaking shaking = {});
// Shakes the object in x and y only.
Tween ShakePosition(Transform& transform, float duration, float strength, Shaking shaking = {});
// `strength`: degrees about each axis.
Tween ShakeRotation(Transform& transform, float duration, Vector3 strength, Shaking shaking = {});

// ---- any value ----

// Changes a value through the function `set`. `from` is a value, or a function that returns it when the tween begins:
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

// ---- colours, sizes and materials of sprites, texts and all else that has them ----

template <class T>
    requires requires(T& target) { target.SetColor(target.GetColor()); }
Tween ColorTo(T& target, Color color, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetColor(); }, color, duration,
        [&target](Color value) { target.SetColor(value); }, ease);
}

// Changes the alpha only.
template <class T>
    requires requires(T& target) { target.SetColor(target.GetColor()); }
Tween AlphaTo(T& target, float alpha, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetColor().a; }, alpha, duration,
        [&target](float value) { target.SetColor(target.GetColor().WithAlpha(value)); }, ease);
}

// Changes the dimensions of a panel or bar.
template <class T>
    requires requires(T& target) { target.SetDimensions(target.GetDimensions()); }
Tween SizeTo(T& target, Vector2 dimensions, float duration, Ease ease = Ease::OutQuad)
{
    return TweenValue(
        target, [&target] { return target.GetDimensions(); }, dimensions, duration,
        [&target](Vector2 value) { target.SetDimensions(value); }, ease);
}

// Changes a value of the renderer's own material. `KillTweens(*m_frame)` ends this tween:
//
//     MaterialFloatTo(*m_frame, "_DistanceOffset", 1.3f, 0.25f, Ease::InBack);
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

// Adds the difference between the present colour and `color` bit by bit. Several such tweens at a time add up.
template <class T>
    requires requires(T& target) { target.GetMaterial(); }
Tween MaterialColorBlend(T& target, std::string_view name, Color color, float duration, Ease ease = Ease::OutQuad)
{
    return Tween(target, duration, ease,
                 [&target, name = std::string(name), color, change = std::optional<Vector4>(),
                  lastDone = 0.0f](float done) mutable {
                     const Color current = target.GetMaterial().GetColor(name);
                     const Vector4 value(current.r, current.g, current.b, current.a);
                     if (!change) change = Vector4(color.r, color.g, color.b, color.a) - value;
                     const Vector4 next = value + *change * (done - lastDone);
                     lastDone = done;
                     target.GetMaterial().SetColor(name, {next.x, next.y, next.z, next.w});
                 });
}
