#pragma once

#include "menus/TabBar.h"
#include "platform/touch/Keyboard.h"
#include "services/friends/FriendsMethods.h"
#include "social/friends/FriendsBaseCell.h"
#include "tests/support/MenuOfTest.h"

#include <string>

// What players do on the friends page.

constexpr int FriendsTab = 3;

inline std::shared_ptr<Backend> BackendOf(MenuOfTest& menu)
{
    const World::Scope scope(menu.world);
    return LocalPeers::Current().GetBackend();
}

inline int64_t NameOwnPlayer(MenuOfTest& menu, const std::string& name)
{
    const auto player = UserMethods::Player();
    player->userNameForTag = player->username = name;
    UserMethods::UpdateUsername(player, nullptr);
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState();
    menu.world.Run(1);
    menu.OpenQuietMenus();
    return player->userId;
}

inline void OpenFriends(MenuOfTest& menu)
{
    TabBar::Instance()->ChangeTab(FriendsTab);
    menu.world.Run(2);
}

// A button in the row of that player.
inline void TapRow(MenuOfTest& menu, const std::string& name, const std::string& button, double seconds = 1)
{
    for (const FriendsBaseCell* cell :
         MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>()) {
        if (!cell->GetUser() || cell->GetUser()->username != name) continue;
        const Vector3 middle = cell->GetObject().Find(button)->GetTransform().GetPosition();
        Touch::Tap(middle.x, middle.y);
        return menu.world.Run(seconds);
    }
    FAIL() << "there is no " << name;
}

inline void AnswerYes(MenuOfTest& menu)
{
    const Vector3 yes = MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition();
    Touch::Tap(yes.x, yes.y);
    menu.world.Run(1);
}
