/*
 * Registers the component, which only holds a language for others to read.
 */
#include "ui/toolbox/LanguageButtonMenu.h"

REGISTER_COMPONENT(LanguageButtonMenu)
