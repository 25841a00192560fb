#include "ui/shades/OverlayCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/Transform.h"

void PlaceOverlayCamera(Camera& overlay, const Camera& camera, const std::vector<std::string>& layers)
{
    overlay.GetTransform().SetPosition(camera.GetTransform().GetPosition());
    overlay.SetDepth(26);
    overlay.SetLayers(layers);
    overlay.SetClear(CameraClear::Depth);
}
