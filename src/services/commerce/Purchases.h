#pragma once

#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/commerce/CommerceMethods.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

// Purchases by screens. The shown balance falls at once, and rises again if the backend refuses.
class Purchases {
public:
    using Product = CommerceMethods::Product;

    enum class Answer {
        Bought,
        TooLittleMoney,
        Refused,
        NotDue, // a reward that the player has had, or can't have yet
        AlreadyOwned,
    };
    // Called once, when the backend has answered or the game has given up. May be empty.
    using Receiver = std::function<void(Answer)>;
    // `awarded` is what was in the bundle; empty unless it was bought.
    using BundleReceiver = std::function<void(Answer, const std::vector<ItemWithProduct>& awarded)>;

    static bool CanAfford(const CommercePrice& price, int64_t count);
    // Whether a purchase of the product waits for its answer. If so, the product shouldn't be offered again yet.
    static bool IsPending(std::string_view product);
    // Like `IsPending`, but includes purchases of earlier runs of the game, whose answers reach no receiver any more.
    static bool IsPendingInAnyRun(std::string_view product);
    // If the player gets something before the backend has answered, `memo` comes from the `Advance` for that.
    static void Buy(const CommerceProduct& product, const CommercePrice& price, int32_t count, Receiver receiver,
                    OstrelConnector::Memo memo = {});
    // Buys a bundle and opens it.
    static void BuyBundle(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver);
    // Like `BuyBundle`, for bundles of random cards. The last cards that the player got are left out.
    static void BuyDrawnCards(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver);
    // Buys a reward, whose price is 0. Its coins and gems show at once, and are removed again if the backend refuses. A
    // reward without any price is refused.
    static void Claim(const CommerceProduct& reward, BundleReceiver receiver, OstrelConnector::Memo memo = {});
    // Called if the backend refuses a purchase that an earlier run of the game has begun.
    static void OnStoredRefusal(const OstrelConnector::Memo& memo, const std::string& currency,
                                const std::shared_ptr<OstrelConnector::Error>& error);

    // ---- energy: the player gets it at once, and loses it again if the backend refuses the purchase ----

    static void BuyEnergy(const CommerceProduct& product, const CommercePrice& price, int32_t count, int32_t energy,
                          Receiver receiver);
    // The price of a full bar depends on the player's level. It is made up of one product, and a number of smaller
    // ones.
    static int32_t AmountOfPartsForRefillAll();
    static bool CanAffordRefillAll();
    static void BuyRefillAll(Receiver receiver);
};
