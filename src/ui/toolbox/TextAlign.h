#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class TextMesh;

// Keeps a text beside another one whose length changes. Both have the same parent. On the left side, the moved text
// must be anchored at its right edge, on the right side in its middle.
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
    Vector3 m_offset{0, 0, 0};   // only on the right side
    bool m_centerInView = false; // centres both texts as a pair; only on the right side
    PUBLISH(TextAlign, Component, m_AlignTo, m_textToAlign, m_position, m_distance, m_offset, m_centerInView)
};
ENUMERATORS(TextAlign::Alignment, Left, Right)
