#include "home/MainView.h"

#include "collection/BoosterSelectionView.h"
#include "collection/CardInfoPopup.h"
#include "home/ComingSoon.h"
#include "home/PlayButtonDoors.h"
#include "matchscreen/screens/PreGameView.h"
#include "matchscreen/widgets/AdFadeout.h"
#include "menus/MenuScroller.h"
#include "platform/device/Device.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "profile/ProfileImage.h"
#include "services/KestrinUtils.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "social/accounts/UploadProfileImage.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/fitting/texts/SpriteAlignToText.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(MainView)

bool MainView::IsLookingForOpponent() const
{
    return m_playButton->GetButtonState() == PlayButtonDoors::ButtonStates::LookingForOpponent;
}

void MainView::OnStart()
{
    // After a match, an advertisement may still cover the screen. This lets the cover fade out.
    if (AdFadeout* cover = AdFadeout::Instance()) cover->MainViewShown();
    m_playButton->OnPlayClicked.Add(this, &MainView::OnPlayClicked);
    m_boosterSelectionView->OnClose.Add(this, &MainView::OnSelectionClosed);
    m_settingsButton->OnClick.Add(this, [this] { Open(m_settingsView); });
    m_inboxButton->OnClick.Add(this, [this] { Open(m_inboxView); });
    m_challengesButton->OnClick.Add(this, [this] { Open(m_challengesView); });
    m_statsButton->OnClick.Add(this, [this] { Open(m_statsView); });
    m_profileButton->OnClick.Add(this, [this] { Open(m_profileView); });
    m_achievementButton->OnClick.Add(this, &MainView::OpenRanking); // the leagues, despite the button's name
    UploadProfileImage::OnPlayerChangedProfilePicture().Add(this, [this] { ShowPlayer(); });
    UserMethods::OnUsernameChanged().Add(this, &MainView::OnLogin);
    // A player without a name is called "You", in the language of the game.
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, [this] { ShowNameAndLevel(); });
    if (UserMethods::Player()) {
        ShowPlayer();
        // Friends see the player online once the next request tells the backend.
        UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, /*send=*/false);
    }
    if (CommonHelper::IsTutorial()) AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Step_1_MainMenuVisible);
    for (const Ref<Transform>& part : transformsToOffset)
        m_authoredHeights.push_back(part->GetLocalPosition().y);
    Layout();
}

// The top bar moves when the window is resized.
void MainView::OnUpdate()
{
    if (m_alignTopContentTo->GetPosition().y != m_layoutHeight) Layout();
}

void MainView::Layout()
{
    m_layoutHeight = m_alignTopContentTo->GetPosition().y; // the lower edge of the top bar
    const Vector3 upperPart = m_alignTransform->GetPosition();
    m_alignTransform->SetPosition({upperPart.x, m_layoutHeight + m_alignTopContentOffset, upperPart.z});
    m_backgroundToExpand->SetDimensions(
        {m_backgroundToExpand->GetDimensions().x,
         m_topContentAnchor->GetPosition().y - m_backgroundToExpand->GetTransform().GetPosition().y});
    // The parts below move the opposite way, each by its share of what the upper part has moved.
    const float shift = m_alignTransform->GetLocalPosition().y;
    for (size_t i = 0; i < std::min(transformsToOffset.size(), offsetAlpha.size()); ++i) {
        Transform& part = *transformsToOffset[i];
        const Vector3 position = part.GetLocalPosition();
        part.SetLocalPosition({position.x, m_authoredHeights[i] - shift * offsetAlpha[i], position.z});
    }
}

// ---- buttons ----

void MainView::Open(const Ref<ViewController>& view)
{
    if (view)
        NavigationManager::Instance()->Push(*view);
    else
        ShowComingSoon();
}

void MainView::OpenRanking()
{
    if (RankingConfigMethods::RankingHidden())
        ShowComingSoon();
    else
        Open(m_rankView);
}

// ---- the player's name and picture ----

void MainView::OnEnable()
{
    Audio::Post("MUSIC_MENU");
    UserMethods::OnLogin().Add(this, &MainView::OnLogin);
    if (!UserMethods::Player()) return;
    ShowNameAndLevel();
    // Settles the trophies of a match that the player has left.
    RankingConfigMethods::UpdateStoredRankChange();
}

void MainView::OnDisable() { UserMethods::OnLogin().Remove(this, &MainView::OnLogin); }

void MainView::OnLogin(TarnwickUser&)
{
    RankingConfigMethods::UpdateStoredRankChange();
    ShowPlayer();
}

void MainView::ShowPlayer()
{
    ShowNameAndLevel();
    if (const auto player = UserMethods::Player())
        m_profileImage->SetProfileImage(player, /*checkForUpdatedPicture=*/true);
}

void MainView::ShowNameAndLevel()
{
    const auto player = UserMethods::Player();
    if (!player) return;
    std::string name = player->GetUsernameTruncated();
    const bool hasChosenName = player->userNameDigitTag.has_value();
    if (hasChosenName) name += " " + m_nameTagColorCode + player->GetTag();
    m_name->SetText(name);
    if (m_levelText) m_levelText->SetText(std::to_string(player->GetLevel()));
    if (m_alignLevel) m_alignLevel->Align();
}

// ---- starting a match ----

void MainView::OnPlayClicked()
{
    if (Device::Current().IsNetworkReachable()) return StartMatch();
    Alert::Instance()->ShowSimpleError(Text("alert.match_making.bad_connection.title"),
                                       Text("alert.match_making.bad_connection.description"), /*shadeDismissal=*/false);
    m_playButton->OnOpenDoors(); // opens the doors at once, despite its name
}

void MainView::StartMatch()
{
    constexpr int FewestToChooseFrom = 4; // with three cards, there is only one hand

    NavigationManager& navigation = *NavigationManager::Instance();
    // While the doors were closing, the player may have opened another view, or a friend's challenge may have come.
    // Automatic play starts the match all the same.
    if (navigation.StackSize() > 1 && !KestrinUtils::IsAutoPlayOn()) return m_playButton->ResetButton();
    // After the tutorial, players who have enough cards first choose a hand, and so do testers who may use every card.
    if (CommonHelper::IsTutorial())
        AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Step_2_PlayerClickedPlay);
    else if (BoosterHelper::GetAmountOfBoostersUserOwns() >= FewestToChooseFrom || CardInfoPopup::OffersAllCards())
        return ChooseCards();
    auto& search = *m_preGameView->GetComponent<PreGameView>();
    search.SetGameMode(OstrelRTP::GameType::Classic);
    search.m_cancelledCallback = [doors = m_playButton] {
        if (doors) doors->ResetButton();
    };
    navigation.Push(*m_preGameView);
}

void MainView::ChooseCards()
{
    constexpr float Delay = 0.4f;

    m_boosterSelectionView->Show(BoosterSelectType::Classic);
    MenuScroller::Instance()->SetInteractionEnabled(false);
    SceneObjectExtensions::CustomActivate(m_boosterSelectionView->GetObject(), true, Delay);
    m_hiding = CallLater(Delay, [this] { ShowContent(false); }); // the selection covers the content by now
}

void MainView::OnSelectionClosed(BoosterSelectType selectType)
{
    if (selectType != BoosterSelectType::Classic) return;
    m_hiding.Stop();
    ShowContent(true);
    m_playButton->ResetButton();
}

void MainView::ShowContent(bool visible)
{
    for (const Ref<SceneObject>& part : m_mainContent)
        part->SetActive(visible);
}
