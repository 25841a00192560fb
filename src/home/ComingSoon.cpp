#include "home/ComingSoon.h"

#include "platform/text/Text.h"
#include "ui/alerts/Alert.h"
#include "ui/texts/Text.h"

void ShowComingSoon()
{
    Alert::Instance()->Show(Text("ui.achievements.coming_soon"), ToUpperCase(Text("ui.coming_soon")),
                            {{.buttonType = Alert::AlertButtonType::Primary, .buttonTitle = "alert.ok"}}, true);
}
