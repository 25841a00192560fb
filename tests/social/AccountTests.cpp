/*
 * Plays through what a player does with their account in the menus: choosing a name and picture,
 * setting a password, logging in, and moving the account to another device with a code. The tests
 * drive a simulated game through taps, typing and simulated time, then check the view on top, the
 * texts shown and the player that `UserMethods` reports. `RecordingDevice` supplies the answers of
 * the device, such as a picked photo, and `NetworkOfTest` delays or breaks the requests. A test
 * with two devices builds the second on the backend of the first, and `UserMethods` then answers
 * for the newer one. The last two tests call the picture and code helpers directly.
 */
#include "connector/Encryption.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Texture.h"
#include "profile/ProfileImage.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/settings/GameConfigMethods.h"
#include "social/accounts/LinkDevicePopup.h"
#include "social/accounts/SelectUsernamePopup.h"
#include "social/accounts/UploadProfileImage.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "ui/texts/LanguageSelection.h"
#include "ui/widgets/ButtonStateDisplay.h"

namespace {

// Enters the menu's world first, because `LocalPeers::Current()` depends on which world is
// current. The caller's world is current again when the scope ends.
std::shared_ptr<Backend> BackendOf(MenuOfTest& menu)
{
    const World::Scope scope(menu.world);
    return LocalPeers::Current().GetBackend();
}

// Creates another player, who can log in as Anna#1234 with the password "secret". Returns their id.
int64_t RegisterAnna(Backend& backend)
{
    Players& players = backend.GetPlayers();
    const int64_t anna = players.Create("Anna's phone");
    // This is a copy, so the changes below reach the backend's player only through `Update`.
    TarnwickUser user = *players.ReadFull(anna);
    user.username = user.userNameForTag = "Anna";
    user.userNameDigitTag = "1234";
    // The account holds the password in encoded form, while the tests type the plain "secret" into
    // the login form.
    user.password = OstrelConnector::Encryption::Encode("secret");
    players.Update(anna, user);
    return anna;
}

} // namespace

// Follows one player from the empty name form to a finished profile. The name has to come first,
// as the later steps start from the home page. The two failing picks at the end have to leave the
// uploaded picture as it is.
TEST(Accounts, ANewPlayerChoosesANameAndAPicture)
{
    MenuOfTest menu;
    SelectUsernamePopup::Instance()->ShowSelectUserName();
    menu.world.Run(0.7);
    Screen::Save("choose_name_empty");
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    menu.world.Run(0.2);
    Screen::Save("choose_name_de");
    LanguageSelection::SetAppLanguage(Language::en);
    LanguageSelection::SetLocaliseFileFromLanguage();
    // With an empty field there is nothing to confirm, so the button has to be off until a name is
    // typed.
    EXPECT_FALSE(MenuOfTest::Find("username_popup/confirm").GetComponent<ButtonStateDisplay>()->IsInteractable());
    // Of these nine characters four remain: the two spaces, the underscore, the # and the é are
    // dropped, which leaves "Anna".
    menu.Type("username_popup/name", "An n_a #é"); // the field leaves out what names can't contain
    EXPECT_EQ(MenuOfTest::Find("username_popup/name").GetComponent<TextInputTW>()->GetText(), "Anna");
    Screen::Save("choose_name");
    menu.Tap("username_popup/confirm", 1);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(MenuOfTest::Text("menu/pages/home/plank/name"), "ANNA ^C6EC2D2FF#0001"); // ^C… is a colour

    const std::filesystem::path photo = menu.world.DataFolder() / "photo.png";
    // The photo is twice as wide as high, so it has to be cropped and scaled down before it is
    // shown. A single colour makes the result easy to check wherever the crop lies.
    ASSERT_TRUE(Texture(1000, 500, {200, 30, 30, 255}).WritePng(photo));
    RecordingDevice::Current().picture = {.outcome = PickedPicture::Outcome::Chosen, .file = photo.string()};
    menu.Tap("menu/pages/home/lantern"); // opens the profile
    menu.Tap("profile_view/portrait/camera", 1);
    EXPECT_EQ(menu.View(), "profile_view");
    Screen::Save("profile");
    EXPECT_EQ(UserMethods::Player()->applicationAvatarUrl, "/pictures/1");
    // The profile and the home page each have a portrait of their own, and both have to show the
    // new picture without a restart.
    for (const char* portrait : {"profile_view/portrait/picture", "menu/pages/home/lantern/portrait"}) {
        const auto picture =
            MenuOfTest::Find(portrait).GetComponent<ProfileImage>()->GetPicture()->GetSharedMaterial().GetMainTexture();
        EXPECT_EQ(picture->GetWidth(), 256) << portrait;
        // The tolerance of 3 leaves room for small changes of the colour on the way through
        // scaling and storing.
        EXPECT_NEAR(picture->GetPixel(100, 100).r, 200, 3) << portrait;
    }

    // The outcome is still `Chosen`, so the device reports success, but the file can't be read.
    RecordingDevice::Current().picture.file = "/nowhere";
    menu.Tap("profile_view/portrait/camera", 1);
    EXPECT_EQ(menu.View(), "alert");
    // Closes the first alert. Otherwise the next check for "alert" would pass even if the second
    // failure showed nothing.
    Touch::PressBack();
    menu.world.Run(1);
    RecordingDevice::Current().picture = {.outcome = PickedPicture::Outcome::Failed, .missingProgram = "zenity"};
    menu.Tap("profile_view/portrait/camera", 1);
    EXPECT_EQ(menu.View(), "alert");
    Screen::Save("no_picture_dialog");
    // The address is the one from the successful upload, so neither failure has replaced or
    // cleared it.
    EXPECT_EQ(UserMethods::Player()->applicationAvatarUrl, "/pictures/1");
}

// The upload takes three requests. Before the last one is answered, the menus are loaded again, and in the second case
// another player has logged in.
TEST(Accounts, AnUploadedPictureGoesToThePlayerWhoChoseIt)
{
    for (const bool staysLoggedIn : {true, false}) {
        MenuOfTest menu;
        const auto backend = LocalPeers::Current().GetBackend();
        // The player's own id is read now, because after the log out below `UserMethods` reports
        // somebody else.
        const int64_t anna = RegisterAnna(*backend), player = UserMethods::Player()->userId;
        const std::filesystem::path photo = menu.world.DataFolder() / "photo.png";
        ASSERT_TRUE(Texture(1000, 500, {200, 30, 30, 255}).WritePng(photo));
        RecordingDevice::Current().picture = {.outcome = PickedPicture::Outcome::Chosen, .file = photo.string()};
        menu.Tap("menu/pages/home/lantern");
        const auto network = std::make_shared<NetworkOfTest>(/*delay=*/2);
        Methods::QueueExecutor()->Executor = network;
        // Waits for 0 seconds, so that the condition below is checked from the start of the
        // upload. With a delay of 2 seconds for each answer, the last request is still unanswered
        // when the wait ends, and what follows happens in that gap.
        menu.Tap("profile_view/portrait/camera", 0);
        // Waits until the last request is sent.
        ASSERT_TRUE(menu.world.RunUntil([&] { return network->lastUrl.ends_with("Complete"); }, 20));
        // Replaces the logged-in player directly, without the login form, whose own requests would
        // go through the same slow network and overwrite `lastUrl`.
        if (!staysLoggedIn) {
            UserMethods::LogOut(/*clearCache=*/true);
            const auto other = backend->GetPlayers().ReadFull(anna);
            other->password = OstrelConnector::Encryption::Encode("secret");
            UserMethods::PersistPlayer(other);
            KestrinHost::Instance()->ReInit();
        }
        Scenes::Load("Main");
        menu.world.Run(20); // until the upload is over
        // Has to hold before the picture is checked, as the next lines read the avatar of whoever
        // is logged in.
        ASSERT_EQ(UserMethods::Player()->userId, staysLoggedIn ? player : anna);
        const bool showsUploadedPicture = UserMethods::Player()->avatarId2 == 1;
        // Checks both directions: the player who stayed has to get the picture although the menus
        // were reloaded, and Anna must not get a picture that she didn't choose.
        EXPECT_EQ(showsUploadedPicture, staysLoggedIn);
    }
}

// The phone shows a code, and the tablet enters it. On the tablet, a wrong code, a missing network
// and a correct code without a confirmation all have to leave its own player logged in. Only the
// yes and the OK at the end lead to the phone's account.
TEST(Accounts, ACodeBringsTheAccountToAnotherDevice)
{
    MenuOfTest old("phone");
    // A mark on the phone's account. The tablet's new player doesn't have these 12 wins, so
    // finding them there at the end shows that the state came along too.
    UserMethods::PlayerState().GamesWon = 12;
    UserMethods::UpdatePlayerState();
    old.Tap("menu/pages/home/settings");
    Screen::Save("settings");
    old.Tap("settings_view/content/rows/link");
    Screen::Save("link_device");
    old.Tap("settings_view/link/main/old", 1);
    Screen::Save("link_device_code");
    const std::string code = MenuOfTest::Text("settings_view/link/give/code");
    EXPECT_EQ(code.size(), 11u) << "the code doesn't have nine letters and two spaces: " << code;
    // Has to be read before the tablet exists, since `UserMethods::Player()` then means the
    // tablet's player.
    const int64_t player = UserMethods::Player()->userId;

    MenuOfTest tablet("tablet", BackendOf(old));
    const int64_t before = UserMethods::Player()->userId;
    EXPECT_NE(before, player);
    // Starts from the home page, so the settings have to be closed before it is called again.
    const auto openCodeField = [&] {
        tablet.Tap("menu/pages/home/settings");
        tablet.Tap("settings_view/content/rows/link");
        tablet.Tap("settings_view/link/main/new");
    };
    openCodeField();
    // Nine letters, as in a real code, so the form accepts the length and the refusal concerns the
    // code itself.
    tablet.Type("settings_view/link/enter/code", "abcdefghi");
    tablet.Tap("settings_view/link/enter/confirm", 1);
    EXPECT_TRUE(MenuOfTest::Find("settings_view/link/enter/error").IsActive());
    Screen::Save("link_device_wrong");
    tablet.Tap("settings_view/close", 1);
    EXPECT_EQ(tablet.View(), "home");
    EXPECT_EQ(UserMethods::Player()->userId, before) << "a wrong code has switched the account";

    openCodeField();
    RecordingDevice::Current().networkReachable = false;
    tablet.Type("settings_view/link/enter/code", code);
    tablet.Tap("settings_view/link/enter/confirm");
    // Without a network nobody knows whether the code is right, so the message asks for another
    // try and doesn't call the code wrong.
    EXPECT_EQ(MenuOfTest::Text("settings_view/link/enter/error"), "That didn't work. Please try again in a moment.");
    RecordingDevice::Current().networkReachable = true;
    tablet.Type("settings_view/link/enter/code", ""); // selects the field again, which still contains the code
    // The position is read before the press, because the press itself already sends the code and
    // may change the page.
    const Vector3 confirm = MenuOfTest::Find("settings_view/link/enter/confirm").GetTransform().GetPosition();
    Touch::Press(confirm.x, confirm.y); // ends the typing, which sends the code before the finger is lifted
    tablet.world.Run(0.1);
    Touch::Release();
    tablet.world.Run(1);
    EXPECT_EQ(UserMethods::Player()->userId, before) << "the account was switched before the player has said yes";
    Screen::Save("link_device_found");
    tablet.Tap("settings_view/link/warning/yes");
    Screen::Save("link_device_done");
    // The 8 seconds leave time for the game to start again with the other account and return to
    // the menus.
    tablet.Tap("settings_view/link/success/ok", 8);
    EXPECT_EQ(Scenes::GetCurrent(), "Main");
    EXPECT_EQ(UserMethods::Player()->userId, player);
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_TRUE(UserMethods::PlayerState().HasLinkedDevice);
}

// On the phone, a player sets a password, with a typing mistake in the repetition. On the tablet,
// a login with an unknown name and one with a wrong password have to fail before the correct one
// succeeds.
TEST(Accounts, PasswordsAreTypedTwiceAndWrongLoginsChangeNothing)
{
    MenuOfTest phone("phone");
    // Changes a copy, so the new name reaches the player through `UpdateUsername` and not by
    // editing the shared object.
    auto named = std::make_shared<TarnwickUser>(*UserMethods::Player());
    named->userNameForTag = "Anna";
    UserMethods::UpdateUsername(named, /*receiver=*/nullptr);
    phone.Tap("menu/pages/home/lantern");
    phone.Tap("profile_view/password");
    phone.Type("password_popup/password", "secret");
    phone.Type("password_popup/again", "secres");
    phone.Tap("password_popup/confirm");
    Screen::Save("password");
    EXPECT_TRUE(MenuOfTest::Find("password_popup/error").IsActive());
    // If this key did delete a letter, "secres" would become "secre", then "secr" after the second
    // Backspace and "secrt" after the "t". The passwords would still differ, and the popup would
    // stay open.
    Keyboard::Press(EditKey::Backspace); // does nothing, as no field has the focus
    phone.Tap("password_popup/again", 0.1);
    Keyboard::Press(EditKey::Backspace);
    Keyboard::Type("t");
    phone.Tap("password_popup/confirm", 1);
    EXPECT_EQ(phone.View(), "profile_view");
    EXPECT_TRUE(UserMethods::PlayerState().UserSetPassword);
    // Keeps the phone's player at hand, because `UserMethods::Player()` means the tablet's player
    // from the next line on.
    const std::shared_ptr<TarnwickUser> anna = UserMethods::Player();

    MenuOfTest tablet("tablet", BackendOf(phone));
    const int64_t before = UserMethods::Player()->userId;
    tablet.Tap("menu/pages/home/lantern");
    tablet.Tap("profile_view/login");
    const auto logIn = [&](std::string_view name, std::string_view tag, std::string_view password) {
        for (const auto& [field, text] :
             {std::pair("username", name), std::pair("tag", tag), std::pair("password", password)}) {
            const std::string path = "login_popup/" + std::string(field);
            // The form keeps what was typed in the attempt before, and typing adds to it, so each
            // field is emptied first.
            MenuOfTest::Find(path).GetComponent<TextInputTW>()->SetText("");
            tablet.Type(path, text);
        }
        tablet.Tap("login_popup/confirm", 1);
    };
    logIn("Nobody", "0001", "secret");
    EXPECT_EQ(MenuOfTest::Text("login_popup/error"), "We can't find anybody by that name. Is the number right?");
    Screen::Save("login");
    // The number was given to the account by the backend, so it is read from the player and not
    // written out here.
    const std::string number = anna->userNameDigitTag.value_or("");
    // Differs from the password only in the capital S, so this also checks that case matters.
    logIn("Anna", number, "Secret");
    EXPECT_TRUE(MenuOfTest::Find("login_popup/error").IsActive());
    EXPECT_EQ(UserMethods::Player()->userId, before);
    EXPECT_TRUE(UserMethods::LoggedIn());

    logIn("Anna", number, "secret");
    tablet.world.Run(8);
    EXPECT_EQ(tablet.View(), "home");
    EXPECT_EQ(UserMethods::Player()->userId, anna->userId);
    EXPECT_TRUE(UserMethods::PlayerState().UserSetPassword) << "the account's document wasn't loaded";
}

// Tries all ways out of the login and password forms while a request is under way: the cross, a
// tap beside the form and the back key. After an error the forms have to close again, and a login
// that was held open like this still has to succeed.
TEST(Accounts, FormsCantBeClosedWhileTheyWaitForAnAnswer)
{
    MenuOfTest tablet("tablet");
    const auto backend = LocalPeers::Current().GetBackend();
    const int64_t anna = RegisterAnna(*backend), before = UserMethods::Player()->userId;
    // The test keeps a pointer of its own to the network, so it can change the delay and break or
    // mend the connection while the game is using it.
    const auto network = std::make_shared<NetworkOfTest>(/*delay=*/3);
    Methods::QueueExecutor()->Executor = network;
    tablet.Tap("menu/pages/home/lantern");
    // Takes 0.3 + 0.3 + 0.3 + 0.5 = 1.4 seconds. The network's delay has to be longer than that,
    // or the answer would arrive during the attempts and the form could close for a good reason.
    const auto confirmAndTryToClose = [&](const std::string& form) {
        tablet.Tap(form + "/confirm", 0.3);
        tablet.Tap(form + "/close", 0.3);
        tablet.TapAt({0, 600, 0}, 0.3); // beside the form
        Touch::PressBack();
        tablet.world.Run(0.5);
        EXPECT_EQ(tablet.View(), form);
    };
    const auto type = [&](const std::string& form, std::initializer_list<std::pair<const char*, const char*>> fields) {
        for (const auto& [field, text] : fields)
            tablet.Type(form + "/" + field, text);
    };

    network->isBroken = true;
    network->delay = 20; // seconds until the device notices that the network is broken
    tablet.Tap("profile_view/login");
    type("login_popup", {{"username", "Anna"}, {"tag", "1234"}, {"password", "secret"}});
    confirmAndTryToClose("login_popup");
    Screen::Save("login_waits");
    // Together with the 1.4 seconds above this is more than the delay of 20 seconds, so the
    // failure has arrived by now.
    tablet.world.Run(20);
    EXPECT_EQ(MenuOfTest::Text("login_popup/error"), "That didn't work. Please try again in a moment.");
    tablet.Tap("login_popup/close", 1);
    EXPECT_EQ(tablet.View(), "profile_view");
    EXPECT_EQ(UserMethods::Player()->userId, before);

    tablet.Tap("profile_view/password");
    type("password_popup", {{"password", "lantern"}, {"again", "lantern"}});
    confirmAndTryToClose("password_popup");
    tablet.world.Run(20);
    EXPECT_TRUE(MenuOfTest::Find("password_popup/error").IsActive());
    // The login form was closed with its cross, this one is closed with the back key, so both ways
    // are seen to work again after an error.
    Touch::PressBack();
    tablet.world.Run(1);
    EXPECT_EQ(tablet.View(), "profile_view");

    network->isBroken = false;
    network->delay = 3;
    tablet.world.Run(25); // until the earlier requests have failed
    tablet.Tap("profile_view/login");
    type("login_popup", {{"username", "Anna"}, {"tag", "1234"}, {"password", "secret"}});
    confirmAndTryToClose("login_popup");
    // The wait for "Splash" has to come first. The menus are themselves the scene "Main", so
    // waiting for "Main" alone would end at once, before the login has had any effect. The limit
    // is generous because each request takes 3 seconds.
    ASSERT_TRUE(tablet.world.RunUntil([&] { return Scenes::GetCurrent() == "Splash"; }, 90));
    // The login is done, so the rest of the start needn't be slow, and "Main" is reached within
    // the shorter limit.
    network->delay = 0;
    ASSERT_TRUE(tablet.world.RunUntil([&] { return Scenes::GetCurrent() == "Main"; }, 20));
    EXPECT_EQ(UserMethods::Player()->userId, anna);
}

// Leaves the page for entering the code before the backend has answered. The late answer must not
// switch the account by itself, but it isn't lost either: the next visit goes straight to the
// question.
TEST(Accounts, ACorrectCodeIsKeptIfThePlayerLeavesThePage)
{
    MenuOfTest tablet("tablet");
    const auto backend = LocalPeers::Current().GetBackend();
    const int64_t anna = RegisterAnna(*backend), before = UserMethods::Player()->userId;
    const auto network = std::make_shared<NetworkOfTest>(/*delay=*/3);
    tablet.Tap("menu/pages/home/settings");
    tablet.Tap("settings_view/content/rows/link");
    constexpr const char *Back = "settings_view/link/back", *Close = "settings_view/close";
    // The answer takes 3 seconds: in the first case it comes while the page closes, in the others later.
    for (const auto& [wayOut, seconds] : {std::pair(Back, 2.95), {Back, 0.3}, {Close, 0.3}}) {
        SCOPED_TRACE(std::string(wayOut) + " after " + std::to_string(seconds));
        // Each round has to begin on the link page with no code kept, or this tap would lead to
        // the question and there would be no field to type in. The end of the loop restores that
        // state.
        tablet.Tap("settings_view/link/main/new");
        // The code is made directly in the backend, as there is no second device here to show one.
        tablet.Type("settings_view/link/enter/code",
                    backend->GetPlayers().MakeAccountToken(anna, backend->Now()).token);
        Methods::QueueExecutor()->Executor = network;
        tablet.Tap("settings_view/link/enter/confirm", seconds);
        // The 10 seconds outlast the delay, so in each case the answer has arrived before the
        // checks.
        tablet.Tap(wayOut, 10);
        EXPECT_EQ(UserMethods::Player()->userId, before) << "the account was switched before the player has said yes";
        // The cross leads to the home page, the back button only to the page before. So the
        // settings are opened again only where they were closed.
        if (tablet.View() == "home") {
            tablet.Tap("menu/pages/home/settings");
            tablet.Tap("settings_view/content/rows/link");
        }
        EXPECT_TRUE(MenuOfTest::Find("settings_view/link/back").IsActive());
        tablet.Tap("settings_view/link/main/new"); // doesn't ask for the code again
        EXPECT_EQ(MenuOfTest::Text("settings_view/link/warning/name"), "ANNA#1234");
        Screen::Save("link_device_kept");
        // The no drops the kept code, which is why the next round is asked for one again.
        tablet.Tap("settings_view/link/warning/no", 1);
        EXPECT_EQ(tablet.View(), "home");
        tablet.Tap("menu/pages/home/settings");
        tablet.Tap("settings_view/content/rows/link");
    }
    LanguageSelection::SetAppLanguage(Language::de);
    LanguageSelection::SetLocaliseFileFromLanguage();
    // The new code has to arrive within the single second that the next tap waits, which the delay
    // of 3 seconds would prevent.
    network->delay = 0;
    tablet.Tap("settings_view/link/main/old", 1);
    // The text says how long the code is still valid, and has to be in German like the rest of the
    // page.
    EXPECT_NE(MenuOfTest::Text("settings_view/link/give/time").find(" Sek"), std::string::npos);
    Screen::Save("link_device_code_de");
}

// The buttons "yes" and "no" appear where the player has just clicked to confirm the code.
TEST(Accounts, ADoubleClickDoesntAnswerTheNextQuestion)
{
    MenuOfTest tablet("tablet");
    const auto backend = LocalPeers::Current().GetBackend();
    const int64_t anna = RegisterAnna(*backend), before = UserMethods::Player()->userId;
    tablet.Tap("menu/pages/home/settings");
    tablet.Tap("settings_view/content/rows/link");
    tablet.Tap("settings_view/link/main/new");
    tablet.Tap("settings_view/link/enter/code", 0.1);
    const std::string code = backend->GetPlayers().MakeAccountToken(anna, backend->Now()).token;
    // The field has to drop the pasted spaces and the line break and set its own: nine letters and
    // two spaces between the groups make the 11 characters checked below.
    Keyboard::Paste(" " + code.substr(0, 3) + "  " + code.substr(3) + " \n"); // copied with spaces
    EXPECT_EQ(MenuOfTest::Find("settings_view/link/enter/code").GetComponent<TextInputTW>()->GetText().size(), 11u);
    // The positions are read before the question appears, because the taps below go to fixed
    // points on the screen, as those of a hasty finger would.
    const Vector3 yes = MenuOfTest::Find("settings_view/link/warning/yes").GetTransform().GetPosition();
    const Vector3 no = MenuOfTest::Find("settings_view/link/warning/no").GetTransform().GetPosition();
    tablet.Tap("settings_view/link/enter/confirm", 0.2);
    // All three taps fall within 0.35 seconds of the confirmation: 0.2 from the tap before and 3 ×
    // 0.05 here. Neither a yes nor a no may count so soon.
    for (const Vector3 answer : {yes, no, yes})
        tablet.TapAt(answer, 0.05);
    tablet.world.Run(1);
    EXPECT_EQ(UserMethods::Player()->userId, before);
    EXPECT_TRUE(MenuOfTest::Find("settings_view/link/warning").IsActive())
        << "a double click has answered the question";
    // The same point counts once the question has been visible for a while. This also shows that
    // the early taps were ignored and didn't simply miss the button.
    tablet.TapAt(yes, 1);
    EXPECT_EQ(UserMethods::Player()->userId, anna);
}

// First the settings are closed and opened again, and still ask whether to switch the account. Then the player says
// yes, and leaves the settings in different ways.
TEST(Accounts, AYesSwitchesTheAccountHoweverTheSettingsAreClosed)
{
    using Answer = std::function<void(MenuOfTest&)>;
    // Builds an answer that says yes and then leaves in the given way. The tablet is passed in
    // only when the answer is called, because each case creates its own.
    const auto yesThen = [](Answer leave) {
        return [leave = std::move(leave)](MenuOfTest& tablet) {
            tablet.Tap("settings_view/link/warning/yes");
            leave(tablet);
        };
    };
    struct Case {
        const char* name;
        Answer answer;
        bool switchesAccount = true;
    };
    const Case cases[] = {
        {"OK", yesThen([](MenuOfTest& tablet) { tablet.Tap("settings_view/link/success/ok"); })},
        {"the cross", yesThen([](MenuOfTest& tablet) { tablet.Tap("settings_view/close"); })},
        {"the back key", yesThen([](MenuOfTest&) { Touch::PressBack(); })},
        {"the shade", yesThen([](MenuOfTest& tablet) { tablet.TapAt({0, 600, 0}, 0.3); })},
        {"a yes that comes too late",
         [](MenuOfTest& tablet) {
             // After 0.05 seconds the settings are still closing, so the button can still be
             // tapped, but the player has already left and the yes must not count.
             tablet.Tap("settings_view/close", 0.05);
             tablet.Tap("settings_view/link/warning/yes");
         },
         false},
    };
    for (const Case& given : cases) {
        SCOPED_TRACE(given.name);
        MenuOfTest tablet("tablet");
        const auto backend = LocalPeers::Current().GetBackend();
        const int64_t anna = RegisterAnna(*backend), before = UserMethods::Player()->userId;
        const auto openCodeField = [&] {
            tablet.Tap("menu/pages/home/settings");
            tablet.Tap("settings_view/content/rows/link");
            tablet.Tap("settings_view/link/main/new");
        };
        openCodeField();
        tablet.Type("settings_view/link/enter/code",
                    backend->GetPlayers().MakeAccountToken(anna, backend->Now()).token);
        tablet.Tap("settings_view/link/enter/confirm", 1);
        tablet.Tap("settings_view/close", 1);
        // The code was kept when the settings were closed, so this time the last tap leads to the
        // question and not to the field.
        openCodeField();
        given.answer(tablet);
        // `RunUntil` yields false when the 2 seconds pass without the scene "Splash", which is
        // what the late yes has to lead to.
        EXPECT_EQ(tablet.world.RunUntil([] { return Scenes::GetCurrent() == "Splash"; }, 2), given.switchesAccount)
            << (given.switchesAccount ? "the account isn't switched"
                                      : "the account is switched while the settings close");
        // After a switch this waits for the restart to end. With the late yes the menus were never
        // left, so it holds at once.
        ASSERT_TRUE(tablet.world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 20));
        EXPECT_TRUE(UserMethods::LoggedIn());
        EXPECT_EQ(UserMethods::Player()->userId, given.switchesAccount ? anna : before);
    }
}

// Checks the crop and the eight orientations by following the colours of single pixels from the
// photo into the result.
TEST(Accounts, PhotosAreCroppedAndSetUpright)
{
    // Each pixel has a colour of its own: red for its column, green for its row.
    Texture photo(8, 4);
    // The largest values are 7 × 30 = 210 and 3 × 60 = 180, so they fit into a byte and no two
    // pixels share a colour.
    for (int x = 0; x < 8; ++x)
        for (int y = 0; y < 4; ++y)
            photo.SetPixel(x, y, {static_cast<uint8_t>(x * 30), static_cast<uint8_t>(y * 60), 0, 255});
    // Two corners are enough to tell the orientations apart, as the eight pairs below all differ.
    // In orientation 1, for example, the lower row runs from (5, 3) to (2, 3): the photo's top row
    // backwards, which is a half turn.
    struct Case {
        int orientation;
        Pixel lowerLeft, lowerRight;
    };
    // Has to use the same formula as the loop above, since it predicts the colour of the photo's
    // pixel at this place.
    const auto at = [](int x, int y) {
        return Pixel{static_cast<uint8_t>(x * 30), static_cast<uint8_t>(y * 60), 0, 255};
    };
    // Each case says from where in the photo the lower corners of the upright picture come. The picture is a square,
    // which keeps the middle four columns, 2 to 5. The orientations 2, 3, 6 and 7 also swap columns and rows.
    const Case cases[] = {{0, at(2, 0), at(5, 0)}, {1, at(5, 3), at(2, 3)}, {2, at(5, 0), at(5, 3)},
                          {3, at(2, 3), at(2, 0)}, {4, at(5, 0), at(2, 0)}, {5, at(2, 3), at(5, 3)},
                          {6, at(2, 0), at(2, 3)}, {7, at(5, 3), at(5, 0)}};
    for (const Case& test : cases) {
        // The photo is 8 × 4, so a 4 × 4 target drops (8 - 4) / 2 = 2 columns on each side and
        // needs no scaling. That is why the colours can be compared exactly.
        const auto cut =
            UploadProfileImage::ResampleAndCrop(photo, test.orientation, /*targetWidth=*/4, /*targetHeight=*/4);
        EXPECT_EQ(cut->GetPixel(0, 0), test.lowerLeft) << "orientation " << test.orientation;
        EXPECT_EQ(cut->GetPixel(3, 0), test.lowerRight) << "orientation " << test.orientation;
    }
    // A square result can't show whether its sides were swapped. With a target of 4 × 2, a quarter
    // turn has to give a picture 2 pixels wide.
    constexpr int RotatedLeft = 2;
    EXPECT_EQ(
        UploadProfileImage::ResampleAndCrop(photo, RotatedLeft, /*targetWidth=*/4, /*targetHeight=*/2)->GetWidth(), 2)
        << "width and height aren't swapped";
}

TEST(Accounts, CodesAreSplitIntoGroups)
{
    // The letters become capitals, and the length decides the groups: nine letters make three
    // groups of three, eight make two of four, and five stay together.
    EXPECT_EQ(LinkDevicePopup::ParseToken("abcdefghi"), "ABC DEF GHI");
    EXPECT_EQ(LinkDevicePopup::ParseToken("abcdefgh"), "ABCD EFGH");
    EXPECT_EQ(LinkDevicePopup::ParseToken("abcde"), "ABCDE");
}
