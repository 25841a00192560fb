#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// Shrinks two texts alike, so that the longer one fits. They don't grow again.
class ScaleTextsToFitWidth : public Component {
protected:
    void OnStart() override;

private:
    void Fit();

    float m_maxWidth = 0;
    Ref<TextMesh> text1;
    Ref<TextMesh> text2;
    bool m_isFitting = false;
    PUBLISH(ScaleTextsToFitWidth, Component, m_maxWidth, text1, text2)
};
