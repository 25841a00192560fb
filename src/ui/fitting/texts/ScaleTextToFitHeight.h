#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Shrinks a text that is higher than `m_maxHeight`.
class ScaleTextToFitHeight : public TextFitter {
protected:
    void Fit() override;

private:
    float m_maxHeight = 0; // below 1: no limit
    PUBLISH(ScaleTextToFitHeight, TextFitter, m_maxHeight)
};
