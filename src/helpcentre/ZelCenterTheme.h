/*
 * Holds the default look of the help centre, which the settings can override field by field.
 * Elements read the fields directly in `ApplyTheme`, while `ThemedElement` finds them by name.
 */
#pragma once

#include "platform/objects/PublishedField.h"

namespace ZelCenterTool {

// The colours and text sizes of the help centre's elements, from assets/settings/help_centre.json. The colour of a
// picture is multiplied by that of the theme: white leaves it unchanged.
struct ZelCenterTheme {
    Color GenericElementBackgroundColor{0.85f, 0.85f, 0.85f};
    Color GenericElementForegroundColor{0.19f, 0.19f, 0.19f};
    // A colour without a value here starts with the default of `Color`.
    Color GenericButtonBackgroundColor;
    Color GenericButtonForegroundColor{0.19f, 0.19f, 0.19f};
    Color CategoryBackgroundColor{0.06f, 0.18f, 0.2f};
    Color CategoryForegroundColor{0.84f, 0.89f, 0.91f};
    Color ArticleBackgroundColor{0.31f, 0.2f, 0.35f};
    Color ArticleForegroundColor{0.86f, 0.83f, 0.88f};
    Color TitleBackgroundColor{0.3f, 0.3f, 0.3f};
    Color TitleForegroundColor;
    // The same grey as the generic and overlay backgrounds, but a separate field: changing one
    // leaves the others as they are.
    Color TextBackgroundColor{0.85f, 0.85f, 0.85f};
    Color TextForegroundColor{0.3f, 0.3f, 0.3f};
    Color LogoBackgroundColor{0.49f, 0.49f, 0.49f};
    Color LogoForegroundColor;
    Color NavbarForegroundColor;
    Color NavbarBackgroundColor{0.19f, 0.19f, 0.19f};
    Color PreloaderLoadingBackgroundColor{0.2f, 0.2f, 0.2f};
    Color PreloaderLoadingForegroundColor{0.55f, 0.55f, 0.55f};
    // The error colours are the loading colours with a stronger first component: 0.82 instead of
    // 0.2 here, and 1 instead of 0.55 in the foreground.
    Color PreloaderErrorBackgroundColor{0.82f, 0.2f, 0.2f};
    Color PreloaderErrorForegroundColor{1, 0.55f, 0.55f};
    Color OverlayBackgroundColor{0.85f, 0.85f, 0.85f};
    float TitleFontSize = 23;
    float BodyFontSize = 20;
    float ButtonFontSize = 23;
    // Scenes refer to these names as text through `ThemedElement`. After a renaming, an old name
    // there matches nothing, and the element silently keeps its look.
    FIELDS(ZelCenterTheme, GenericElementBackgroundColor, GenericElementForegroundColor, GenericButtonBackgroundColor,
           GenericButtonForegroundColor, CategoryBackgroundColor, CategoryForegroundColor, ArticleBackgroundColor,
           ArticleForegroundColor, TitleBackgroundColor, TitleForegroundColor, TextBackgroundColor, TextForegroundColor,
           LogoBackgroundColor, LogoForegroundColor, NavbarForegroundColor, NavbarBackgroundColor,
           PreloaderLoadingBackgroundColor, PreloaderLoadingForegroundColor, PreloaderErrorBackgroundColor,
           PreloaderErrorForegroundColor, OverlayBackgroundColor, TitleFontSize, BodyFontSize, ButtonFontSize)
};

} // namespace ZelCenterTool
