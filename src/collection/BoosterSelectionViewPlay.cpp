#include "collection/BoosterSelectionView.h"
#include "collection/CardInfoPopup.h"
#include "matchscreen/screens/PreGameView.h"
#include "menus/BoosterMenuHand.h"
#include "menus/EnergyBar.h"
#include "menus/MenuScroller.h"
#include "platform/device/Device.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/sound/Audio.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/commerce/EnergyMethods.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <cmath>

using OstrelRTP::GameType;

void BoosterSelectionView::RefreshPlayButton()
{
    if (!GetObject().IsActive()) return;
    const bool isPlayable = m_boosterHand->IsBoosterHandPlayable();
    m_playButtonState->SetInteractable(isPlayable);
    if (m_selectionType != BoosterSelectType::Classic) return;
    const int cost = m_boosterHand->GetCostOfHand();
    m_energyBar->UpdateCurrentEnergy(/*delay=*/0, /*duration=*/0.4f, cost);
    m_totalEnergyPlayButton->SetText(std::to_string(cost));
}

void BoosterSelectionView::OnPlay()
{
    if (m_playClicked) return;
    if (!m_boosterHand->IsBoosterHandPlayable()) return AnalyticsManager::TriedClickingPlay(m_selectionType);
    if (!Device::Current().IsNetworkReachable())
        return Alert::Instance()->ShowSimpleError(Text("alert.match_making.bad_connection.title"),
                                                  Text("alert.match_making.bad_connection.description"),
                                                  /*shadeDismissal=*/true);

    auto& search = *m_preGameView->GetComponent<PreGameView>();
    const auto play = [&](GameType mode, OnlineApplicationActivity activity) {
        m_playClicked = true;
        search.SetGameMode(mode);
        UserMethods::UpdatePlayerApplicationActivity(activity, /*send=*/false); // the next request tells the backend
        PushPreGameView();
    };
    switch (m_selectionType) {
    case BoosterSelectType::Tournament:
        return play(GameType::Tournament, OnlineApplicationActivity::PlayingTournament);
    case BoosterSelectType::Friend:
        return play(GameType::Friend, OnlineApplicationActivity::LookingForOpponent);
    case BoosterSelectType::Classic:
        m_playClicked = true;
        search.SetGameMode(GameType::Classic);
        return PlayClassic();
    case BoosterSelectType::NoSelection:
        return;
    }
}

void BoosterSelectionView::PlayClassic()
{
    CheckHandAndUpdate(); // stores the hand
    auto& search = *m_preGameView->GetComponent<PreGameView>();
    const bool isUnlimited = UserMethods::PlayerState().HasUserUnlimitedEnergy();
    search.SetUnlimitedEnergy(isUnlimited);
    if (isUnlimited) return PushPreGameView();
    if (EnergyMethods::AdditionalEnergyNeededForSelection() > 0) return OfferEnergy();
    UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity::LookingForOpponent, /*send=*/false);
    m_energyAnimation = StartSequence(DrawEnergyAndPlay());
}

void BoosterSelectionView::PushPreGameView()
{
    // A popup may have opened during the energy's animation, such as a friend's challenge.
    if (NavigationManager::Instance()->StackSize() > 1) {
        UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, /*send=*/false);
        return OnPreGameCancelled();
    }
    m_preGameView->GetComponent<PreGameView>()->m_cancelledCallback = [view = Ref(this)] {
        if (view) view->OnPreGameCancelled();
    };
    NavigationManager::Instance()->Push(*m_preGameView);
    AnalyticsManager::LogCustomEvent("ClickedPlay", AnalyticsManager::EventLevel::Verbose);
}

void BoosterSelectionView::OnPreGameCancelled()
{
    m_playClicked = false;
    if (m_selectionType == BoosterSelectType::Classic) m_energyBar->FadeToDefault(); // back into the top bar
    RefreshPlayButton();
}

// ---- energy ----

// Shows energy flying from the bar into the play button, then opens the search for an opponent. The player pays the
// energy only when the match begins.
Sequence BoosterSelectionView::DrawEnergyAndPlay()
{
    constexpr int Bolts = 10;
    constexpr float BoltFlightTime = 1; // seconds for a flight as long as the screen is high

    Audio::Post("ENERGY_PICKED");
    m_energyBar->AnimateEnergyParticles(m_energyBar->GetBoltTransform().GetPosition(),
                                        m_energyIconPlayButton->GetPosition(), Bolts, BoltFlightTime);
    m_energyBar->m_countBoosters = false; // the bar shows the energy that will be left
    m_energyBar->UpdateCurrentEnergy(/*delay=*/0, /*duration=*/0.8f);
    co_await Seconds(0.8);
    m_energyBar->m_countBoosters = true;
    const auto cost = static_cast<float>(m_boosterHand->GetCostOfHand());
    for (float done = 0; done < 1;) { // counts the cost on the button down to 0, in half a second
        done += 2 * Time::Delta();
        m_totalEnergyPlayButton->SetText(std::to_string(std::lrint(cost * std::max(0.0f, 1 - done))));
        co_await NextFrame();
    }
    co_await Seconds(0.5);
    PushPreGameView();
}

void BoosterSelectionView::OfferEnergy()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.Push(*m_outOfEnergy);
    navigation.OnModalWillHide.Add(this, &BoosterSelectionView::OnWillHideModal);
}

void BoosterSelectionView::OnWillHideModal(ViewController& popup)
{
    if (&popup != m_outOfEnergy.Get()) return;
    m_playClicked = false;
    NavigationManager::Instance()->OnModalWillHide.Remove(this, &BoosterSelectionView::OnWillHideModal);
}

// ---- back ----

void BoosterSelectionView::OnBack()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    if (navigation.StackSize() > 1 || navigation.IsRunningViewAction()) return; // a popup is open or opening
    CheckHandAndUpdate();                                                       // stores the hand
    Close();
    navigation.OnModalWillHide.Remove(this, &BoosterSelectionView::OnWillHideModal);
    AnalyticsManager::TrackBackFromBoosterSelectView(m_selectionType);
}

void BoosterSelectionView::LeaveToShop()
{
    if (!GetObject().IsActive()) return;
    CheckHandAndUpdate();
    Close();
}

void BoosterSelectionView::Close()
{
    m_energyAnimation.Stop();
    m_playClicked = true; // while the panel closes, taps do nothing
    SceneObjectExtensions::CustomActivate(GetObject(), false, /*delay=*/0);
    OnClose(m_selectionType);
    AlphaTo(*m_background, 0, 0.3f).SetDelay(0.2f).OnComplete([background = m_background] {
        if (background) background->GetObject().SetActive(false);
    });
}

// Stores the hand for classic matches in the player's document if no slot is empty. The document is sent with its next
// change.
void BoosterSelectionView::CheckHandAndUpdate()
{
    const Hand& hand = GetHand();
    if (m_selectionType == BoosterSelectType::Classic && std::ranges::find(hand, std::string()) == hand.end())
        UserMethods::PlayerState().SelectedBoosters = hand;
}
