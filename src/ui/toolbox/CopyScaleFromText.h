#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// Gives its text the same scale as another text, which may be shrunk to fit.
class CopyScaleFromText : public Component {
protected:
    void OnStart() override;
    void OnEnable() override { StartCopy(); }

private:
    void StartCopy() { StartSequence(Copy()); }
    Sequence Copy();

    Ref<TextMesh> m_copyScale;
    PUBLISH(CopyScaleFromText, Component, m_copyScale)
};
