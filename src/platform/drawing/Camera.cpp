/*
 * Keeps the list of active cameras and converts between the screen and the world. Cameras enter
 * and leave the list as they are enabled and disabled, and `All` puts it in drawing order when it
 * is asked for. The visible extents at the plane z = 0 are the common base of the projection and
 * of `ScreenToWorld`, so both must use the same extents and distance.
 */
#include "platform/drawing/Camera.h"

#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include <algorithm>

REGISTER_COMPONENT(Camera)

namespace {

constexpr std::string_view MainTag = "MainCamera";
constexpr float Reach = 10000;          // how far before and behind itself an orthographic camera sees
constexpr float DefaultDistance = 1000; // to the plane z = 0, if a camera with perspective isn't in front of it

const WorldValue<std::vector<Camera*>> s_cameras; // the active ones
const WorldValue<Ref<Camera>> s_main;

bool IsMain(const Camera* camera) { return camera && camera->GetObject().GetTag() == MainTag; }

} // namespace

Vector3 Ray::AtZ(float z) const
{
    // The point may lie behind the origin, as the factor can be negative. Directions that are
    // almost parallel count as parallel, which avoids dividing by nearly zero.
    return std::abs(direction.z) > 1e-6f ? origin + direction * ((z - origin.z) / direction.z) : origin;
}

// Returns the live list, so a loop over it must not enable or disable cameras. A changed depth
// takes effect here, at the next call.
const std::vector<Camera*>& Camera::All()
{
    std::vector<Camera*>& cameras = *s_cameras;
    // `upper_bound` puts a camera behind those of equal depth, so equal cameras keep their order.
    const auto isLower = [](const Camera* a, const Camera* b) { return a->m_depth < b->m_depth; };
    // An insertion sort: there are a handful of cameras, nearly always in order.
    for (auto camera = cameras.begin(); camera != cameras.end(); ++camera)
        std::rotate(std::upper_bound(cameras.begin(), camera, *camera, isLower), camera, camera + 1);
    return cameras;
}

Camera* Camera::Main()
{
    Ref<Camera>& main = *s_main;
    // While one scene replaces another, both may have a main camera. The active one counts.
    for (Camera* camera : All())
        if (IsMain(camera)) return (main = camera).Get();
    // The remembered camera still counts while it is inactive. The slower search through the
    // scenes runs only if it is gone or has lost its tag.
    if (!IsMain(main.Get())) {
        const auto cameras = Scenes::FindComponents<Camera>(IncludeInactive);
        const auto found = std::ranges::find_if(cameras, IsMain);
        main = found == cameras.end() ? nullptr : *found;
    }
    return main.Get();
}

Camera* Camera::ForLayer(std::string_view layer)
{
    // Goes backwards because the camera drawn last is on top.
    const auto& cameras = All();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera)
        if ((*camera)->Draws(layer)) return *camera;
    // A popup may ask for its camera before the camera is enabled.
    for (Camera* camera : Scenes::FindComponents<Camera>(IncludeInactive))
        if (camera->Draws(layer)) return camera;
    return nullptr;
}

void Camera::OnEnable() { s_cameras->push_back(this); }
void Camera::OnDisable() { std::erase(*s_cameras, this); }

bool Camera::Draws(std::string_view layer) const { return std::ranges::find(m_layers, layer) != m_layers.end(); }

Rect Camera::GetExtents() const
{
    // Only the native height counts. At zoom 1, a height of 1334 on a screen of 1080 x 1920 pixels
    // gives a width of about 750; zoom 2 halves both.
    const Vector2 screen = Screen::GetSize();
    const float height = m_nativeSize.y / m_zoom;
    const float width = height * screen.x / screen.y;
    return {-width / 2, -height / 2, width / 2, height / 2};
}

float Camera::DistanceToPlane() const
{
    // A camera at z = -500 is 500 away. One at z = 0 or beyond the plane gets the default, which
    // keeps the divisions by this distance valid.
    const float distance = -GetTransform().GetPosition().z;
    return distance > 1 ? distance : DefaultDistance;
}

Matrix4 Camera::GetViewMatrix() const
{
    // Undoes the camera's position first, then its rotation. Its scale has no influence.
    const Transform& transform = GetTransform();
    return glm::mat4_cast(glm::inverse(transform.GetRotation())) * glm::translate(Matrix4(1), -transform.GetPosition());
}

Matrix4 Camera::GetProjectionMatrix() const
{
    const Rect extents = GetExtents();
    if (m_orthographic) return glm::orthoLH_NO(extents.left, extents.right, extents.bottom, extents.top, -Reach, Reach);
    const float distance = DistanceToPlane();
    // Chosen so that the plane z = 0 shows just the extents: a top of 667 at distance 1000 gives
    // about 67 degrees.
    const float angle = 2 * std::atan(extents.top / distance);
    return glm::perspectiveLH_NO(angle, extents.Width() / extents.Height(), /*zNear=*/distance / 100,
                                 /*zFar=*/distance * 20);
}

Vector3 Camera::ScreenToWorld(Vector2 point, float distance) const
{
    const Rect extents = GetExtents();
    const Vector2 part = point / Screen::GetSize();
    Vector3 seen(Lerp(extents.left, extents.right, part.x), Lerp(extents.bottom, extents.top, part.y), distance);
    if (!m_orthographic) {
        // With perspective, the visible area grows with the distance: at half the distance to the
        // plane, x and y are half as large.
        seen.x *= distance / DistanceToPlane();
        seen.y *= distance / DistanceToPlane();
    }
    return GetTransform().GetPosition() + GetTransform().GetRotation() * seen;
}

Vector2 Camera::WorldToScreen(Vector3 point) const
{
    const Vector4 clip = GetProjectionMatrix() * GetViewMatrix() * Vector4(point, 1);
    // Dividing by w applies the perspective; for an orthographic camera w is 1. The result from -1
    // to 1 then becomes 0 to 1 and is scaled to pixels.
    return (Vector2(clip) / clip.w * 0.5f + 0.5f) * Screen::GetSize();
}

Ray Camera::ScreenToRay(Vector2 point) const
{
    const Vector3 forward = GetTransform().GetRotation() * Vector3(0, 0, 1);
    // Starts at the near end of the visible range, so that the ray also meets what lies behind the
    // camera's position.
    if (m_orthographic) return {ScreenToWorld(point, -Reach), forward};
    const Vector3 origin = GetTransform().GetPosition();
    // The distance of 1 is arbitrary: any positive one gives the same direction once normalized.
    return {origin, glm::normalize(ScreenToWorld(point, 1) - origin)};
}

void Camera::RenderInto(Texture& target)
{
    if (Gpu* gpu = Screen::GetGpu()) gpu->Draw(*this, target);
}
