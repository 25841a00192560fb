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
    TakeCard();
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->SetEnabled(false);
    const auto item = BoosterHelper::GetBoosterItemFromInventory(*m_booster);
    m_duplicates = item ? static_cast<int>(item->count) - 1 : 0;
    if (m_selectionType == BoosterSelectType::NoSelection && m_duplicates > 0) SetUpDuplicateContent();
    AnalyticsManager::TrackViewedBooster(*m_booster);
}

// It leaves its list's tree, or the list's mask would cut it off.
void CardInfoPopup::TakeCard()
{
    Transform& card = m_card->GetTransform();
    m_cardIsHere = m_isAnimatingCard = true;
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::Popup);
    m_card->GetObject().SetParent(nullptr);
    TWUtils::ChangeObjectsToMainPopupLayer(m_card->GetObject());
    const Vector3 place = m_cardPosition->GetLocalPosition(); // the popup itself is still on its way
    card.SetPosition({Vector2(card.GetPosition()), place.z});
    ScaleTo(card, Vector3(m_scaleFactor, m_scaleFactor, 1), m_animationSpeed, Ease::InCubic);
    MoveTo(card, place, m_animationSpeed, Ease::InCubic).OnComplete(this, [this] { m_isAnimatingCard = false; });
    Audio::Post("CARD_CLICKED");
}

void CardInfoPopup::OnWillHide()
{
    if (m_isAnimatingSwap) KillTweens(m_card->GetTransform(), true); // it is in the hand at once
    HideDuplicateContent(true);
    if (m_boosterSwaped) {
        PutHandBack();
        if (m_scrollRectBoosterView) m_scrollRectBoosterView->SetEnabled(true);
    } else {
        AnimateCardBack();
    }
    if (m_changeBoosterStarted && m_boosterHand) m_boosterHand->StopWiggle();
}

void CardInfoPopup::AnimateCardBack()
{
    if (!m_cardIsHere) return;
    Transform& card = m_card->GetTransform();
    KillTweens(card);
    m_isAnimatingCard = true;
    Audio::Post("CARD_DROPED");
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::List);
    const Transform& list = m_cardParent->GetTransform();
    const Vector3 place = list.TransformPoint(m_card->GetRestPosition());
    ScaleTo(card, m_card->GetOriginalScale() * list.GetScale(), m_animationSpeed, Ease::InCubic);
    MoveTo(card, Vector3(Vector2(place), card.GetPosition().z), m_animationSpeed, Ease::InCubic)
        .OnComplete(this, [this] {
            if (m_changeBoosterStarted) PutHandBack();
            PutCardBack();
            m_isAnimatingCard = false;
        });
    OnAnimateCardBackDown();
}

void CardInfoPopup::PutCardBack()
{
    m_cardIsHere = false;
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->SetEnabled(true);
    if (!m_cardParent) return m_card->GetObject().Destroy(); // its list has gone
    m_card->GetObject().SetParent(m_cardParent.Get(), false);
    m_card->GetTransform().SetLocalPosition(m_card->GetRestPosition());
    m_card->GetTransform().SetLocalScale(m_card->GetOriginalScale());
    TWUtils::SetLayer(m_card->GetObject(), m_cardParent->GetLayer());
    TWUtils::SetSortingLayerDefault(m_card->GetObject());
}

// ---- into a full hand ----

void CardInfoPopup::AnimateCardDownForSwapBegin()
{
    Audio::Post("CARD_DROPED");
    m_changeBoosterStarted = true;
    m_replaceHint->GetObject().SetActive(true);
    m_replaceHint->SetColor({1, 1, 1, 0});
    AlphaTo(*m_replaceHint, 1, 0.2f).SetDelay(0.5f);
    TWUtils::SetSortingLayerMenuOverlay(m_card->GetObject());
    if (m_scrollRectBoosterView) m_scrollRectBoosterView->ScrollToTop();
    HideDuplicateContent(true);
    m_popup->SetActive(false);
    LiftHand();
    if (BoosterMenuCard* same = m_boosterHand->GetCardMatching(m_booster->boosterInternalName))
        return m_boosterHand->CardClicked(*same);

    Transform& card = m_card->GetTransform();
    const Vector3 place = card.GetPosition();
    ScaleTo(card, Vector3(m_waitingScale, m_waitingScale, 1), 0.5f, Ease::InOutCubic);
    MoveTo(card, {0, place.y - m_waitingDepth, place.z}, 0.5f, Ease::InOutCubic);
}

void CardInfoPopup::LiftHand()
{
    constexpr float Above = -400;

    Transform& hand = m_boosterHand->GetTransform();
    const Vector3 place = hand.GetLocalPosition();
    hand.SetLocalPosition({place.x, place.y, Above});
    m_boosterHand->WiggleCards();
    TWUtils::ChangeObjectsToMainPopupLayer(m_boosterHand->GetObject());
}

void CardInfoPopup::PutHandBack()
{
    if (!m_boosterHand) return;
    Transform& hand = m_boosterHand->GetTransform();
    const Vector3 place = hand.GetLocalPosition();
    hand.SetLocalPosition({place.x, place.y, -1});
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

void CardInfoPopup::OnCardSwapAnimationFinished(BoosterMenuCard& slotCard)
{
    slotCard.SetUp(m_booster, true, BoosterMenuCard::DisplayMode::Hand, slotCard.GetIndexInHand(), false, true);
    slotCard.SetInvisible(false);
    PutCardBack();
    m_card->SetDisplayMode(BoosterMenuCard::DisplayMode::List);
    m_boosterSwaped = true;
    m_isAnimatingSwap = false;
    ClosePopup();
    OnBoosterSwapedFinished();
}
