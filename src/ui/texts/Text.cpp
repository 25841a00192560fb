/*
 * Looks up texts by key; the longer form passes the text it finds through `FillText`.
 */
#include "ui/texts/Text.h"

#include "platform/text/Text.h"
#include "ui/texts/LanguageProvider.h"

std::string Text(std::string_view key) { return LanguageProvider::GetNamedTextImmediate(key); }

std::string Text(std::string_view key, std::string_view first, std::string_view second)
{
    return FillText(Text(key), {first, second});
}
