#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <array>

class Renderer;

// The face of a card that isn't known yet. On it, three pictures appear and vanish (`TheJoker`), or bob up and down
// together (`Hoover`). Only the gallery of widgets uses it.
class AnimatedRandomBoosterCard : public Component {
public:
    enum class AnimationType { TheJoker = 0, Hoover = 1 };

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct SpriteTransform {
        Vector2 scale{0, 0};
        Vector4 offset{0, 0, 0, 0}; // x and y, in halves of the face; the others aren't used
        float rotation = 0;         // radians
        float dissolve = 0;         // 1: fully visible
        Vector2 scaleRange{0, 0};
        // `TheJoker`: lowest and highest x, lowest and highest y. `Hoover`: the height of the jump, and the height at
        // rest.
        Vector4 positionRange{0, 0, 0, 0};
        float animationDelay = 0;
    };

    void Build();
    Sequence TheJoker(size_t sprite, float startDelay);
    Sequence Hoover(float startDelay);
    Sequence Bob(size_t sprite);
    Sequence PulseBackground();

    AnimationType m_animationType = AnimationType::Hoover;
    Ref<Renderer> m_renderer; // with the material `mystery_card`
    float m_timeScale = 1;    // 2: half as fast

    std::array<SpriteTransform, 3> m_spriteTransforms;
    PUBLISH(AnimatedRandomBoosterCard, Component, m_animationType, m_renderer, m_timeScale)
};
ENUMERATORS(AnimatedRandomBoosterCard::AnimationType, TheJoker, Hoover)
