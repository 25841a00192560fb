#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// Keeps its text as large as another one, which may shrink to fit its place.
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
