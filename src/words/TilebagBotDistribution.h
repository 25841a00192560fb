#pragma once

#include "words/BoardLanguageSettings.h"

// The letters that a bot draws in one language, in the order in which it draws them.
struct TilebagBotDistribution {
    Language m_language = Language::en;
    std::string m_distribution;
    FIELDS(TilebagBotDistribution, m_language, m_distribution)

    std::vector<char16_t> GetParsedDistribution() const;
};
