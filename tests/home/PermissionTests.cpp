#include "home/popups/NotificationPermissionDialog.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "services/notifications/NotificationScheduler.h"
#include "tests/support/MenuOfTest.h"

constexpr int NoMessage = 0, OneMessage = 1; // sent by the player in the chat that has just been closed

TEST(NotificationPermission, IsAskedForUntilItIsGiven)
{
    MenuOfTest menu;
    auto& dialog = *MenuOfTest::Find("notification_permission").GetComponent<NotificationPermissionDialog>();
    EXPECT_FALSE(dialog.IsChatDialogValid(OneMessage))
        << "the dialog is due though the login has turned notifications on";

    Preferences::Current().Set("notificationEnabled", int64_t{0}); // as when the player forbids notifications
    EXPECT_FALSE(dialog.IsChatDialogValid(NoMessage));
    for (int attempt = 0; attempt < 3; ++attempt) {
        ASSERT_TRUE(dialog.IsChatDialogValid(OneMessage)) << "the dialog isn't due after " << attempt << " refusals";
        dialog.TriggerPermissionDialog();
        menu.world.Run(1);
        if (attempt == 0) Screen::Save("notification_permission");
        menu.Tap("notification_permission/decline", 1);
        EXPECT_FALSE(dialog.IsChatDialogValid(OneMessage)) << "the dialog is due twice a day";
        Preferences::Current().Set("chatPermissionLastTriggerTimestamp",
                                   Time::UtcNow() - 25 * 3'600'000); // 25 hours ago
    }
    EXPECT_FALSE(dialog.IsChatDialogValid(OneMessage)) << "the dialog is due a fourth time";

    EXPECT_TRUE(dialog.IsAddFriendDialogValid(UserMethods::Player())); // any user will do as the new friend
    dialog.TriggerPermissionDialog();
    menu.world.Run(0.15); // the dialog is still opening
    menu.Tap("notification_permission/accept", 0.05);
    menu.Tap("notification_permission/accept", 1);
    EXPECT_TRUE(NotificationScheduler::GetHasEnabledNotifications());
    EXPECT_EQ(MenuOfTest::View(), "home");
}

TEST(NotificationPermission, CanBeAskedForAgainWhileTheDialogCloses)
{
    MenuOfTest menu;
    auto& dialog = *MenuOfTest::Find("notification_permission").GetComponent<NotificationPermissionDialog>();
    Preferences::Current().Set("notificationEnabled", int64_t{0});
    ASSERT_TRUE(dialog.IsChatDialogValid(OneMessage));
    dialog.TriggerPermissionDialog();
    menu.world.Run(1);
    menu.Tap("notification_permission/decline", 0.05);
    // The list below the dialog can be touched again, so a friend may be added now.
    ASSERT_TRUE(dialog.IsAddFriendDialogValid(UserMethods::Player()));
    menu.world.Run(1);
    dialog.TriggerPermissionDialog();
    menu.world.Run(1);
    EXPECT_TRUE(MenuOfTest::Find("notification_permission/friend").IsActive());
}
