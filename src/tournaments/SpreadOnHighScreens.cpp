#include "tournaments/SpreadOnHighScreens.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(SpreadOnHighScreens)

// A part with the share 1 moves up as far as the screen's upper edge, a part with -1 moves down as far.
void SpreadOnHighScreens::Fit()
{
    const Camera& camera = *Camera::Main();
    const float spread = std::max(0.0f, camera.GetExtents().Height() - camera.GetNativeSize().y) / 2;
    const float change = spread - std::exchange(m_spread, spread);
    for (size_t i = 0; i < m_parts.size(); ++i) {
        const Vector3 position = m_parts[i]->GetLocalPosition();
        m_parts[i]->SetLocalPosition({position.x, position.y + change * m_shares[i], position.z});
    }
}
