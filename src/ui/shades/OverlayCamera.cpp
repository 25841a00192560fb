#include "ui/shades/OverlayCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/Transform.h"

void PlaceOverlayCamera(Camera& overlay, const Camera& camera, const std::vector<std::string>& layers)
{
    constexpr float AboveMenusAndBoard = 26; // a camera's depth, below that of the popups of a match

    overlay.GetTransform().SetPosition(camera.GetTransform().GetPosition());
    overlay.SetDepth(AboveMenusAndBoard);
    overlay.SetLayers(layers);
    overlay.SetClear(CameraClear::Depth);
}
