#pragma once

#include "match/Language.h"
#include "platform/objects/Component.h"

// Says which language a button stands for.
class LanguageButtonMenu : public Component {
public:
    Language GetLocale() const { return m_language; }

private:
    Language m_language = Language::en;
    PUBLISH(LanguageButtonMenu, Component, m_language)
};
