/*
 * Prepares a player with known cards, currencies, energy and chosen hand, then opens the menus on
 * that state. The constructor writes the cards and balances twice, to the local player data that
 * the menus read and to the books of the local backend, so that both sides agree when a test sells
 * or pays. Tests derive from it or create it directly, then move between pages with `OpenPage`.
 */
#pragma once

#include "connector/Times.h"
#include "menus/TabBar.h"
#include "peers/backend/Books.h"
#include "platform/drawing/Screen.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/TarnwickUser.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MenuOfTest.h"

#include <algorithm>
#include <map>
#include <string>

// The menus of a player of level 12, who owns several cards, some of them more than once.
class CollectorOfTest : public MenuOfTest {
public:
    static constexpr int32_t Coins = 1, Gems = 10, Dust = 11; // the ids of the currencies
    static constexpr int StartCoins = 1250, StartGems = 84, StartDust = 30;
    static constexpr int ShopPage = 0, CardsPage = 1, HomePage = 2, TournamentsPage = 4;

    // The names in `cards` lack the prefix `b_`, which is added for both inventories.
    explicit CollectorOfTest(std::map<std::string, int> cards = {{"first_aid", 1},
                                                                 {"freeze_time", 1},
                                                                 {"lucky_dice", 1},
                                                                 {"meteor", 2},
                                                                 {"mirror", 3},
                                                                 {"new_hand", 1},
                                                                 {"spark", 4},
                                                                 {"twin", 1}})
    {
        const auto player = UserMethods::Player();
        player->userNameForTag = "Rowan";
        player->userNameDigitTag = "0042";
        // Experience of 180 points above the level's minimum puts the player inside level 12
        // rather than on its edge.
        player->publicClientReadState =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp + 180});
        Books& books = LocalPeers::Current().GetBackend()->GetPlayers().GetBooks();
        const int64_t now = CommonHelper::GetCurrentServerTime();
        // Starts from an empty local inventory, so that it holds just the entries of `cards`.
        player->inventory.emplace();
        for (const auto& [name, count] : cards) {
            player->inventory->push_back({"b_" + name, count});
            const auto items = books.GetInventory(player->userId); // contains the cards of a new player already
            const auto owned = std::ranges::find(items, "b_" + name, &OstrelConnector::Item::name);
            // The books take a change, not a total: if a new player has 1 mirror already and 3 are
            // wanted, this adds 2.
            books.AddToInventory(player->userId, "b_" + name, count - (owned == items.end() ? 0 : owned->count));
        }
        TWUserState& state = UserMethods::PlayerState();
        state.TutorialPlayed = true;
        state.currentEnergy = 18;
        // Energy counts from now on, so that none is added soon and tests can compare exact
        // amounts.
        state.lastEnergyGivenTimestamp = Times::TicksFromUnix(now);
        state.SelectedBoosters = {"freeze_time", "mirror", "meteor"};
        state.SelectedBoostersLocal.reset(); // so that the player begins to choose with the stored hand
        state.NewlyUnlockedBoosters = {"twin"};
        for (const auto& [currency, amount] :
             {std::pair(Coins, StartCoins), std::pair(Gems, StartGems), std::pair(Dust, StartDust)}) {
            auto wallet = std::make_shared<CommerceWallet>();
            wallet->currency = currency;
            wallet->amount = amount;
            CommerceMethods::UpdateWalletsFromServer({wallet});
            // Books the difference to the current balance, while the wallet above gets the full
            // amount.
            books.Book(player->userId, currency, amount - books.GetBalance(player->userId, currency), "test", now);
        }
        // Comes last, so that the menus open with the state set above.
        OpenMenusWithoutPopups();
    }
    void OpenPage(int page)
    {
        TabBar::Instance()->ChangeTab(page);
        // Lets the page finish scrolling, since a tap during the scroll is ignored.
        world.Run(2);
    }
};
