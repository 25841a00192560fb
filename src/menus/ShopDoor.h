#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

enum class ShopSection { Coins, Gems, Cards };

// The way to the shop from everywhere in the menus.
class ShopDoor {
public:
    // Moves to the shop's page. Popups must have gone by then: while one is on top, no page changes.
    static void Open(ShopSection section);
    // Where who has too little of that currency finds more.
    static ShopSection SectionOf(int32_t currency);
    // Tells the page, which may be dark still, where to scroll once it shows.
    static Event<ShopSection>& OnOpen();
};
