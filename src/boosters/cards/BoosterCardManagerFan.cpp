#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardEffects.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/state/ExecutableBooster.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float NoDelay = 0, ArrangeTime = 0.5f; // seconds
constexpr float CardDistance = 130, MaxWidth = 530;
constexpr float AnglePerCard = 3, MaxSpread = 20; // degrees

} // namespace

Vector3 BoosterCardManager::PositionOfCard(int index) const
{
    const auto count = static_cast<float>(m_boosterCards.size());
    const auto i = static_cast<float>(index);
    const float width = std::min(CardDistance * count, MaxWidth);
    // The outer cards lie lower, and each card lies in front of the one on its left.
    return {i * width / std::max(1.0f, count - 1) - width / 2, -2 * std::abs(OrientationOfCard(index).z), -5 * i};
}

Vector3 BoosterCardManager::OrientationOfCard(int index) const
{
    const auto count = static_cast<float>(m_boosterCards.size());
    const float spread = std::min(AnglePerCard * count, MaxSpread);
    return {0, 0, spread / 2 - static_cast<float>(index) * spread / std::max(1.0f, count - 1)};
}

void BoosterCardManager::ArrangeCardsAnimated()
{
    for (int i = 0; i < static_cast<int>(m_boosterCards.size()); ++i)
        m_boosterCards[i]->ArrangeCard(PositionOfCard(i), OrientationOfCard(i), NoDelay, ArrangeTime);
}

Sequence BoosterCardManager::ArrangeCardsInitial(float delay)
{
    MoveLocalTo(GetTransform(), m_positionToAnimateCardsTo->GetLocalPosition(), 1, Ease::OutExpo).SetDelay(delay);
    for (int i = 0; i < static_cast<int>(m_boosterCards.size()); ++i) {
        m_boosterCards[i]->SetCardRestPosition(PositionOfCard(i));
        m_boosterCards[i]->GetTransform().SetLocalPosition({0, 0, 0}); // from where the cards spread
    }
    co_await Seconds(delay);
    ArrangeCardsAnimated();
}

void BoosterCardManager::ArrangeCardsWithDelay(float delay)
{
    CallLater(delay, [this] { ArrangeCardsAnimated(); });
}

// Lets a played card rise back into its place.
void BoosterCardManager::CardActivationComplete(BoosterCard& card)
{
    const auto found = std::ranges::find(m_boosterCards, &card);
    if (found == m_boosterCards.end()) return;
    const auto index = static_cast<int>(found - m_boosterCards.begin());
    const Vector3 position = PositionOfCard(index);
    constexpr Vector3 RiseHeight(0, 500, 0); // the card rises from below the screen
    constexpr float RiseDelay = 1, RiseTime = 2;
    if (!card.IsPickedUp()) card.GetTransform().SetLocalPosition(position - RiseHeight);
    card.ArrangeCard(position, OrientationOfCard(index), RiseDelay, RiseTime);
    card.GetCardEffect().RestoreAfterActivation();
}

void BoosterCardManager::CardMaterializeComplete(BoosterCard&) { ArrangeCardsAnimated(); }

// Lets a card that the other player has played fly to the middle of the screen, turn over and burn.
Sequence BoosterCardManager::PlayBooosterOpponentCard(Ref<BoosterCard> card, float delay)
{
    co_await Seconds(delay);
    // If the card was just drawn, wait until it has appeared on this device and moved to its place in the hand.
    const auto isReady = [&] { return !card || card->IsInFan() || card->GetExecutableBooster()->m_isDiscarded; };
    if (!isReady()) {
        co_await Until(isReady);
        co_await Seconds(ArrangeTime);
    }
    if (!card || !card->IsActivated()) co_return; // it may have become playable again meanwhile
    if (m_boosterCardPlayLocation) {
        Transform& flying = card->GetTransform();
        const Vector3 position = m_boosterCardPlayLocation->GetPosition();
        card->StopMoving();
        MoveTo(flying, Axis::Z, position.z, 0.4f, Ease::Linear);
        MoveTo(flying, Axis::X, position.x, 2, Ease::OutExpo);
        MoveTo(flying, Axis::Y, position.y, 1, Ease::OutExpo);
        RotateBy(flying, {0, 0, -180}, 1, Ease::OutCubic); // the other player's hand is upside down
        ScaleTo(flying, card->LocalScaleForSize(1.2f), 1, Ease::OutExpo);
    }
    card->RevealCard();
}
