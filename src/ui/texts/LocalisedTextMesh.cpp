#include "ui/texts/LocalisedTextMesh.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "ui/texts/LanguageProvider.h"

REGISTER_COMPONENT(LocalisedTextMesh)

void LocalisedTextMesh::FollowLanguage()
{
    if (!m_textMesh) m_textMesh = GetComponent<TextMesh>();
    // Calls `GotText` now, and again whenever the language changes.
    LanguageProvider::GetNamedText(m_key, [this](const std::string* text) { GotText(text); }, *this);
}

void LocalisedTextMesh::GotText(const std::string* text)
{
    if (!m_textMesh) return;
    if (!text)
        m_textMesh->SetText("*" + m_key + "*");
    else
        m_textMesh->SetText(m_forceUpperCase ? ToUpperCase(*text) : *text);
}

// The provider keeps one callback for each scene object.
void LocalisedTextMesh::OnDestroy() { LanguageProvider::RemoveCallback(GetObject().GetInstanceId()); }
