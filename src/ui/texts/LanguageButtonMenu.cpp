/*
 * Only registers the component; the language is a published field, English by default.
 */
#include "ui/texts/LanguageButtonMenu.h"

REGISTER_COMPONENT(LanguageButtonMenu)
