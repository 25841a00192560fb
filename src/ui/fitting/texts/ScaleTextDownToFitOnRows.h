#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Shrinks a wrapped text until it has no more than `m_rows` lines, and no line ends within a word.
class ScaleTextDownToFitOnRows : public TextFitter {
protected:
    void Fit() override;

private:
    int m_rows = 1;
    PUBLISH(ScaleTextDownToFitOnRows, TextFitter, m_rows)
};
