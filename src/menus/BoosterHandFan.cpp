/*
 * Lays out the chosen cards as a fan, again each time the component is enabled, so that a changed
 * hand shows up. If no player is known at the start, the login event triggers the same setup. The
 * card objects are made once and then reused.
 */
#include "menus/BoosterHandFan.h"

#include "menus/BoosterMenuCard.h"
#include "menus/MenuScroller.h"
#include "platform/objects/SceneObject.h"
#include "services/boosters/Booster.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(BoosterHandFan)

void BoosterHandFan::OnStart()
{
    if (!UserMethods::Player()) UserMethods::OnLogin().Add(this, &BoosterHandFan::OnLogin); // shows the cards
}

void BoosterHandFan::OnEnable()
{
    if (UserMethods::Player()) SetupSelectedBoosters();
}

void BoosterHandFan::SetupSelectedBoosters()
{
    MakeCards();
    // `ConvertedSelectedBoosters` also fills the gaps of an incomplete hand, and stores the result.
    const auto hand = UserMethods::PlayerState().ConvertedSelectedBoosters();
    for (size_t i = 0; i < m_boosterCards.size(); ++i) {
        BoosterMenuCard& card = *m_boosterCards[i];
        // The hand may be shorter than the fan or have an empty place; the card of such a slot is
        // hidden.
        const bool hasBooster = i < hand.size() && hand[i];
        card.GetObject().SetActive(hasBooster);
        if (hasBooster) card.SetUpAsOwned(hand[i], BoosterMenuCard::DisplayMode::Hand);
        card.UpdateOriginalScale(m_scale);
        const auto index = static_cast<float>(i);
        // With the defaults, the three cards are turned by -5, 5 and 15 degrees and stand at x =
        // 0, 20 and 40.
        card.GetTransform().SetEulerAngles({0, 0, m_cardStartAngle + index * m_cardAngleSeparation});
        card.GetTransform().SetLocalPosition({index * m_cardSeparation, 0, -5 * index}); // covers the previous card
    }
}

void BoosterHandFan::MakeCards()
{
    // Adds only the cards that are still missing. Repeated setups therefore make no duplicates,
    // and each card gets its click handler once.
    while (static_cast<int>(m_boosterCards.size()) < m_numberOfBoosterSlots) {
        SceneObject& object = SceneObject::Instantiate(*m_cardTemplate, &m_contentTransform->GetObject());
        m_boosterCards.emplace_back(object.GetComponent<BoosterMenuCard>());
        m_boosterCards.back()->OnClickBooster.Add(this, &BoosterHandFan::OpenCollection);
    }
}

void BoosterHandFan::OpenCollection(BoosterMenuCard&)
{
    constexpr int CollectionPage = 1;
    MenuScroller::Instance()->AnimateViewsAndTabBar(CollectionPage);
}
