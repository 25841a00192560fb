#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Shrinks a text that is wider than its place.
//
//     {"type": "ScaleTextToFitWidth", "m_maxWidth": 250}
class ScaleTextToFitWidth : public TextFitter {
protected:
    void Fit() override;

private:
    float m_maxWidth = 0; // below 1: off
    PUBLISH(ScaleTextToFitWidth, TextFitter, m_maxWidth)
};
