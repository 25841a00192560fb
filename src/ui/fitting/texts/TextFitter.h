#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class TextMesh;

// Base of the components that adjust the text on their own object. `Fit` is called at the start, and whenever the text
// or its layout has changed.
class TextFitter : public Component {
protected:
    void OnStart() override;
    virtual void Fit() = 0;
    // Multiplies the text's scale by `factor`.
    void Shrink(float factor);

    Ref<TextMesh> text;
    Vector3 originalScale{1, 1, 1};

private:
    void Refit();

    bool m_isFitting = false; // `Fit` changes the text, and that change mustn't call `Fit` again
    PUBLISH(TextFitter, Component)
};
