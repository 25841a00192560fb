#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// Gives two texts the same scale, at which the longer one fits. They don't grow again for shorter texts.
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
