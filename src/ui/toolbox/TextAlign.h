#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class TextMesh;

// Keeps a text beside another one of the same parent, whose length changes. The moved one is anchored at its right edge
// on the left side, in its middle on the right.
class TextAlign : public Component {
public:
    enum class Alignment { Left = 0, Right = 1 };

protected:
    void OnStart() override;
    void OnEnable() override { Align(); }

private:
    void Align();
    void CenterPair(float width);

    Ref<TextMesh> m_AlignTo;
    Ref<TextMesh> m_textToAlign;
    Alignment m_position = Alignment::Left;
    float m_distance = 0;
    Vector3 m_offset{0, 0, 0};   // on the right side
    bool m_centerInView = false; // both together; on the right side
    PUBLISH(TextAlign, Component, m_AlignTo, m_textToAlign, m_position, m_distance, m_offset, m_centerInView)
};
ENUMERATORS(TextAlign::Alignment, Left, Right)
