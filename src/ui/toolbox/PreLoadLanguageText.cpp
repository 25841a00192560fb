/*
 * At start, puts the text for the system's language into the text mesh, with its own weight if it
 * has one.
 */
#include "ui/toolbox/PreLoadLanguageText.h"

#include "platform/drawing/TextMesh.h"
#include "ui/toolbox/LanguageSelectionTable.h"

REGISTER_COMPONENT(PreLoadLanguageText)

void PreLoadLanguageText::OnStart()
{
    std::string language = m_selectionTable->GetLanguageForCurrentSystemLocale();
    if (language.empty()) language = "default";
    // If a language is listed twice, the later entry wins.
    for (const PreLoadText& line : m_preloadText) {
        if (line.m_languageRef != language) continue;
        m_textMesh->SetText(line.m_text);
        if (line.m_fontData) m_textMesh->SetWeight(*line.m_fontData);
    }
}
