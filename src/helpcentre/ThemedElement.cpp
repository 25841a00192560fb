/*
 * Compares two configured names with the theme's fields once, on waking; a name that matches no
 * field changes nothing.
 */
#include "helpcentre/ThemedElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::ThemedElement)

namespace ZelCenterTool {

void ThemedElement::OnWake()
{
    ZelCenterTheme::VisitFields(ZelCenterSettings::Instance().theme, [this](std::string_view name, const auto& value) {
        // Chosen at compile time for each field: colours are compared with `_color`, others with
        // `_size`.
        if constexpr (std::same_as<decltype(value), const Color&>) {
            if (name == _color) GetComponent<Renderer>()->SetColor(value);
        } else {
            if (name == _size) GetComponent<TextMesh>()->SetSize(value);
        }
    });
}

} // namespace ZelCenterTool
