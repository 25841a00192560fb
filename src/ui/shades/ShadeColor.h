#pragma once

#include "effects/screen/ScreenColorizeData.h"
#include "platform/objects/Component.h"

// The colours of the shade behind the popup on the same object.
class ShadeColor : public Component {
public:
    const std::shared_ptr<const ScreenColorizeData>& GetColorizeData() const { return m_colorizeData; }

private:
    std::shared_ptr<const ScreenColorizeData> m_colorizeData;
    PUBLISH(ShadeColor, Component, m_colorizeData)
};
