#pragma once

#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"

#include <vector>

// The middle of each button, in the coordinates of `Touch::Tap`. Buttons whose middle is covered are left out.
inline std::vector<Vector2> ClickablePositions()
{
    std::vector<Vector2> positions;
    for (const ClickableItem* item : Scenes::FindComponents<ClickableItem>()) {
        const auto* area = item->GetComponent<BoxCollider>();
        const Camera* camera = Camera::ForLayer(item->GetObject().GetLayer());
        if (!area || !camera) continue;
        const Vector2 position = camera->WorldToScreen(area->GetBounds().GetCenter());
        if (Touch::FindItem(position) == item) positions.push_back(position - Screen::GetSize() / 2.0f);
    }
    return positions;
}
