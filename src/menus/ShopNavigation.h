#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

enum class ShopSection { Coins, Gems, Cards };

// Leads players to the shop, from everywhere in the menus.
class ShopNavigation {
public:
    // Closes all views above the pages, then moves to the page of the shop.
    static void Open(ShopSection section);
    // The section for a player who has too little of `currency`.
    static ShopSection SectionFor(int32_t currency);
    // Raised once all views above the pages are closed, before the page changes. The shop, which may still be inactive,
    // then scrolls to the section, and panels that aren't views close.
    static Event<ShopSection>& OnOpen();
};
