#include "words/TilebagBotDistribution.h"

#include "words/Letters.h"

std::vector<char16_t> TilebagBotDistribution::GetParsedDistribution() const
{
    std::vector<char16_t> letters;
    for (const uint8_t letter : Letters::FromText(m_distribution))
        letters.push_back(letter); // ISO-8859-1 bytes are the first 256 characters of UTF-16
    return letters;
}
