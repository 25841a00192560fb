#pragma once

#include "platform/objects/Component.h"

#include <string>

class TextMesh;

// Shows a text of the selected language, also after a change of the language.
//
//     {"type": "LocalisedTextMesh", "m_key": "alert.ok", "m_forceUpperCase": true}
class LocalisedTextMesh : public Component {
public:
    // Shows the text now and after each change of the language, until the next scene is loaded.
    void FollowLanguage();

protected:
    void OnStart() override { FollowLanguage(); }
    void OnDestroy() override;

private:
    void GotText(const std::string* text);

    std::string m_key;
    Ref<TextMesh> m_textMesh; // if not set, the one on this object
    bool m_forceUpperCase = false;
    PUBLISH(LocalisedTextMesh, Component, m_key, m_textMesh, m_forceUpperCase)
};
