#include "ui/fitting/screen/ScreenFitter.h"

#include "platform/drawing/Screen.h"

void ScreenFitter::OnStart()
{
    Screen::OnResized().Add(this, &ScreenFitter::Fit);
    Fit();
}
