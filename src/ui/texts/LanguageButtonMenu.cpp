#include "ui/texts/LanguageButtonMenu.h"
