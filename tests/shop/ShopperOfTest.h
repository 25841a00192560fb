#pragma once

#include "menus/StoreCell.h"
#include "menus/TabBar.h"
#include "platform/drawing/Screen.h"
#include "services/Methods.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/TarnwickUser.h"
#include "services/settings/GameConfigMethods.h"
#include "shop/StarterPackCell.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <map>

// The menus of a player of level 12 with the given money, which the backend's books contain as well. The network can be
// slowed down or broken.
class ShopperOfTest : public MenuOfTest {
public:
    static constexpr int32_t Coins = 1, Gems = 10, Dust = 11; // the currencies' ids
    static constexpr int DefaultCoins = 1250, DefaultGems = 384, DefaultDust = 130;
    static constexpr int ShopPage = 0, CardsPage = 1, HomePage = 2, TournamentsPage = 4; // for `OpenPage`

    explicit ShopperOfTest(const std::map<int32_t, int64_t>& money = {
                               {Coins, DefaultCoins}, {Gems, DefaultGems}, {Dust, DefaultDust}})
    {
        const auto player = UserMethods::Player();
        player->publicClientReadState =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp + 300});
        TWUserState& state = UserMethods::PlayerState();
        state.TutorialPlayed = true;
        state.GamesPlayed = 20;
        state.currentEnergy = 18;
        state.lastEnergyGivenTimestamp = CommonHelper::GetCurrentServerTicks();
        UserMethods::UpdatePlayerState();
        for (const auto& [currency, amount] : money)
            GetBooks().Book(player->userId, currency, amount - GetBalance(currency), "test", /*now=*/0);
        CommerceMethods::UpdateAvailableCoins();
        CommerceMethods::UpdateAvailableGems();
        CommerceMethods::UpdateAvailableDust();
        world.Run(2);
        OpenMenusWithoutPopups();
        Methods::QueueExecutor()->Executor = network;
    }
    // Starts the game with the stored files of an earlier `ShopperOfTest`. `now` is in milliseconds since 1970.
    ShopperOfTest(const std::filesystem::path& files, int64_t now) : MenuOfTest(files, now)
    {
        Methods::QueueExecutor()->Executor = network;
    }

    // The backend's books, and the player's balance in them.
    Books& GetBooks() const { return LocalPeers::Current().GetBackend()->GetPlayers().GetBooks(); }
    int64_t GetBalance(int32_t currency) const
    {
        return GetBooks().GetBalance(UserMethods::Player()->userId, currency);
    }

    // Scrolls to the product and taps it. The game then runs for `seconds`.
    void TapProduct(std::string_view name, double seconds = 1)
    {
        for (StoreCell* cell : Find("menu/pages/shop/list").GetComponentsInChildren<StoreCell>()) {
            if (cell->GetProduct()->name != name) continue;
            auto& list = *Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>();
            const float y = cell->GetTransform().GetPosition().y;
            list.SetScrollYPosition(Find("menu/pages/shop/list/content").GetTransform().GetLocalPosition().y - y);
            world.Run(0.2);
            const Vector3 middle = cell->GetComponent<BoxCollider>()->GetBounds().GetCenter();
            Touch::Tap(middle.x, middle.y);
            world.Run(seconds);
            return;
        }
        throw std::runtime_error("the shop doesn't offer the product " + std::string(name));
    }
    // `part`: the path of what to tap in the starter pack's cell.
    void TapStarterPack(double seconds, const char* part = "body/buy")
    {
        Find("menu/pages/shop/list").GetComponent<ScrollRectWithBounce>()->ScrollToTop();
        const auto& offer = *Find("menu/pages/shop/list").GetComponentInChildren<StarterPackCell>();
        TapAt(offer.GetObject().Find(part)->GetTransform().GetPosition(), seconds);
    }
    void OpenPage(int page)
    {
        TabBar::Instance()->ChangeTab(page);
        world.Run(2);
    }

    std::shared_ptr<NetworkOfTest> network = std::make_shared<NetworkOfTest>();
};
