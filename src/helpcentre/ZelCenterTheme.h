#pragma once

#include "platform/objects/PublishedField.h"

namespace ZelCenterTool {

// The colours and text sizes of the help centre: assets/settings/help_centre.json. The elements take them.
struct ZelCenterTheme {
    Color GenericElementBackgroundColor{0.85f, 0.85f, 0.85f};
    Color GenericElementForegroundColor{0.19f, 0.19f, 0.19f};
    Color GenericButtonForegroundColor{0.19f, 0.19f, 0.19f};
    Color CategoryForegroundColor{0.84f, 0.89f, 0.91f};
    Color ArticleBackgroundColor{0.31f, 0.2f, 0.35f};
    Color ArticleForegroundColor{0.86f, 0.83f, 0.88f};
    Color TitleForegroundColor;
    Color TextBackgroundColor{0.85f, 0.85f, 0.85f};
    Color TextForegroundColor{0.3f, 0.3f, 0.3f};
    Color PreloaderLoadingForegroundColor{0.55f, 0.55f, 0.55f};
    Color PreloaderErrorForegroundColor{1, 0.55f, 0.55f};
    Color OverlayBackgroundColor{0.85f, 0.85f, 0.85f};
    float TitleFontSize = 23;
    float BodyFontSize = 20;
    float ButtonFontSize = 23;
    FIELDS(ZelCenterTheme, GenericElementBackgroundColor, GenericElementForegroundColor, GenericButtonForegroundColor,
           CategoryForegroundColor, ArticleBackgroundColor, ArticleForegroundColor, TitleForegroundColor,
           TextBackgroundColor, TextForegroundColor, PreloaderLoadingForegroundColor, PreloaderErrorForegroundColor,
           OverlayBackgroundColor, TitleFontSize, BodyFontSize, ButtonFontSize)
};

} // namespace ZelCenterTool
