#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class MeshRenderer;

// The bar of the turn's clock. It grows to the right from its object; its ends keep their shape.
class TimerMesh : public Component {
public:
    // Sets the length of the bar, from 0 to 1.
    void SetValue(float value, bool animate);
    // Returns where the bar ends, in the world.
    Vector3 GetTimerPosition() const;

protected:
    void OnUpdate() override;

private:
    float Length() const;
    void Rebuild();

    Ref<MeshRenderer> m_meshRenderer;
    float m_width = 690;
    float m_height = 16;
    float m_minWidth = 16;
    float m_animationSpeed = 1.5f;                    // in lengths of the whole bar per second
    std::vector<Ref<Transform>> m_attachedTransforms; // objects that stay at the end of the bar

    float m_currentValue = 0;
    float m_targetValue = 1;
    bool m_animate = false;
    PUBLISH(TimerMesh, Component, m_meshRenderer, m_width, m_height, m_minWidth, m_animationSpeed, m_attachedTransforms)
};
