#pragma once

#include "platform/objects/PublishedField.h"

#include <memory>
#include <string_view>

// The colours for `ScreenColorizeEffect`: assets/tints/NAME.json, in templates "tint:NAME".
//
//     {"m_tintColor1": "071B24", "m_tintColor2": "0B2A35", "m_blob1Color1": "F0A86040", "m_blob2Color2": "2E9E8640"}
struct ScreenColorizeData {
    Color m_tintColor1;  // at the top of the screen
    Color m_tintColor2;  // at the bottom
    Color m_blob1Color1; // of the light that moves in the upper half
    Color m_blob2Color2; // of the light in the lower half
    FIELDS(ScreenColorizeData, m_tintColor1, m_tintColor2, m_blob1Color1, m_blob2Color2)

    static constexpr std::string_view AssetPrefix = "tint";
    static std::shared_ptr<const ScreenColorizeData> Load(std::string_view name);
};
