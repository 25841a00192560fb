#pragma once

#include "platform/drawing/Sprite.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Gradient.h"

#include <vector>

// A number that is drawn anew for every particle. In templates 3 or [2, 4].
struct FloatRange {
    float from = 0;
    float to = 0;
};
void ReadValue(const JsonValue& json, FloatRange& range);

// Sparks, smoke, snow: many copies of one sprite, each with a short life of its own. They stay where they were when the
// object moves on, so an object that flies leaves them behind.
//
//     {"type": "ParticleSystem", "m_sprite": "sprite:dot", "m_rate": 40, "m_lifetime": [0.4, 0.8], "m_speed": [50,
//     120],
//      "m_colorOverLife": [[0, "FFC34D"], [1, "D9503F00"]]}
class ParticleSystem : public Sprite {
public:
    // Begins with its burst.
    void Play();
    // Emits no more particles; those that are alive stay until their end.
    void Stop() { m_emits = false; }
    void Clear() { m_particles.clear(); }
    bool IsPlaying() const { return m_emits; }
    bool IsAlive() const { return m_emits || !m_particles.empty(); }
    size_t GetCount() const { return m_particles.size(); }

    void SetRate(float particlesPerSecond) { m_rate = particlesPerSecond; }
    // The longest that a particle can live, in seconds.
    float GetLifetime() const { return m_lifetime.to; }
    void SetLifetime(FloatRange seconds) { m_lifetime = seconds; }
    // Each begins with a colour between the two.
    void SetStartColors(Color from, Color to);
    // By the part of its life that is over, 0 … 1.
    const Gradient& GetColorOverLife() const { return m_colorOverLife; }
    void SetColorOverLife(Gradient gradient) { m_colorOverLife = std::move(gradient); }
    // Where particles appear: anywhere on the mesh of a `MeshRenderer`, or within the bounds of another renderer. Null:
    // around the object.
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
    void Emit(Vector3 behind, float age);
    Vector3 PointOfBirth();
    float Fraction(); // 0 … 1
    float Pick(FloatRange range) { return Lerp(range.from, range.to, Fraction()); }

    bool m_playAtOnce = false;
    float m_rate = 10;           // a second
    int m_burst = 0;             // particles that are emitted at once when it begins
    float m_duration = 0;        // seconds until it stops by itself; 0: never
    int m_limit = 500;           // alive at a time
    FloatRange m_lifetime{1, 1}; // seconds
    FloatRange m_speed;          // units a second
    float m_direction = 90;      // degrees: 0 is right, 90 is up
    float m_spread = 360;        // degrees: the direction differs by up to half of this
    Vector3 m_force{0, 0, 0};    // changes the speed, in units a second each second
    float m_drag = 0;            // the part of the speed that is lost in a second, for small values
    FloatRange m_size{1, 1};     // times the sprite's own size
    FloatRange m_angle;          // degrees
    FloatRange m_spin;           // degrees a second
    Vector2 m_area{0, 0};        // around the object
    Ref<Renderer> m_surface;
    bool m_movesAlong = false; // those alive follow the object
    Color m_startColor;
    Color m_otherStartColor;
    Gradient m_colorOverLife;
    Curve m_sizeOverLife{{{0, 1}}};

    std::vector<Particle> m_particles; // the oldest first; keeps its memory
    bool m_emits = false;
    bool m_begins = false;
    float m_playedFor = 0;
    float m_due = 0; // the part of the next particle that is due already
    Vector3 m_lastPosition{0, 0, 0};
    uint32_t m_random = 0;
    PUBLISH(ParticleSystem, Sprite, m_playAtOnce, m_rate, m_burst, m_duration, m_limit, m_lifetime, m_speed,
            m_direction, m_spread, m_force, m_drag, m_size, m_angle, m_spin, m_area, m_surface, m_movesAlong,
            m_startColor, m_otherStartColor, m_colorOverLife, m_sizeOverLife)
};
