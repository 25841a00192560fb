#pragma once

#include "services/commerce/CommerceMethods.h"

#include <memory>
#include <string>

struct Booster;

// A paid pack from which the player hasn't taken a card for good, and the card that they have picked so far, if any.
// Both are stored on this device, so that a later run of the game can finish the pack.
class UnfinishedPack {
public:
    UnfinishedPack(); // of the current player, even if another player logs in later

    // `picked` may be null. When the player buys the pack, or buys another pick from it, pass the returned memo to
    // `Purchases::Buy`: should the backend refuse the purchase, the pack is stored again as it was before.
    OstrelConnector::Memo Save(const CommerceProduct& pack, const Booster* picked) const;
    void Delete() const;

    CommerceMethods::Product GetProduct() const;      // null if no pack is unfinished
    std::shared_ptr<const Booster> GetPicked() const; // null if no card is picked

private:
    std::string m_key;
};
