#include "ui/fitting/screen/ScreenRatioController.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"

#include <cmath>

REGISTER_COMPONENT(ScreenRatioController)

void ScreenRatioController::OnWake()
{
    for (const Ref<Camera>& camera : m_cameras)
        m_authoredZooms.push_back(camera->GetZoom());
    Fit();
    Screen::OnResizing().Add(this, &ScreenRatioController::Fit);
}

void ScreenRatioController::Fit()
{
    // The main camera, which `FittingZoom` may measure, can be in the list, too: first reset all of them.
    for (size_t i = 0; i < m_cameras.size(); ++i)
        m_cameras[i]->SetZoom(m_authoredZooms[i]);
    std::vector<float> zooms;
    for (size_t i = 0; i < m_cameras.size(); ++i)
        zooms.push_back(FittingZoom(*m_cameras[i], m_authoredZooms[i]));
    for (size_t i = 0; i < m_cameras.size(); ++i)
        m_cameras[i]->SetZoom(zooms[i]);
}

float ScreenRatioController::FittingZoom(const Camera& camera, float authoredZoom) const
{
    // A perspective camera is zoomed out like the main one.
    const Camera& reference = camera.IsOrthographic() ? camera : *Camera::Main();
    const float visible = reference.GetExtents().Width();
    const float native = reference.GetNativeSize().x;
    // A zoom below 1 shows more.
    return std::nearbyint(visible) < native ? visible / native : authoredZoom;
}
