#pragma once

#include "platform/drawing/Sprite.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Gradient.h"

#include <vector>

// The limits of a random number that each particle chooses for itself. In templates [2, 4], or 3 for a fixed number.
struct FloatRange {
    float from = 0;
    float to = 0;
};
void ReadValue(const JsonValue& json, FloatRange& range);

// Sparks, smoke, snow: many copies of one sprite, each with a short life of its own. An object that moves leaves its
// particles behind, unless the template sets `m_movesAlong`.
//
//     {"type": "ParticleSystem", "m_sprite": "sprite:dot", "m_rate": 40,
//      "m_lifetime": [0.4, 0.8], "m_speed": [50, 120],
//      "m_colorOverLife": [[0, "FFC34D"], [1, "D9503F00"]]}
class ParticleSystem : public Sprite {
public:
    // Starts to emit particles, with the burst first. Starts again if it already does.
    void Play();
    // Emits no more particles. Those that are alive live on to their end.
    void Stop() { m_isEmitting = false; }
    void Clear() { m_particles.clear(); }
    bool IsPlaying() const { return m_isEmitting; }
    bool IsAlive() const { return m_isEmitting || !m_particles.empty(); }
    size_t GetCount() const { return m_particles.size(); }

    void SetRate(float particlesPerSecond) { m_rate = particlesPerSecond; }
    // The longest that a particle can live, in seconds.
    float GetLifetime() const { return m_lifetime.to; }
    void SetLifetime(FloatRange seconds) { m_lifetime = seconds; }
    // Each particle gets a random colour between the two.
    void SetStartColors(Color from, Color to);
    // A particle's colour is multiplied with this gradient, which runs from its birth (0) to its end (1).
    const Gradient& GetColorOverLife() const { return m_colorOverLife; }
    void SetColorOverLife(Gradient gradient) { m_colorOverLife = std::move(gradient); }
    // Makes particles appear anywhere on the mesh of a `MeshRenderer`, or within the bounds of any other renderer.
    // Null: around the object.
    void SetSurface(Renderer* surface) { m_surface = surface; }

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    struct Particle {
        Vector3 position; // in the world, or relative to the object if `m_movesAlong`
        Vector3 velocity;
        float age;
        float lifetime;
        float size;
        float angle;
        float spin;
        Color color;
    };

    void Move(float seconds);
    // `offset`: from the object's position to where it was when the particle began. `age`: the seconds since then.
    void Emit(Vector3 offset, float age);
    Vector3 RandomStartPosition(); // in the world
    float RandomFraction();        // 0 … 1
    float RandomIn(FloatRange range) { return Lerp(range.from, range.to, RandomFraction()); }

    bool m_playAtOnce = false;
    float m_rate = 10;           // a second
    int m_burst = 0;             // particles that `Play` emits at once
    float m_duration = 0;        // seconds until the system stops by itself; 0: never
    int m_limit = 500;           // particles that are alive at a time
    FloatRange m_lifetime{1, 1}; // seconds
    FloatRange m_speed;          // units a second
    float m_direction = 90;      // degrees: 0 is right, 90 is up
    float m_spread = 360;        // degrees: the direction differs by up to half of this
    Vector3 m_force{0, 0, 0};    // the acceleration, in units a second each second
    float m_drag = 0;            // slows particles down: after a second, their speed is exp(-m_drag) of what it was
    FloatRange m_size{1, 1};     // times the sprite's own size
    FloatRange m_angle;          // degrees
    FloatRange m_spin;           // degrees a second
    Vector2 m_area{0, 0};        // around the object, in which particles appear
    Ref<Renderer> m_surface;
    bool m_movesAlong = false; // particles follow the object
    Color m_startColor;        // each particle gets a random colour between this and the next
    Color m_otherStartColor;
    Gradient m_colorOverLife;
    Curve m_sizeOverLife{{{0, 1}}}; // times the particle's size, from its birth (0) to its end (1)

    std::vector<Particle> m_particles; // the oldest first
    bool m_isEmitting = false;
    bool m_isBurstDue = false;
    float m_playedFor = 0;           // seconds
    float m_fractionDue = 0;         // how much of the next particle is due already, 0 … 1
    Vector3 m_lastPosition{0, 0, 0}; // of the object, in the last frame
    uint32_t m_random = 0;           // the last random number, from which the next is made; 0: none yet
    PUBLISH(ParticleSystem, Sprite, m_playAtOnce, m_rate, m_burst, m_duration, m_limit, m_lifetime, m_speed,
            m_direction, m_spread, m_force, m_drag, m_size, m_angle, m_spin, m_area, m_surface, m_movesAlong,
            m_startColor, m_otherStartColor, m_colorOverLife, m_sizeOverLife)
};
