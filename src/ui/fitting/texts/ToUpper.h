#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Keeps its text in capitals, however it is set.
class ToUpper : public TextFitter {
protected:
    void Fit() override;

private:
    PUBLISH(ToUpper, TextFitter)
};
