/*
 * Buys six products with hasty taps, once with answers that take 0.3 seconds and once with 3, and
 * then counts the payments in the backend's books. The views may differ with the delay, but the
 * number of payments may not.
 */
#include "services/commerce/Purchases.h"
#include "tests/shop/ShopperOfTest.h"

// Each button that buys is pressed twice, with the back key between, on a line that takes its time.
TEST(ImpatientFingers, PayOnce)
{
    struct Case {
        std::string product;
        const char* button;
    };
    for (const double delay : {0.3, 3.0}) {
        ShopperOfTest menu({{1, 1000}, {10, 400}, {11, 400}});
        menu.OpenPage(0);
        const Case cases[] = {
            {"gem_pack_1", "product_info_popup/buy"},
            {"coin_pack_1", "product_info_popup/buy"},
            {"Refill_all_energy", "product_info_popup/buy"},
            {"b_" + UserMethods::PlayerState().DailyCardsInShop->front(), "card_reveal_popup/offer/buy"},
            {"Unlimited_energy_small", "product_info_popup/buy"},
            {"booster_pack_premium_picker", "pack_open/offer/buy"},
        };
        // Set after the shop has opened, so only the purchases are slow.
        menu.road->delay = delay;
        for (const Case& given : cases) {
            SCOPED_TRACE(given.product + " after " + std::to_string(delay) + " s");
            menu.TapProduct(given.product);
            menu.Tap(given.button, 0.1);
            Touch::PressBack();
            menu.world.Run(0.1);
            menu.Tap(given.button, 1);
            // The back key may have led to the shop while the purchase is still pending. Then the
            // product is opened and tapped once more, which must not pay either.
            if (menu.View() == "shop" && Purchases::IsAwaited(given.product)) {
                menu.TapProduct(given.product);
                menu.Tap(given.button, 0.1);
            }
            menu.world.Run(20);
            // Only negative amounts are payments. What the player receives isn't counted.
            const auto payments = menu.GetBooks().GetDatabase().Run(
                "SELECT COUNT(*) FROM bookings WHERE player = ? AND reason = ? AND amount < 0",
                {UserMethods::Player()->userId, given.product});
            EXPECT_EQ(payments[0].Integer(0), 1);
            // Closes a view that a purchase has left open, since the next product is tapped in the
            // shop.
            if (menu.View() != "shop") Touch::PressBack();
            menu.world.Run(1);
        }
    }
}
