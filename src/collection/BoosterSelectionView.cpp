#include "collection/BoosterSelectionView.h"

#include "collection/BoosterListNode.h"
#include "collection/CardInfoPopup.h"
#include "collection/SortedBoosters.h"
#include "menus/BoosterMenuCard.h"
#include "menus/BoosterMenuHand.h"
#include "menus/EnergyBar.h"
#include "menus/MenuScroller.h"
#include "menus/ShopNavigation.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/layout/LayoutController.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/pools/PoolManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterSelectionView)

namespace {

// Returns the index of the first empty slot, or -1 if the hand is full.
int FindFreeSlot(const std::vector<std::string>& hand)
{
    const auto free = std::ranges::find(hand, std::string());
    return free == hand.end() ? -1 : static_cast<int>(free - hand.begin());
}

} // namespace

void BoosterSelectionView::OnStart()
{
    m_playButton->OnClick.Add(this, &BoosterSelectionView::OnPlay);
    m_backButton->OnClick.Add(this, &BoosterSelectionView::OnBack);
    m_boosterHand->OnClickBooster.Add(this, &BoosterSelectionView::OnBoosterHandCardClicked);
    CardInfoPopup& popup = *m_cardDescriptionPopup;
    popup.OnClosePopupEvent.Add(this, &BoosterSelectionView::RefreshPlayButton);
    popup.OnBoosterSwapedFinished.Add(this, &BoosterSelectionView::RefreshPlayButton);
    popup.OnSelectButtonClicked.Add(this, &BoosterSelectionView::OnSelectButtonBoosterClicked);
    popup.OnRechargePurchased.Add(this, [this](BoosterMenuCard& card) {
        RefreshRechargeLabels(card.GetBooster()->boosterInternalName);
        Refresh();
    });
    popup.OnAnimateCardBackDown.Add(this, [this] { m_isSwapingCards = false; }); // the player keeps the hand as it is
    ShopNavigation::OnOpen().Add(this, [this](ShopSection) { LeaveToShop(); });
    UserMethods::OnPlayerStateChanged().Add(this, [this](const TWUserState&) {
        if (GetObject().IsActive() && m_cardsOwned != BoosterHelper::GetAmountOfBoostersUserOwns()) Refresh();
    });
    // Raised when the backend has refused a fee, a prize or a recharge of the tournament.
    TournamentMethods::OnRunChanged().Add(this, [this] {
        if (GetObject().IsActive()) Refresh();
    });
}

void BoosterSelectionView::Show(BoosterSelectType selectType)
{
    m_selectionType = selectType;
    m_boosterHand->Setup(selectType);
    const bool isTournament = selectType == BoosterSelectType::Tournament;
    const bool isClassic = selectType == BoosterSelectType::Classic;
    if (isTournament || isClassic) {
        m_tournamentRules->SetActive(isTournament);
        // The cards of the list lie below the rules of the tournament.
        m_allBoostersTransform->GetTransform().SetLocalPosition({0, isTournament ? -m_tournamentRulesHeight : 0, -5});
    } else {
        Debug::LogWarning("Selection not valid"); // no screen opens the panel for other matches
    }
    KillTweens(*m_background); // it may be fading out
    m_background->GetObject().SetActive(true);
    m_background->SetAlpha(0);
    AlphaTo(*m_background, 1, 0.3f).SetDelay(0.15f);
    constexpr float BesideEnergy = -54; // x; leaves room for the energy that the hand costs
    Transform& play = m_playButtonText->GetTransform();
    const Vector3 position = play.GetLocalPosition();
    play.SetLocalPosition({isClassic ? BesideEnergy : 0, position.y, position.z});
    m_powerOnPlay->SetActive(isClassic);
    m_playClicked = false;
}

void BoosterSelectionView::OnEnable()
{
    constexpr float UntilCovered = 0.45f; // seconds until the panel hides the tabs
    HandleBackKeyOf(NavigationManager::Instance()->GetRootViewController());
    m_energyBar->SetBoosterViewVisible(m_selectionType == BoosterSelectType::Classic);
    CallLater(UntilCovered, [this] { SceneObjectExtensions::CustomActivate(*m_tabActivator, false); });
    if (UserMethods::Player()) {
        m_boosterHand->Setup(m_selectionType);
        Refresh();
    }
    m_scrollArea->ScrollToTop();
}

void BoosterSelectionView::OnDisable()
{
    HandleBackKeyOf(nullptr);
    if (m_energyBar) { // shows the player's energy again, without what the hand costs
        m_energyBar->SetBoosterViewVisible(false);
        m_energyBar->m_countBoosters = true;
        m_energyBar->UpdateCurrentEnergy();
    }
    if (MenuScroller* pager = MenuScroller::Instance()) {
        pager->SetEnabled(true);
        pager->SetInteractionEnabled(true);
    }
    if (m_tabActivator) SceneObjectExtensions::CustomActivate(*m_tabActivator, true);
}

void BoosterSelectionView::OnUpdate()
{
    // If the pages were still moving when the panel was shown, the page below becomes the root only now.
    HandleBackKeyOf(NavigationManager::Instance()->GetRootViewController());
    // The pages below the panel mustn't be swiped. They are switched off only when they have come to rest.
    MenuScroller& pager = *MenuScroller::Instance();
    if (pager.IsEnabled() && !pager.IsScolling()) pager.SetEnabled(false);
}

// If `page` is null, the panel no longer handles the back key of any view.
void BoosterSelectionView::HandleBackKeyOf(ViewController* page)
{
    if (m_backKeyView == page) return;
    if (m_backKeyView) m_backKeyView->OnBackPressed.Remove(this, &BoosterSelectionView::OnBack);
    m_backKeyView = page;
    if (page) page->OnBackPressed.Add(this, &BoosterSelectionView::OnBack);
}

// ---- the list ----

void BoosterSelectionView::Refresh()
{
    m_refresh.Stop();
    m_refresh = StartSequence([this]() -> Sequence {
        if (m_cardDescriptionPopup->HoldsCard()) // the card has flown out of the list into the popup
            co_await Until([this] { return !m_cardDescriptionPopup->HoldsCard(); });
        RefreshList();
        RefreshPlayButton();
    });
}

void BoosterSelectionView::RefreshList()
{
    for (const Row& row : m_rows)
        row.cell->GetObject().SetActive(false);
    m_rowsInUse = 0;
    m_cardsOwned = BoosterHelper::GetAmountOfBoostersUserOwns();
    for (const auto& booster : SortedBoosters()) {
        const std::string& name = booster->boosterInternalName;
        if (!BoosterHelper::IsUserOwningBooster(name) && !BoosterLoader::Instance()->IsStartBooster(name) &&
            !CardInfoPopup::OffersAllCards()) // a setting of the debug menu
            continue;
        const Row& row = GetOrAddRow(m_rowsInUse++);
        row.cell->GetObject().SetActive(true);
        const bool isUsedUp =
            m_selectionType == BoosterSelectType::Tournament && TournamentMethods::IsBoosterLocked(*booster);
        constexpr int NotInHand = -1;
        const bool showEnergy = m_selectionType == BoosterSelectType::Classic;
        // A used card is grey, like a card that the player doesn't own.
        row.card->SetUp(booster, !isUsedUp, BoosterMenuCard::DisplayMode::List, NotInHand, showEnergy,
                        /*showNewBadge=*/false);
        row.cell->Setup(m_selectionType, *row.card, m_greenSpriteName, /*hideInfoButton=*/false);
        row.cell->SetTitle(booster->NameLocalisationKey());
    }
    ShowCheckmarks();
    m_boosterLayoutGrid->RepositionChildren();
    m_scrollArea->SetContentLength(
        std::max(m_scrollArea->GetVisibleAreaLength(), m_scrollArea->MeasureContentLength()));
}

BoosterSelectionView::Row& BoosterSelectionView::GetOrAddRow(size_t index)
{
    if (index < m_rows.size()) return m_rows[index];
    PoolManager& pools = *PoolManager::Instance();
    auto& card = *pools.GetFromPool(*m_cardTemplate).GetComponent<BoosterMenuCard>();
    auto& cell = *pools.GetFromPool(*m_rowTemplate).GetComponent<BoosterListNode>();
    cell.GetObject().SetParent(&m_boosterLayoutGrid->GetObject(), KeptTransform::Local);
    cell.AttachCard(card);
    card.UpdateOriginalScale(m_cardScale);
    card.RemoveListeners();
    card.OnClickBooster.Add(this, &BoosterSelectionView::CardClicked);
    cell.AddListenerIfNotAdded(this, &BoosterSelectionView::ShowCardDescription);
    return m_rows.emplace_back(Row{cell, card});
}

void BoosterSelectionView::ShowCheckmarks()
{
    const Hand& hand = GetHand();
    for (size_t i = 0; i < m_rowsInUse; ++i) {
        BoosterMenuCard& card = *m_rows[i].card;
        card.SetSelected(std::ranges::find(hand, card.GetBooster()->boosterInternalName) != hand.end());
    }
}

void BoosterSelectionView::RefreshRechargeLabels(std::string_view boosterId)
{
    for (const Row& row : m_rows)
        row.cell->UpdateRecharge(boosterId);
}

SceneObject* BoosterSelectionView::GetFreezeTime() const
{
    constexpr int Slot = 2; // where the card `freeze_time` lies in a new player's hand
    const BoosterMenuCard* card = m_boosterHand->GetCardWithIndex(Slot);
    return card ? &card->GetObject() : nullptr;
}

// ---- choosing ----

// Whether the pages move, or the last touch has moved the list. If so, the touch wasn't meant as a tap.
bool BoosterSelectionView::IsScrolling() const
{
    return MenuScroller::Instance()->IsScolling() || m_scrollArea->HasBeenScolling();
}

void BoosterSelectionView::CardClicked(BoosterMenuCard& card)
{
    CardInfoPopup& popup = *m_cardDescriptionPopup;
    if (popup.IsAnimatingSwap() || m_playClicked) return;
    if (NavigationManager::Instance()->IsActiveView(&popup.GetViewController())) return popup.ClosePopup();
    if (IsScrolling()) return;
    const Booster& booster = *card.GetBooster();
    const int free = FindFreeSlot(GetHand());
    if (const BoosterMenuCard* chosen = m_boosterHand->GetCardMatching(booster.boosterInternalName))
        EmptySlot(chosen->GetIndexInHand());
    else if (free < 0 ||
             (m_selectionType == BoosterSelectType::Tournament && TournamentMethods::IsBoosterLocked(booster)))
        ShowCardDescription(card); // the popup offers to replace a chosen card, or to recharge this one
    else
        SelectCardToggle(card, free);
}

// Puts the card into an empty slot of the hand.
void BoosterSelectionView::SelectCardToggle(BoosterMenuCard& card, int slot)
{
    Audio::Post("CARD_SWAPED");
    Audio::Post("PRE_ENERGY_PICKER");
    GetHand()[static_cast<size_t>(slot)] = card.GetBooster()->boosterInternalName;
    m_boosterHand->SetSlotSelected(slot, true);
    BoosterMenuCard& slotCard = *m_boosterHand->GetCardWithIndex(slot);
    slotCard.SetInvisible(false);
    slotCard.SetUpAsOwned(card.GetBooster(), BoosterMenuCard::DisplayMode::Hand, slot);
    slotCard.GetObject().SetActive(true);
    ShowCheckmarks();
    RefreshPlayButton();
}

void BoosterSelectionView::EmptySlot(int slot)
{
    GetHand()[static_cast<size_t>(slot)].clear();
    m_boosterHand->SetSlotSelected(slot, false);
    m_boosterHand->GetCardWithIndex(slot)->SetInvisible(true);
    ShowCheckmarks();
    RefreshPlayButton();
    Audio::Post("UNDO_ENERGY_PICKED");
}

void BoosterSelectionView::OnBoosterHandCardClicked(BoosterMenuCard& card)
{
    if (m_playClicked || m_cardDescriptionPopup->IsAnimatingSwap()) return;
    if (m_isSwapingCards)
        SwapInto(card);
    else if (!GetHand()[static_cast<size_t>(card.GetIndexInHand())].empty())
        EmptySlot(card.GetIndexInHand());
}

// Replaces `slotCard`, a card of the hand, with the card that waits below the hand.
void BoosterSelectionView::SwapInto(BoosterMenuCard& slotCard)
{
    const int slot = slotCard.GetIndexInHand();
    Audio::Post("CARD_SWAPED");
    m_boosterHand->StopWiggle();
    GetHand()[static_cast<size_t>(slot)] = m_cardDescriptionPopup->GetBooster()->boosterInternalName;
    m_boosterHand->SetSlotSelected(slot, true);
    m_isSwapingCards = false;
    m_cardDescriptionPopup->AnimateSwapCards(slotCard);
    ShowCheckmarks();
    RefreshPlayButton();
}

// Opens the popup about the card, or closes the popup if it is open. Also marks a new card as seen.
void BoosterSelectionView::ShowCardDescription(BoosterMenuCard& card)
{
    CardInfoPopup& popup = *m_cardDescriptionPopup;
    NavigationManager& navigation = *NavigationManager::Instance();
    if (popup.IsAnimatingSwap() || m_playClicked) return;
    if (navigation.IsActiveView(&popup.GetViewController())) return popup.ClosePopup();
    if (IsScrolling()) return;
    if (!navigation.IsRunningViewAction() && !popup.HoldsCard()) {
        const bool canBeUsed = BoosterHelper::IsUserOwningBooster(card.GetBooster()->boosterInternalName);
        popup.Setup(card, m_selectionType, m_boosterHand.Get(), canBeUsed, /*forceHideUserButton=*/false);
        navigation.Push(popup.GetViewController());
    }
    if (card.NewBadgeVisible()) card.HideUnlockBadge();
}

void BoosterSelectionView::OnSelectButtonBoosterClicked(BoosterMenuCard& card)
{
    // The card may be in the hand already: it stays there if the backend refuses its recharge, and the player may then
    // recharge it again.
    if (m_boosterHand->GetCardMatching(card.GetBooster()->boosterInternalName))
        return m_cardDescriptionPopup->ClosePopup();
    const int free = FindFreeSlot(GetHand());
    if (free >= 0) {
        SelectCardToggle(card, free);
        m_cardDescriptionPopup->ClosePopup();
    } else if (!m_isSwapingCards) {
        m_isSwapingCards = true;
        m_cardDescriptionPopup->AnimateCardDownForSwapBegin(); // then the player taps the card to replace
    }
}
