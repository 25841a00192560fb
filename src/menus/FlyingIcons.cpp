#include "menus/FlyingIcons.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "ui/display/TWUtils.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace {

constexpr int MostIcons = 40;
constexpr float Spread = 25;   // of the points where the icons start
constexpr float Detour = 75;   // how far an icon strays to either side, half-way
constexpr float FrontZ = -900; // above all popups
constexpr int CurveSteps = 5;  // into which the way between two points is divided to measure it

} // namespace

void FlyingIcons::Land(SceneObject& icon)
{
    icon.GetComponent<Renderer>()->SetEnabled(false);
    if (auto* sparks = icon.GetComponentInChildren<ParticleSystem>()) sparks->Stop();
    icon.DestroyLater(1); // a second for the sparks to fade out
}

float FlyingIcons::Fly(SceneObject& parent, Vector3 from, Vector3 to) const
{
    const float screenHeight = Camera::Main()->GetNativeSize().y;
    const Vector2 target(to);
    float flightTime = 0; // of the last icon, in seconds, without its random variation
    for (int i = 0; i < std::min(amount, MostIcons); ++i) {
        const Vector2 start = Vector2(from) + Vector2(Random::Range(-Spread, Spread), Random::Range(-Spread, Spread));
        const Vector2 toTarget = target - start;
        const float length = glm::length(toTarget);
        const Vector2 detour =
            length > 0 ? Vector2(-toTarget.y, toTarget.x) / length * Random::Range(-Detour, Detour) : Vector2(0);

        SceneObject& flying = SceneObject::Instantiate(icon, Vector3(start, FrontZ), &parent);
        TWUtils::ChangeObjectsToMainPopupLayer(flying);
        flightTime = duration * length / screenHeight;
        const float variedTime = flightTime * Random::Range(1 - variation, 1 + variation);
        MoveAlong(flying.GetTransform(), {Vector3(start + toTarget * 0.5f + detour, FrontZ), Vector3(target, FrontZ)},
                  variedTime, Ease::Linear, PathKind::CatmullRom, CurveSteps)
            .OnComplete([&flying] { Land(flying); });
        if (!rotates) continue;
        const auto degrees = [] { return static_cast<float>(Random::Range(-720, 720)); };
        RotateBy(flying.GetTransform(), {degrees(), degrees(), degrees()}, variedTime, Ease::InOutSine);
    }
    return flightTime;
}
