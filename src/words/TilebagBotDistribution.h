#pragma once

#include "words/BoardLanguageSettings.h"

// A bot's own bag for one language: the letters in the order in which they are drawn.
struct TilebagBotDistribution {
    Language m_language = Language::en;
    std::string m_distribution;
    FIELDS(TilebagBotDistribution, m_language, m_distribution)

    std::vector<char16_t> GetParsedDistribution() const;
};
