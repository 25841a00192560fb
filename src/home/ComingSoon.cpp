#include "home/ComingSoon.h"

#include "platform/text/Text.h"
#include "ui/alerts/Alert.h"
#include "ui/texts/LanguageProvider.h"

void ShowComingSoon()
{
    Alert::Instance()->Show(LanguageProvider::GetNamedTextImmediate("ui.achievements.coming_soon"),
                            ToUpperCase(LanguageProvider::GetNamedTextImmediate("ui.coming_soon")),
                            {{.buttonType = Alert::AlertButtonType::Primary, .buttonTitle = "alert.ok"}}, true);
}
