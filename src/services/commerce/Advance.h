#pragma once

#include "services/commerce/Purchases.h"

#include <string>
#include <string_view>

// Something that the player gets before the backend has confirmed the purchase. If the backend refuses, it is taken
// back, even if the game was restarted in between: a text that is stored with the request says what was given.
class Advance {
public:
    struct Refusal {
        Purchases::Answer answer;
        int32_t currency; // of the price
    };
    using TakeBack = void (*)(const std::string& given, const Refusal& refusal);

    enum class Patience {
        UntilAnswered, // the player already has it and goes on playing
        Limited,       // the player waits, and is told if no answer comes
    };

    // One object for each kind, which lives as long as the program.
    Advance(std::string kind, Patience patience, TakeBack takeBack);

    // The memo to pass with the purchase.
    OstrelConnector::Memo Of(std::string_view given) const;

    static void Refuse(const std::string& memo, const Refusal& refusal);

private:
    const std::string m_kind; // one word
    const Patience m_patience;
};
