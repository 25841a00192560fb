#pragma once

#include "collection/packs/BoosterPackOpen.h"
#include "collection/packs/RevealCardEffect.h"
#include "peers/backend/Backend.h"
#include "platform/drawing/Camera.h"
#include "services/Methods.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterHelper.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/support/PurchaseRoad.h"

// A player in front of a pack of the shop.
class PackOfTest : public CollectorOfTest {
public:
    PackOfTest()
    {
        for (const auto& [currency, amount] : {std::pair(1, 1250), std::pair(10, 84), std::pair(11, 30)})
            GetBooks().Book(PlayerId(), currency, amount - GetBooks().GetBalance(PlayerId(), currency), "test", 0);
        for (const OstrelConnector::Item& item : *UserMethods::Player()->inventory)
            GetBooks().AddToInventory(PlayerId(), item.name, item.count - GetBooks().CountOwned(PlayerId(), item.name));
        OpenPage(0);
        cell = SceneObject::Create("pack_cell", &Find("menu/pages/shop"));
        cell->GetTransform().SetLocalPosition({-180, 60, 0});
        pack = SceneObject::Instantiate("booster_pack", cell.Get());
        pack->GetTransform().SetLocalScale(0.42f);
        Methods::QueueExecutor()->Executor = road;
    }

    void Open(const std::string& product = "booster_pack_premium_picker")
    {
        view.SetupView(StoreCellType::BoosterPack, CommerceMethods::GetProductWithName(product), nullptr, *pack);
        NavigationManager::Instance()->Push(view.GetViewController());
        world.Run(1.5);
    }
    void Buy() { Tap("pack_open/offer/buy", 0); }
    // All the way to the cards that lie face down.
    void OpenAndDeal(const std::string& product = "booster_pack_premium_picker")
    {
        Open(product);
        if (Find("pack_open/offer").IsActive()) Buy();
        WaitFor([] { return Cards().size() == 9; });
        world.Run(1.5);
    }
    // Until it may be kept.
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
    RevealCardEffect& CardThatIs(bool owned)
    {
        for (RevealCardEffect* card : Cards())
            if (BoosterHelper::IsUserOwningBooster(card->GetBooster()->boosterInternalName) == owned) return *card;
        throw std::runtime_error("no such card was dealt");
    }
    void TapCard(const RevealCardEffect& card)
    {
        const Vector2 point = Camera::ForLayer("_MainPerspective")->WorldToScreen(card.GetTransform().GetPosition()) -
                              Screen::GetSize() / 2.0f;
        Touch::Tap(point.x, point.y);
        world.Run(0.1);
    }
    void WaitFor(const std::function<bool()>& condition, int line = __builtin_LINE())
    {
        for (int step = 0; !condition(); ++step) {
            if (step > 600) throw std::runtime_error("line " + std::to_string(line) + " waits for ever");
            world.Run(0.1);
        }
    }

    static int64_t PlayerId() { return UserMethods::Player()->userId; }
    static Books& GetBooks() { return LocalPeers::Current().GetBackend()->GetPlayers().GetBooks(); }
    static int64_t Has(int32_t currency) { return GetBooks().GetBalance(PlayerId(), currency); }
    static int64_t Owns(const Booster& booster)
    {
        return GetBooks().CountOwned(PlayerId(), "b_" + booster.boosterInternalName);
    }

    BoosterPackOpen& view = *BoosterPackOpen::Instance();
    std::shared_ptr<PurchaseRoad> road = std::make_shared<PurchaseRoad>();
    Ref<SceneObject> cell;
    Ref<SceneObject> pack;
};
