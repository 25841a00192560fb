#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// Keeps an icon at each end of a line of text.
class AlignSpritesToSidesofText : public Component {
protected:
    void OnStart() override;
    void OnEnable() override { StartSequence(Align()); }

private:
    void Refresh(TextMesh& text);
    Sequence Align();

    Ref<SceneObject> m_leftIcon;
    Ref<SceneObject> m_rightIcon;
    float m_padding = 0; // from the end of the text to the icon's origin
    // By default the text on this object, whose later changes the icons follow. They don't follow those of a text that
    // is set here.
    Ref<TextMesh> m_text;
    PUBLISH(AlignSpritesToSidesofText, Component, m_leftIcon, m_rightIcon, m_padding, m_text)
};
