#pragma once

#include "platform/objects/Component.h"
#include "words/Language.h"

// Says which language a button stands for.
class LanguageButtonMenu : public Component {
public:
    Language GetLocale() const { return m_language; }

private:
    Language m_language = Language::en;
    PUBLISH(LanguageButtonMenu, Component, m_language)
};
