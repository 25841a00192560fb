#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

enum class ShopSection { Coins, Gems, Cards };

// The way to the shop from everywhere in the menus.
class ShopDoor {
public:
    // Closes whatever lies above the pages, and moves to the shop's.
    static void Open(ShopSection section);
    // The section for a player who has too little of that currency.
    static ShopSection SectionOf(int32_t currency);
    // Raised once no popup is open any more. It tells the shop's page, which may still be inactive, where to scroll,
    // and panels above the pages to close.
    static Event<ShopSection>& OnOpen();
};
