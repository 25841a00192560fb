#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Shrinks a text that is wider than `m_maxWidth`.
//
//     {"type": "ScaleTextToFitWidth", "m_maxWidth": 250}
class ScaleTextToFitWidth : public TextFitter {
protected:
    void Fit() override;

private:
    float m_maxWidth = 0; // below 1: no limit
    PUBLISH(ScaleTextToFitWidth, TextFitter, m_maxWidth)
};
