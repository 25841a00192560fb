/*
 * Runs one tooltip that the booster cards share, refilled and placed anew for each card that opens
 * it. `ShowToolTip` takes it over from the card that had it before. `HideTooltip` closes it, for
 * example when a touch ends off the card or a result is about to show. `m_currentCard` links the
 * two, and `m_holdsCamera` makes sure that the popup camera is released once for each time it was
 * requested.
 */
#include "boosters/cards/CardToolTip.h"

#include "boosters/cards/BoosterCard.h"
#include "match/popups/PopupManager.h"
#include "match/state/ExecutableBooster.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/Touch.h"
#include "services/boosters/Booster.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(CardToolTip)

using SceneObjectExtensions::CustomActivate;

namespace {

float HeightOf(const TextMesh& text)
{
    return text.GetEstimatedBounds().Height() * text.GetTransform().GetLocalScale().y;
}

} // namespace

CardToolTip* CardToolTip::Instance() { return Scenes::FindComponent<CardToolTip>(IncludeInactive); }

void CardToolTip::OnStart()
{
    ToolTipBubble::OnStart();
    PopupManager::Instance()->OnResultWillShow.Add(this, [this] {
        if (GetObject().IsActive()) HideTooltip(ReturnCard);
    });
}

void CardToolTip::ShowToolTip(Vector3 centre, Vector3 size, BoosterCard& card)
{
    if (PopupManager::Instance()->IsResultShown()) return;
    // Going from card to card keeps the camera that is already held, so one release in
    // `HideTooltip` is enough.
    if (!std::exchange(m_holdsCamera, true)) PopupManager::Instance()->ShowPopupCamera(true);
    if (m_currentCard && m_currentCard != &card) m_currentCard->HideToolTipOnCard();
    m_currentCard = card;

    SetTexts(card);
    Resize();
    Place(centre, size.y);                               // above the card, or below it
    const float delay = IsActiveAndEnabled() ? 0.2f : 0; // the tooltip may still be open for another card
    CustomActivate(GetObject(), /*active=*/true, delay);
    OnToolTipVisible(); // an event, to which a bot can react
    Audio::Post("BOOSTER_CARD_TOOLTIP");
}

void CardToolTip::SetTexts(const BoosterCard& card)
{
    const Booster& booster = *card.GetBooster();
    m_title->SetText(ToUpperCase(Text(booster.NameLocalisationKey())));
    m_content->SetText(Text(booster.DescriptionLocalisationKey()));
    if (booster.rariry == RarityLevel::Common) m_title->SetColor(m_commonColor);
    if (booster.rariry == RarityLevel::Rare) m_title->SetColor(m_rareColor);
    if (booster.rariry == RarityLevel::Epic) m_title->SetColor(m_epicColor);
}

void CardToolTip::Resize()
{
    // Needs the new texts, because their heights decide the layout. With a title of 30, a content
    // of 60 and a gap of 20, the content sits at y = -50 and the bubble is 110 high, plus
    // `m_padding` twice.
    const float title = HeightOf(*m_title);
    m_content->GetTransform().SetLocalPosition({0, -title - m_paddingBetweenText, -1});
    SetBubbleHeight(m_paddingBetweenText + HeightOf(*m_content) + title + 2 * m_padding);
}

void CardToolTip::OnUpdate()
{
    if (Touch::WasReleased() && !IsPointerOnCard()) HideTooltip(ReturnCard);
}

bool CardToolTip::IsPointerOnCard() const
{
    if (!m_currentCard) return false;
    // Takes all hits along the ray, so the card counts even if another collider lies in front of
    // it.
    const auto hits = BoxCollider::HitAll(Camera::Main()->ScreenToRay(Touch::GetPosition()));
    return std::ranges::any_of(
        hits, [this](const ColliderHit& hit) { return hit.collider == m_currentCard->GetCardCollider(); });
}

// `cardAnimation` is `ReturnCard` (true), or `LeaveCard` (false) while the player drags the card.
void CardToolTip::HideTooltip(bool cardAnimation)
{
    if (cardAnimation && m_currentCard) {
        // Forget the card first: `HideToolTipOnCard` may lead back to this function.
        const Ref<BoosterCard> card = std::exchange(m_currentCard, {});
        card->HideToolTipOnCard();
    }
    // A nested call finds no card and comes straight here. The exchange still releases the camera
    // only once.
    CustomActivate(GetObject(), /*active=*/false, /*delay=*/{}, [this] {
        if (std::exchange(m_holdsCamera, false)) PopupManager::Instance()->ShowPopupCamera(false);
    });
}
