#include "home/popups/NotificationPermissionDialog.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "services/notifications/NotificationScheduler.h"
#include "tests/support/MenuOfTest.h"

TEST(Permission, IsAskedForUntilItIsGiven)
{
    MenuOfTest menu;
    auto& dialog = *MenuOfTest::Find("notification_permission").GetComponent<NotificationPermissionDialog>();
    EXPECT_FALSE(dialog.IsChatDialogValid(1)) << "the login has turned reminders on";

    Preferences::Current().Set("notificationEnabled", int64_t{0}); // as a device does whose player has taken them back
    EXPECT_FALSE(dialog.IsChatDialogValid(0));
    for (int time = 0; time < 3; ++time) {
        ASSERT_TRUE(dialog.IsChatDialogValid(1)) << time;
        dialog.TriggerPermissionDialog();
        menu.world.Run(1);
        if (time == 0) Screen::Save("notification_permission");
        menu.Tap("notification_permission/decline", 1);
        EXPECT_FALSE(dialog.IsChatDialogValid(1)) << "not twice a day";
        Preferences::Current().Set("chatPermissionLastTriggerTimestamp", Time::UtcNow() - 25 * 3'600'000);
    }
    EXPECT_FALSE(dialog.IsChatDialogValid(1)) << "that was enough";

    EXPECT_TRUE(dialog.IsAddFriendDialogValid(UserMethods::Player()));
    dialog.TriggerPermissionDialog();
    menu.world.Run(0.15); // it still comes
    menu.Tap("notification_permission/accept", 0.05);
    menu.Tap("notification_permission/accept", 1);
    EXPECT_TRUE(NotificationScheduler::GetHasEnabledNotifications());
    EXPECT_EQ(MenuOfTest::View(), "home");
}

TEST(Permission, MayBeAskedForAgainWhileTheDialogGoes)
{
    MenuOfTest menu;
    auto& dialog = *MenuOfTest::Find("notification_permission").GetComponent<NotificationPermissionDialog>();
    Preferences::Current().Set("notificationEnabled", int64_t{0});
    ASSERT_TRUE(dialog.IsChatDialogValid(1));
    dialog.TriggerPermissionDialog();
    menu.world.Run(1);
    menu.Tap("notification_permission/decline", 0.05);
    ASSERT_TRUE(dialog.IsAddFriendDialogValid(UserMethods::Player())); // the list below it can be touched again
    menu.world.Run(1);
    dialog.TriggerPermissionDialog();
    menu.world.Run(1);
    EXPECT_TRUE(MenuOfTest::Find("notification_permission/friend").IsActive());
}
