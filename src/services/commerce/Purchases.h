#pragma once

#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/commerce/CommerceMethods.h"

#include <cstdint>
#include <functional>

// How screens buy: the price is gone at once, and comes back if the backend refuses.
class Purchases {
public:
    using Product = CommerceMethods::Product;

    enum class Answer { Bought, TooLittleMoney, Refused, NotDue }; // the last: the player has had it
    // Called once, however late; may be empty.
    using Receiver = std::function<void(Answer)>;

    static bool CanAfford(const CommercePrice& price, int64_t count);
    static void Buy(const CommerceProduct& product, const CommercePrice& price, int32_t count, Receiver receiver);
    // Bought and opened. What it gave is none unless it was bought.
    static void BuyBundle(const CommerceProduct& product, const CommercePrice& price,
                          std::function<void(Answer, const std::vector<ItemWithProduct>& awarded)> receiver);

    // ---- energy: it comes at once too, and goes again if it isn't paid ----

    static void BuyEnergy(const CommerceProduct& product, const CommercePrice& price, int32_t count, int32_t energy,
                          Receiver receiver);
    // The price of a full bar depends on the player's level. It is paid as one product and a number of smaller ones.
    static int32_t AmountOfPartsForRefillAll();
    static bool CanAffordRefillAll();
    static void BuyRefillAll(Receiver receiver);
};
