#pragma once

#include "services/commerce/Purchases.h"

#include <string>
#include <string_view>

// Something that a purchase gives before it is paid. If the backend refuses, it is taken back, also when that answer
// comes to a later run of the game: what was given is told in a text, which is stored with the request.
class Advance {
public:
    struct Refusal {
        Purchases::Answer answer;
        int32_t currency; // of the price
    };
    using TakeBack = void (*)(const std::string& given, const Refusal& refusal);

    enum class Patience {
        UntilAnswered, // the player has it and goes on: nobody waits
        ForAWhile,     // somebody waits, and would rather be told that it hasn't worked
    };

    // One object for each kind, which lives as long as the program.
    Advance(std::string kind, Patience patience, TakeBack takeBack);

    // For the purchase.
    OstrelConnector::Memo Of(std::string_view given) const;

    static void Refuse(const std::string& memo, const Refusal& refusal);

private:
    const std::string m_kind; // one word
    const Patience m_patience;
};
