/*
 * Subscribes the derived class's `Fit` to resizes, and calls it once directly for the initial
 * size.
 */
#include "ui/fitting/screen/ScreenFitter.h"

#include "platform/drawing/Screen.h"

REGISTER_COMPONENT(ScreenFitter)

void ScreenFitter::OnStart()
{
    Screen::OnResized().Add(this, &ScreenFitter::Fit);
    Fit();
}
