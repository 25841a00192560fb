/*
 * Looks up a tile's points in the board settings of the app's language, then of English, and does
 * so again whenever a language is loaded.
 */
#include "ui/texts/LetterPoints.h"

#include "platform/drawing/TextMesh.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"
#include "words/BoardLanguageSettings.h"
#include "words/Letters.h"

REGISTER_COMPONENT(LetterPoints)

std::string LetterPoints::Of(std::string_view letter)
{
    for (const Language language : {LanguageSelection::GetAppLanguage(), Language::en}) {
        const auto settings = BoardLanguageSettings::Load(NameOf(language));
        // Missing settings count like a missing tile, so the next language is tried.
        const int32_t points = settings ? settings->GetScoreForLetter(Letters::FirstLetter(letter)) : -1;
        if (points >= 0) return std::to_string(points); // negative: the language has no such tile
    }
    return "";
}

void LetterPoints::OnStart()
{
    // Needed at once, since the language may have been loaded before this object started.
    ShowPoints();
    if (LanguageProvider* texts = LanguageProvider::Instance())
        texts->OnLanguageChanged.Add(this, &LetterPoints::ShowPoints);
}

void LetterPoints::ShowPoints() { m_points->SetText(Of(m_letter->GetText())); }
