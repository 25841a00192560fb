#include "platform/drawing/ParticleSystem.h"

#include "platform/drawing/DrawList.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ParticleSystem)

namespace {

// Particles have random numbers of their own: those of `Random` must be the same on both players' devices.
const WorldValue<uint32_t> s_seedCount(0);

} // namespace

void ReadValue(const JsonValue& json, FloatRange& range)
{
    if (json.IsArray()) {
        if (json.Size() != 2) throw JsonError(json, "expects a number, or the least and the greatest");
        ReadValue(json[0], range.from);
        ReadValue(json[1], range.to);
    } else {
        ReadValue(json, range.from);
        range.to = range.from;
    }
}

void ParticleSystem::Play()
{
    m_isEmitting = m_isBurstDue = true;
    m_playedFor = m_fractionDue = 0;
}

void ParticleSystem::SetStartColors(Color from, Color to)
{
    m_startColor = from;
    m_otherStartColor = to;
}

void ParticleSystem::OnEnable()
{
    if (m_playAtOnce) Play();
}

void ParticleSystem::OnDisable()
{
    Stop();
    Clear();
}

// Runs late in the frame, when all objects have their final positions.
void ParticleSystem::OnLateUpdate()
{
    if (!IsAlive()) return;
    const float seconds = Time::Delta();
    Move(seconds);
    if (!m_isEmitting) return;

    const Vector3 position = GetTransform().GetPosition();
    if (std::exchange(m_isBurstDue, false)) {
        m_lastPosition = position;
        for (int i = 0; i < m_burst; ++i)
            Emit(/*offset=*/Vector3(0), /*age=*/0);
    }
    // Spreads the new particles evenly over the frame's time, and over the way that the object has gone in it. The last
    // frame has left `m_fractionDue` of a particle.
    const Vector3 wayBack = std::exchange(m_lastPosition, position) - position;
    const float emittingSeconds = m_duration > 0 ? std::min(seconds, m_duration - m_playedFor) : seconds;
    const float count = m_fractionDue + emittingSeconds * m_rate;
    for (float number = 1; number <= count; ++number) {
        // 0: at the end of the frame, 1: at its beginning. The divisor is what this frame has added to `count`.
        const float ago = (count - number) / (count - m_fractionDue);
        Emit(wayBack * ago, seconds * ago);
    }
    m_fractionDue = count - std::floor(count);
    m_playedFor += seconds;
    if (m_duration > 0 && m_playedFor >= m_duration) Stop();
}

void ParticleSystem::Move(float seconds)
{
    const float kept = std::exp(-m_drag * seconds);
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + m_force * seconds) * kept;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

void ParticleSystem::Emit(Vector3 offset, float age)
{
    if (m_particles.size() >= static_cast<size_t>(std::max(m_limit, 0))) return;
    const float lifetime = std::max(RandomIn(m_lifetime), 0.001f); // not 0, since ages are divided by it
    if (age >= lifetime) return; // the particle would have begun and ended within one long frame
    const float direction = glm::radians(m_direction + m_spread * (RandomFraction() - 0.5f));
    Vector3 velocity = Vector3(std::cos(direction), std::sin(direction), 0) * RandomIn(m_speed);
    Vector3 position = RandomStartPosition(); // in the world
    float size = RandomIn(m_size);
    if (m_movesAlong) {
        position = GetTransform().InverseTransformPoint(position);
    } else {
        position += offset;
        velocity = Vector3(GetTransform().GetWorldMatrix() * Vector4(velocity, 0));
        size *= GetTransform().GetScale().x;
    }
    m_particles.push_back({position + velocity * age, velocity, age, lifetime, size, RandomIn(m_angle),
                           RandomIn(m_spin), Lerp(m_startColor, m_otherStartColor, RandomFraction())});
}

Vector3 ParticleSystem::RandomStartPosition()
{
    if (!m_surface)
        return GetTransform().TransformPoint(
            {m_area.x * (RandomFraction() - 0.5f), m_area.y * (RandomFraction() - 0.5f), 0});

    const Matrix4& world = m_surface->GetTransform().GetWorldMatrix();
    const auto* renderer =
        m_surface->GetType().Is(KeyOf<MeshRenderer>()) ? static_cast<const MeshRenderer*>(m_surface.Get()) : nullptr;
    const Mesh* mesh = renderer ? renderer->GetSharedMesh() : nullptr;
    if (!mesh || mesh->triangles.size() < 3) {
        const Bounds bounds = m_surface->GetLocalBounds();
        const Vector3 part(RandomFraction(), RandomFraction(), RandomFraction());
        return Vector3(world * Vector4(bounds.min + bounds.GetSize() * part, 1));
    }

    // Picks a triangle, a larger one more often than a smaller one, then a point in it.
    const auto corner = [&](size_t index) { return mesh->positions[mesh->triangles[index]]; };
    const auto area = [&](size_t first) { // twice the triangle's area: only the proportions matter
        return glm::length(glm::cross(corner(first + 1) - corner(first), corner(first + 2) - corner(first)));
    };
    float all = 0;
    for (size_t i = 0; i + 2 < mesh->triangles.size(); i += 3)
        all += area(i);
    // Walks over the triangles until their areas add up to a random part of the whole, or to the last triangle.
    size_t triangle = 0; // the index of its first corner
    for (float rest = all * RandomFraction() - area(0); rest > 0 && triangle + 5 < mesh->triangles.size();
         rest -= area(triangle))
        triangle += 3;
    float right = RandomFraction(), up = RandomFraction();
    if (right + up > 1) { // beyond the triangle, in the other half of the parallelogram: mirror the point
        right = 1 - right;
        up = 1 - up;
    }
    const Vector3 origin = corner(triangle);
    return Vector3(world *
                   Vector4(origin + (corner(triangle + 1) - origin) * right + (corner(triangle + 2) - origin) * up, 1));
}

// An xorshift generator. Its number must never be 0: all that follow would be 0, too.
float ParticleSystem::RandomFraction()
{
    // The factor makes successive seeds differ in many bits.
    if (m_random == 0) m_random = ++*s_seedCount * 0x9E3779B9u | 1;
    m_random ^= m_random << 13;
    m_random ^= m_random >> 17;
    m_random ^= m_random << 5;
    return static_cast<float>(m_random >> 8) / static_cast<float>(1 << 24);
}

Bounds ParticleSystem::GetLocalBounds() const
{
    Bounds bounds;
    const float reach = glm::length(Art().bounds.Size()) / 2; // however the particle is rotated
    for (const Particle& particle : m_particles) {
        const Vector3 position =
            m_movesAlong ? particle.position : GetTransform().InverseTransformPoint(particle.position);
        bounds.Include(position - Vector3(reach * particle.size, reach * particle.size, 0));
        bounds.Include(position + Vector3(reach * particle.size, reach * particle.size, 0));
    }
    return bounds;
}

void ParticleSystem::Draw(DrawList& list) const
{
    if (m_particles.empty()) return;
    const SpriteArt& art = Art();
    const Color tint = VertexColor();
    const uint32_t normal = PackNormal({0, 0, -1}); // towards the viewer
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const float scale = m_movesAlong ? GetTransform().GetScale().x : 1; // otherwise `Emit` has scaled the particle
    Vertex* vertex = list.AddQuads(GetSharedMaterial(), m_particles.size());
    for (const Particle& particle : m_particles) {
        const float life = particle.age / particle.lifetime;
        const Color now = m_colorOverLife.At(life);
        const uint32_t color = PackColor({tint.r * particle.color.r * now.r, tint.g * particle.color.g * now.g,
                                          tint.b * particle.color.b * now.b, tint.a * particle.color.a * now.a});
        const float size = particle.size * m_sizeOverLife.At(life) * scale;
        const float angle = glm::radians(particle.angle);
        const Vector3 right = Vector3(std::cos(angle), std::sin(angle), 0) * size;
        const Vector3 up(-right.y, right.x, 0);
        const Vector3 center = m_movesAlong ? Vector3(world * Vector4(particle.position, 1)) : particle.position;
        // By `art.number`, the shader finds the picture.
        const auto put = [&](float x, float y, float u, float v) {
            *vertex++ = {center + right * x + up * y, {u, v, art.number}, color, normal};
        };
        put(art.covered.left, art.covered.bottom, art.texels.left, art.texels.bottom);
        put(art.covered.left, art.covered.top, art.texels.left, art.texels.top);
        put(art.covered.right, art.covered.top, art.texels.right, art.texels.top);
        put(art.covered.right, art.covered.bottom, art.texels.right, art.texels.bottom);
    }
}
