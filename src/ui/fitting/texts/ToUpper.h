#pragma once

#include "ui/fitting/texts/TextFitter.h"

// Keeps its text in capitals, whoever writes it.
class ToUpper : public TextFitter {
protected:
    void Fit() override;

private:
    PUBLISH(ToUpper, TextFitter)
};
