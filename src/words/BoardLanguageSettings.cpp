/*
 * Loads a language's settings by name, and finds a letter's score in them by a linear search in
 * which the first matching entry wins.
 */
#include "words/BoardLanguageSettings.h"

#include "platform/files/AuthoredRecord.h"
#include "words/Letters.h"

void ReadValue(const JsonValue& json, char16_t& letter)
{
    letter = Letters::FirstLetter(json.AsText());
    // 0 means that the text was empty or invalid UTF-8. Characters after the first are ignored.
    if (letter == 0) throw JsonError(json, "expects a letter");
}

std::shared_ptr<const BoardLanguageSettings> BoardLanguageSettings::Load(std::string_view name)
{
    return LoadAuthored<BoardLanguageSettings>("languages/" + std::string(name) + ".json");
}

int32_t BoardLanguageSettings::GetScoreForLetter(char16_t letter) const
{
    for (const BoardLanguageLetter& entry : m_letterSetup)
        if (entry.m_character == letter) return entry.m_pointScore;
    return -1; // no tile has the letter
}
