#pragma once

#include "services/commerce/Purchases.h"

#include <string>
#include <string_view>

// A kind of thing that players get before the backend has confirmed their purchase. If the backend refuses, the thing
// is taken back, even if the game was restarted in between: a memo that is stored with the request says what was given.
class Advance {
public:
    struct Refusal {
        Purchases::Answer answer;
        int32_t currency; // of the price
    };
    // `given` is the text that was passed to `MakeMemo`.
    using TakeBack = void (*)(const std::string& given, const Refusal& refusal);

    // How often the purchase is sent while no answer comes.
    enum class Retries {
        UntilAnswered, // the player goes on playing meanwhile
        Limited,       // the player waits, and is told if no answer comes
    };

    // There is one object for each kind, and it lives as long as the program.
    Advance(std::string kind, Retries retries, TakeBack takeBack);

    // Returns the memo to pass with the purchase. `given` says what the player gets, in a form that the kind chooses.
    OstrelConnector::Memo MakeMemo(std::string_view given) const;

    // Takes back what the memo says was given. Does nothing if the memo is empty.
    static void Revoke(const std::string& memo, const Refusal& refusal);

private:
    const std::string m_kind; // one word
    const Retries m_retries;
};
