#include "collection/CardInfoPopup.h"
#include "menus/BoosterMenuCard.h"
#include "menus/BoosterMenuHand.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/analytics/AnalyticsManager.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

void CardInfoPopup::OnWillShow()
{
    FlyCardIn();
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->SetEnabled(false);
    const auto item = BoosterHelper::GetBoosterItemFromInventory(*m_booster);
    m_duplicates = item ? static_cast<int>(item->count) - 1 : 0;
    AnalyticsManager::TrackViewedBooster(*m_booster);
}

void CardInfoPopup::FlyCardIn()
{
    m_isAnimatingCard = true;
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::Popup);
    // `FlyTo` needs a place in the world. The popup lies in the middle of the screen, so the local x and y are the
    // same. `m_animationSpeed` is the time of the flight, in seconds.
    m_flight.FlyTo(m_card->GetObject(), m_cardPosition->GetLocalPosition(), m_scaleFactor, m_animationSpeed)
        .OnComplete(this, [this] { m_isAnimatingCard = false; });
}

void CardInfoPopup::OnWillHide()
{
    if (m_isAnimatingSwap) CompleteTweens(m_card->GetTransform()); // puts the card into the hand at once
    AnimateOutDuplicateContent();
    if (m_boosterSwaped)
        SendHandToBack(); // the card is in its list already
    else
        AnimateCardBack();
    // `m_changeBoosterStarted`: the player was asked which card of the hand to replace.
    if (m_changeBoosterStarted && m_boosterHand) m_boosterHand->StopWiggle();
}

void CardInfoPopup::AnimateCardBack()
{
    if (!HoldsCard()) return;
    m_isAnimatingCard = true;
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::List);
    m_flight.FlyBack(m_animationSpeed, [this] {
        if (m_changeBoosterStarted) SendHandToBack();
        PutCardBack();
        m_isAnimatingCard = false;
    });
    OnAnimateCardBackDown(); // an event: the player no longer has to choose a card to replace
}

void CardInfoPopup::PutCardBack()
{
    m_flight.PutBack();
    if (m_card) TWUtils::SetSortingLayerDefault(m_card->GetObject());
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->SetEnabled(true);
}

// ---- replacing a card of a full hand ----

void CardInfoPopup::AnimateCardDownForSwapBegin()
{
    Audio::Post("CARD_DROPED");
    m_changeBoosterStarted = true;
    m_replaceHint->GetObject().SetActive(true);
    m_replaceHint->SetColor({1, 1, 1, 0});
    AlphaTo(*m_replaceHint, 1, 0.2f).SetDelay(0.5f);
    TWUtils::SetSortingLayerMenuOverlay(m_card->GetObject());
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->ScrollToTop();
    AnimateOutDuplicateContent();
    m_popup->SetActive(false);
    BringHandToFront();
    if (BoosterMenuCard* same = m_boosterHand->GetCardMatching(m_booster->boosterInternalName))
        return m_boosterHand->CardClicked(*same); // the card replaces itself

    Transform& card = m_card->GetTransform();
    const Vector3 position = card.GetPosition();
    ScaleTo(card, Vector3(m_waitingScale, m_waitingScale, 1), 0.5f, Ease::InOutCubic);
    MoveTo(card, {0, position.y - m_waitingDepth, position.z}, 0.5f, Ease::InOutCubic);
}

void CardInfoPopup::BringHandToFront()
{
    constexpr float InFrontOfShade = -400; // z

    Transform& hand = m_boosterHand->GetTransform();
    const Vector3 position = hand.GetLocalPosition();
    hand.SetLocalPosition({position.x, position.y, InFrontOfShade});
    m_boosterHand->WiggleCards();
    TWUtils::ChangeObjectsToMainPopupLayer(m_boosterHand->GetObject());
}

void CardInfoPopup::SendHandToBack()
{
    constexpr float AtRest = -1; // z

    if (!m_boosterHand) return;
    Transform& hand = m_boosterHand->GetTransform();
    const Vector3 position = hand.GetLocalPosition();
    hand.SetLocalPosition({position.x, position.y, AtRest});
    TWUtils::ChangeObjectsToDefaultLayer(m_boosterHand->GetObject());
}

void CardInfoPopup::AnimateSwapCards(BoosterMenuCard& cardToRemoveFromHand)
{
    m_isAnimatingSwap = true;
    AlphaTo(*m_replaceHint, 0, 0.2f).OnComplete([hint = m_replaceHint] {
        if (hint) hint->GetObject().SetActive(false);
    });
    Transform& card = m_card->GetTransform();
    const Transform& slot = cardToRemoveFromHand.GetTransform();
    KillTweens(card);
    ScaleTo(card, slot.GetScale(), m_animationSpeed);
    MoveTo(card, slot.GetPosition(), m_animationSpeed).OnComplete(this, [this, &cardToRemoveFromHand] {
        OnCardSwapAnimationFinished(cardToRemoveFromHand);
    });
    cardToRemoveFromHand.SetInvisible(true);
}

// The slot now shows the card by itself, so the card that flew there returns to its list.
void CardInfoPopup::OnCardSwapAnimationFinished(BoosterMenuCard& slotCard)
{
    slotCard.SetUpAsOwned(m_booster, BoosterMenuCard::DisplayMode::Hand, slotCard.GetIndexInHand());
    slotCard.SetInvisible(false);
    PutCardBack();
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::List);
    m_boosterSwaped = true;
    m_isAnimatingSwap = false;
    ClosePopup();
    OnBoosterSwapedFinished();
}
