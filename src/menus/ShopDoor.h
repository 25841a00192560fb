#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

enum class ShopSection { Coins, Gems, Cards };

// The way to the shop from everywhere in the menus.
class ShopDoor {
public:
    // Closes whatever lies above the pages, and moves to the shop's.
    static void Open(ShopSection section);
    // Where who has too little of that currency finds more.
    static ShopSection SectionOf(int32_t currency);
    // No popup is open any more. Tells the page, which may be dark still, where to scroll once it shows, and panels
    // above the pages that they are left.
    static Event<ShopSection>& OnOpen();
};
