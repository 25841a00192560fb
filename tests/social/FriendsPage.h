#pragma once

#include "menus/TabBar.h"
#include "platform/touch/Keyboard.h"
#include "services/friends/FriendsMethods.h"
#include "social/friends/FriendsBaseCell.h"
#include "tests/support/MenuOfTest.h"

#include <string>

// Helpers for tests of the friends page.

constexpr int HomeTab = 2, FriendsTab = 3;
constexpr double PollTime = 16; // by then, the device has asked for friends, invitations and chats again

inline std::shared_ptr<Backend> BackendOf(MenuOfTest& menu)
{
    const World::Scope scope(menu.world);
    return LocalPeers::Current().GetBackend();
}

// Gives this device's player a name, and opens the menus as after the tutorial. Returns the player's id.
inline int64_t OpenMenusAs(MenuOfTest& menu, const std::string& name)
{
    const auto player = UserMethods::Player();
    player->userNameForTag = player->username = name;
    UserMethods::UpdateUsername(player, /*receiver=*/nullptr);
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState();
    menu.world.Run(1);
    menu.OpenMenusWithoutPopups();
    return player->userId;
}

inline void OpenFriends(MenuOfTest& menu)
{
    TabBar::Instance()->ChangeTab(FriendsTab);
    menu.world.Run(2);
}

// Taps a button in the row of the friend or opponent with this name.
inline void TapRow(MenuOfTest& menu, const std::string& name, const std::string& button, double seconds = 1)
{
    for (const FriendsBaseCell* cell :
         MenuOfTest::Find("menu/pages/friends/list/content").GetComponentsInChildren<FriendsBaseCell>()) {
        if (!cell->GetUser() || cell->GetUser()->username != name) continue;
        const Vector3 middle = cell->GetObject().Find(button)->GetTransform().GetPosition();
        Touch::Tap(middle.x, middle.y);
        return menu.world.Run(seconds);
    }
    FAIL() << "the friends page has no row for " << name;
}

// Taps "yes" in the alert, or its only button, which closes it.
inline void AnswerYes(MenuOfTest& menu)
{
    const Vector3 yes = MenuOfTest::Find("alert/buttons").GetChild(0).GetTransform().GetPosition();
    Touch::Tap(yes.x, yes.y);
    menu.world.Run(1);
}
