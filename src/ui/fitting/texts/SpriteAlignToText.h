#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class Sprite;
class TextMesh;

// Keeps a picture beside a text of the same parent, whose length changes.
class SpriteAlignToText : public Component {
public:
    enum class Alignment { Left = 0, Right = 1 };

    void Align();

protected:
    void OnStart() override;
    void OnEnable() override { Align(); }

private:
    void CenterPair(float width);

    Ref<TextMesh> m_AlignTo;
    Ref<Sprite> m_spriteToAlign;
    Alignment m_position = Alignment::Left;
    float m_distance = 0; // from the text's edge: to the picture's middle on the left, to its edge on the right
    Vector3 m_offset{0, 0, 0};
    bool m_centerInView = false; // both together
    PUBLISH(SpriteAlignToText, Component, m_AlignTo, m_spriteToAlign, m_position, m_distance, m_offset, m_centerInView)
};
ENUMERATORS(SpriteAlignToText::Alignment, Left, Right)
