#pragma once

#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/commerce/CommerceMethods.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

// How screens buy: the price is gone at once, and comes back if the backend refuses.
class Purchases {
public:
    using Product = CommerceMethods::Product;

    enum class Answer {
        Bought,
        TooLittleMoney,
        Refused,
        NotDue, // the player has had it, or it isn't time yet
        AlreadyOwned,
    };
    // Called once, however late; may be empty.
    using Receiver = std::function<void(Answer)>;
    // `awarded` is what was in the bundle: nothing unless it was bought.
    using BundleReceiver = std::function<void(Answer, const std::vector<ItemWithProduct>& awarded)>;

    static bool CanAfford(const CommercePrice& price, int64_t count);
    // Whether a purchase of the product waits for its answer. It shouldn't be offered again before that.
    static bool IsAwaited(std::string_view product);
    // The same, but includes purchases of earlier runs of the game, whose answers no longer reach a receiver.
    static bool IsOrdered(std::string_view product);
    // `memo`: of an `Advance`, if the player gets something before it is paid.
    static void Buy(const CommerceProduct& product, const CommercePrice& price, int32_t count, Receiver receiver,
                    OstrelConnector::Memo memo = {});
    // Buys a bundle and opens it.
    static void BuyBundle(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver);
    // The same for cards that are drawn. Never gives one of the last cards that the player got.
    static void BuyDrawnCards(const CommerceProduct& product, const CommercePrice& price, BundleReceiver receiver);
    // A reward, which costs nothing: its coins and gems are in the bar at once, and go again if it is refused. One
    // without a price is refused.
    static void Claim(const CommerceProduct& reward, BundleReceiver receiver, OstrelConnector::Memo memo = {});
    // Called if the backend refuses a purchase of an earlier run of the game.
    static void HearStoredRefusal(const OstrelConnector::Memo& memo, const std::string& currency,
                                  const std::shared_ptr<OstrelConnector::Error>& error);

    // ---- energy: it comes at once too, and goes again if it isn't paid ----

    static void BuyEnergy(const CommerceProduct& product, const CommercePrice& price, int32_t count, int32_t energy,
                          Receiver receiver);
    // The price of a full bar depends on the player's level. It is paid as one product and a number of smaller ones.
    static int32_t AmountOfPartsForRefillAll();
    static bool CanAffordRefillAll();
    static void BuyRefillAll(Receiver receiver);
};
