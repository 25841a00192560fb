#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class Sprite;
class TextMesh;

// Keeps a sprite beside a text whose length changes. Both have the same parent.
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
    float m_distance = 0; // from the text's edge to the sprite: on the left to its middle, on the right to its edge
    Vector3 m_offset{0, 0, 0};   // moves the sprite on the right; on the left, moves it the opposite way
    bool m_centerInView = false; // centres the text and the sprite as a pair
    PUBLISH(SpriteAlignToText, Component, m_AlignTo, m_spriteToAlign, m_position, m_distance, m_offset, m_centerInView)
};
ENUMERATORS(SpriteAlignToText::Alignment, Left, Right)
