#pragma once

#include "platform/objects/Event.h"

enum class ShopSection { Coins, Gems, Cards };

// The way to the shop from everywhere in the menus.
class ShopDoor {
public:
    // Moves to the shop's page. Popups must have gone by then: while one is on top, no page changes.
    static void Open(ShopSection section);
    // Tells the page, which may be dark still, where to scroll once it shows.
    static Event<ShopSection>& OnOpen();
};
