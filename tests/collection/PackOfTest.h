#pragma once

#include "collection/packs/BoosterPackOpen.h"
#include "collection/packs/RevealCardEffect.h"
#include "platform/drawing/Camera.h"
#include "services/boosters/Booster.h"
#include "tests/shop/ShopperOfTest.h"

// The menus with the shop open, and helpers that buy and open its card pack.
class PackOfTest : public ShopperOfTest {
public:
    static constexpr int StartCoins = 1250, StartGems = 84, StartDust = 30;
    static constexpr int PackPrice = 60, RepickPrice = 10; // in gems

    PackOfTest() : ShopperOfTest({{Coins, StartCoins}, {Gems, StartGems}, {Dust, StartDust}})
    {
        OpenPage(ShopPage);
        for (const StoreCell* storeCell : Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>())
            if (storeCell->GetCellType() == StoreCellType::BoosterPack) pack = storeCell->GetBoosterPack();
        cell = pack->GetParent();
    }

    // Opens the view that sells the shop's pack, or that opens another one, such as the reward `quest_pack`.
    void Open(const std::string& product = "booster_pack_premium_picker")
    {
        if (product == "booster_pack_premium_picker") {
            TapProduct(product);
        } else {
            constexpr std::nullptr_t NoSingleCard = nullptr;
            view.SetupView(StoreCellType::BoosterPack, CommerceMethods::GetProductWithName(product), NoSingleCard,
                           *pack);
            NavigationManager::Instance()->Push(view.GetViewController());
        }
        world.Run(0.5);
    }
    void Buy() { Tap("pack_open/offer/buy", 0); }
    // Also buys the pack if it isn't free, and waits until its nine cards lie face down.
    void OpenAndDeal(const std::string& product = "booster_pack_premium_picker")
    {
        Open(product);
        if (Find("pack_open/offer").IsActive()) Buy();
        WaitForCards();
        world.Run(1.5); // until the cards lie still
    }
    // Picks the card, and waits until it can be kept.
    void Pick(RevealCardEffect& card)
    {
        TapCard(card);
        WaitFor([] { return Find("pack_open/bottom/bar").IsActive(); });
        world.Run(1);
    }

    static std::vector<RevealCardEffect*> Cards()
    {
        return Find("pack_open/cards").GetComponentsInChildren<RevealCardEffect>();
    }
    // A dealt card that the player doesn't own yet.
    RevealCardEffect& NewCard()
    {
        for (RevealCardEffect* card : Cards())
            if (CountOwned(*card->GetBooster()) == 0) return *card;
        throw std::runtime_error("the player owns all cards that the pack has dealt");
    }
    void TapCard(const RevealCardEffect& card)
    {
        const Vector2 point = Camera::ForLayer("_MainPerspective")->WorldToScreen(card.GetTransform().GetPosition()) -
                              Screen::GetSize() / 2.0f;
        Touch::Tap(point.x, point.y);
        world.Run(0.1);
    }
    // `line`: of the call, for the error message.
    void WaitFor(const std::function<bool()>& condition, int line = __builtin_LINE())
    {
        for (int step = 0; !condition(); ++step) {
            if (step > 600)
                throw std::runtime_error("line " + std::to_string(line) + " has waited in vain for a minute");
            world.Run(0.1);
        }
    }

    // Waits until the pack has dealt its cards: nine at first, and one less for each pick before.
    void WaitForCards(size_t count = 9, int line = __builtin_LINE())
    {
        WaitFor([count] { return Cards().size() == count; }, line);
    }

    // Gives the player a copy of the card.
    void Give(const Booster& booster)
    {
        const std::string name = "b_" + booster.boosterInternalName;
        UserMethods::Player()->inventory->push_back({name, 1});
        GetBooks().AddToInventory(UserMethods::Player()->userId, name, 1);
    }
    int64_t CountOwned(const Booster& booster) const
    {
        return GetBooks().CountOwned(UserMethods::Player()->userId, "b_" + booster.boosterInternalName);
    }

    BoosterPackOpen& view = *BoosterPackOpen::Instance();
    Ref<SceneObject> cell; // the parent of `pack`
    Ref<SceneObject> pack; // in the shop
};
