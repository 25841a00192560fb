/*
 * Shows a simple alert with a title and a description.
 */
#include "home/ComingSoon.h"

#include "ui/alerts/Alert.h"
#include "ui/texts/Text.h"

void ShowComingSoon()
{
    Alert::Instance()->ShowSimpleError(Text("ui.coming_soon"), Text("ui.achievements.coming_soon"));
}
