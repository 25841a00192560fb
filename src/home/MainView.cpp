#include "home/MainView.h"

#include "home/PlayButtonDoors.h"
#include "matchscreen/screens/PreGameView.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "profile/ProfileImage.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/alerts/Alert.h"
#include "ui/fitting/texts/SpriteAlignToText.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageProvider.h"

REGISTER_COMPONENT(MainView)

bool MainView::IsLookingForOpponent() const
{
    return m_playButton->GetButtonState() == PlayButtonDoors::ButtonStates::LookingForOpponent;
}

void MainView::OnStart()
{
    m_playButton->OnPlayClicked.Add(this, &MainView::OnPlayClicked);
    m_settingsButton->OnClick.Add(this, [this] { NavigationManager::Instance()->Push(*m_settingsView); });
    UserMethods::OnUsernameChanged().Add(this, &MainView::OnLogin);
    if (UserMethods::Player()) {
        ShowPlayer(true);
        UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, false);
    }
    if (CommonHelper::IsTutorial()) AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Step_1_MainMenuVisible);
}

void MainView::OnEnable()
{
    Audio::Post("MUSIC_MENU");
    UserMethods::OnLogin().Add(this, &MainView::OnLogin);
    ShowPlayer(false);
}

void MainView::OnDisable() { UserMethods::OnLogin().Remove(this, &MainView::OnLogin); }

void MainView::OnLogin(TarnwickUser& user) { ShowPlayer(true); }

void MainView::ShowPlayer(bool withPicture)
{
    const auto player = UserMethods::Player();
    if (!player) return;
    std::string name = player->GetUsernameTruncated();
    if (player->userNameDigitTag) name += " " + m_nameTagColorCode + player->GetTag(); // with a name of their own
    m_name->SetText(name);
    m_levelText->SetText(std::to_string(player->GetLevel()));
    if (m_alignLevel) m_alignLevel->Align();
    if (withPicture) m_profileImage->SetProfileImage(player, true);
}

// ---- into a match ----

void MainView::OnPlayClicked()
{
    if (Device::Current().IsNetworkReachable()) return StartMatch();
    const auto text = [](std::string_view key) { return LanguageProvider::GetNamedTextImmediate(key); };
    Alert::Instance()->Show(text("alert.match_making.bad_connection.description"),
                            text("alert.match_making.bad_connection.title"),
                            {{.buttonType = Alert::AlertButtonType::Primary, .buttonTitle = "alert.ok"}}, false);
    m_playButton->OnOpenDoors();
}

void MainView::StartMatch()
{
    if (CommonHelper::IsTutorial())
        AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Step_2_PlayerClickedPlay);
    auto& search = *m_preGameView->GetComponent<PreGameView>();
    search.SetGameMode(OstrelRTP::GameType::Classic);
    search.m_cancelledCallback = [doors = m_playButton] {
        if (doors) doors->ResetButton();
    };
    NavigationManager::Instance()->Push(*m_preGameView);
}
