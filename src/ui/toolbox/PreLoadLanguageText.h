#pragma once

#include "platform/drawing/TextLayout.h"
#include "platform/objects/Component.h"

#include <optional>
#include <string>
#include <vector>

class LanguageSelectionTable;
class TextMesh;

// Shows a text on the very first screen, before any language file is loaded.
class PreLoadLanguageText : public Component {
public:
    struct PreLoadText {
        std::string m_languageRef; // "sv", or "default" for all others
        std::string m_text;
        std::optional<FontWeight> m_fontData; // if not set, the text mesh keeps its weight
        FIELDS(PreLoadText, m_languageRef, m_text, m_fontData)
    };

protected:
    void OnStart() override;

private:
    std::vector<PreLoadText> m_preloadText;
    Ref<LanguageSelectionTable> m_selectionTable;
    Ref<TextMesh> m_textMesh;
    PUBLISH(PreLoadLanguageText, Component, m_preloadText, m_selectionTable, m_textMesh)
};
