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

constexpr int Most = 40;
constexpr float Spread = 25;    // around the place where they begin
constexpr float Detour = 75;    // half-way, to either side
constexpr float Nearest = -900; // above all popups

} // namespace

void FlyingIcons::Land(SceneObject& icon)
{
    icon.GetComponent<Renderer>()->SetEnabled(false);
    if (auto* sparks = icon.GetComponentInChildren<ParticleSystem>()) sparks->Stop();
    icon.DestroyLater(1);
}

float FlyingIcons::Fly(SceneObject& parent, Vector3 from, Vector3 to) const
{
    const float screenHeight = Camera::Main()->GetNativeSize().y;
    const Vector2 target(to);
    float arrival = 0;
    for (int i = 0; i < std::min(amount, Most); ++i) {
        const Vector2 start = Vector2(from) + Vector2(Random::Range(-Spread, Spread), Random::Range(-Spread, Spread));
        const Vector2 way = target - start;
        const float length = glm::length(way);
        const Vector2 aside =
            length > 0 ? Vector2(-way.y, way.x) / length * Random::Range(-Detour, Detour) : Vector2(0);

        SceneObject& flying = SceneObject::Instantiate(icon, Vector3(start, Nearest), &parent);
        TWUtils::ChangeObjectsToMainPopupLayer(flying);
        arrival = duration * length / screenHeight;
        const float time = arrival * Random::Range(1 - variation, 1 + variation);
        MoveAlong(flying.GetTransform(), {Vector3(start + way * 0.5f + aside, Nearest), Vector3(target, Nearest)}, time,
                  Ease::Linear, PathKind::CatmullRom, 5)
            .OnComplete([&flying] { Land(flying); });
        if (!whirl) continue;
        const auto turns = [] { return static_cast<float>(Random::Range(-720, 720)); };
        RotateBy(flying.GetTransform(), {turns(), turns(), turns()}, time, Ease::InOutSine);
    }
    return arrival;
}
