#pragma once

#include "menus/TabBar.h"
#include "platform/drawing/Screen.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/TarnwickUser.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/MenuOfTest.h"

#include <map>
#include <string>

// The menus of a player of some months, with cards, some of them more than once.
class CollectorOfTest : public MenuOfTest {
public:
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
        player->publicClientReadState =
            WriteJson(TWPublicUserState{.userExperience = GameConfigMethods::GetLevelConfigForLevel(12).minXp + 300});
        player->inventory.emplace();
        for (const auto& [name, count] : cards)
            player->inventory->push_back({"b_" + name, count});
        TWUserState& state = UserMethods::PlayerState();
        state.TutorialPlayed = true;
        state.currentEnergy = 18;
        state.lastEnergyGivenTimestamp = 0;
        state.SelectedBoosters = {"freeze_time", "mirror", "meteor"};
        state.SelectedBoostersLocal.reset();
        state.NewlyUnlockedBoosters = {"twin"};
        for (const auto& [currency, amount] : {std::pair(1, 1250), std::pair(10, 84), std::pair(11, 30)}) {
            auto wallet = std::make_shared<CommerceWallet>();
            wallet->currency = currency;
            wallet->amount = amount;
            CommerceMethods::UpdateWalletsFromServer({wallet});
        }
        Scenes::Load("Main");
        world.Run(5);
    }
    void OpenPage(int page)
    {
        TabBar::Instance()->ChangeTab(page, true);
        world.Run(2);
    }
};
