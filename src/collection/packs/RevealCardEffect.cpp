#include "collection/packs/RevealCardEffect.h"

#include "boosters/cards/BoosterCardRarityGlow.h"
#include "boosters/effects/TileGlowEffects.h"
#include "collection/packs/BoosterInfoBox.h"
#include "menus/BoosterMenuCard.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "services/boosters/Booster.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"

#include <cmath>
#include <utility>

REGISTER_COMPONENT(RevealCardEffect)

using SceneObjectExtensions::CustomActivate;

// ---- presenting a list of cards ----

void RevealCardEffect::ShowBoosterReveal(const Boosters& boosters, bool autoTurn)
{
    m_tournamentReveal = false;
    m_autoTurn = autoTurn;
    Begin(boosters);
    PresentNext();
}

void RevealCardEffect::ShowTournamentBoosterReveal(const Boosters& boosters)
{
    m_tournamentReveal = true;
    m_autoTurn = true;
    Begin(boosters);
    PresentNext();
}

// Leaves out null pointers: cards that the game no longer has.
void RevealCardEffect::Begin(const Boosters& boosters)
{
    m_boostersToReveal.clear();
    for (const Definition& booster : boosters)
        if (booster) m_boostersToReveal.push_back(booster);
    m_cardWasRevealed = m_animationComplete = m_isHiding = false;
    GetObject().SetActive(true);
}

void RevealCardEffect::PresentNext()
{
    if (m_boostersToReveal.empty()) {
        m_cardWasRevealed = m_animationComplete = true;
        OnRevealAnimationFinished();
        return;
    }
    const Definition booster = m_boostersToReveal.front();
    m_boostersToReveal.pop_front();
    AnimateBoosterReveal(booster, /*animate=*/true);
}

void RevealCardEffect::StartShowNextCard()
{
    if (!m_boostersToReveal.empty() && !m_isHiding) StartSequence(HideBoosterAndShowNext());
}

Sequence RevealCardEffect::HideBoosterAndShowNext()
{
    m_cardWasRevealed = m_animationComplete = false;
    m_isHiding = true;
    AnimateCardToToolTip();
    co_await Seconds(m_waitUntilNextCard);
    PresentNext();
}

void RevealCardEffect::AnimateRevealCardOut()
{
    if (m_isHiding || !m_boosterCardToReveal) return;
    m_isHiding = true;
    AnimateCardToToolTip();
}

// Lets the card fly away to `m_animateToPosition`, then destroys it. `m_boosterCardToReveal` is empty at once, since
// the next card may appear before this one has gone.
void RevealCardEffect::AnimateCardToToolTip()
{
    constexpr float Time = 0.3f;

    m_epicAnticipationGlow->GetObject().SetActive(false);
    if (m_infoBox) CustomActivate(m_infoBox->GetObject(), false);
    const Ref<BoosterMenuCard> card = std::exchange(m_boosterCardToReveal, nullptr);
    if (!card) return;
    card->RemoveListeners();
    card->GetObject().SetParent(&m_animateToPosition->GetObject());
    m_cardNode->GetObject().SetActive(false); // hides the card's back
    ScaleTo(card->GetTransform(), 0.1f, Time);
    MoveLocalTo(card->GetTransform(), {0, 0, 0}, Time, Ease::InOutSine).OnComplete([card] {
        card->GetObject().Destroy();
    });
}

// ---- showing a card face down ----

void RevealCardEffect::ShowBoosterRevealPack(const Boosters& boosters)
{
    m_autoTurn = m_tournamentReveal = false;
    Begin(boosters);
    if (!m_boostersToReveal.empty()) m_boostersToReveal.pop_front(); // `AnimateBoosterReveal` shows this card
}

void RevealCardEffect::AnimateBoosterReveal(const Definition& booster, bool animate)
{
    m_cardWasRevealed = m_animationComplete = m_isHiding = false;
    m_hooverActive = true;
    GetObject().SetActive(true);
    KillTweens(*m_cardNode);
    m_cardNode->SetLocalEulerAngles(FaceDown);
    HideBadgeAndShadow();
    SetGlow(Color::Hex(0xFFEDB3)); // the same for every rarity
    if (!m_boosterCardToReveal) CreateCard();
    BoosterMenuCard& card = *m_boosterCardToReveal;
    card.SetUpAsOwned(booster, BoosterMenuCard::DisplayMode::Reveal);
    card.UpdateOriginalScale(m_cardScale);
    if (m_infoBox) {
        m_infoBox->GetObject().SetActive(false);
        m_infoBox->SetBooster(*booster);
    }
    if (animate) {
        m_cardNode->GetObject().SetActive(false);
        StartSequence(AnimateInCardWithDelay(/*delay=*/0.5f));
    } else {
        m_cardNode->SetLocalPosition({0, 0, 0});
        m_cardNode->SetLocalScale(1);
        m_cardNode->GetObject().SetActive(true);
        SetAnticipationPlaying(true);
        m_animationComplete = true;
    }
    if (m_autoTurn) StartSequence(TurnByItself(m_boosterCardToReveal));
}

// Turns the card over without a tap, once it has appeared.
Sequence RevealCardEffect::TurnByItself(Ref<BoosterMenuCard> card)
{
    constexpr float UntilItTurns = 0.9f;

    const auto needsNoTurn = [this, card] { return !card || card != m_boosterCardToReveal || m_cardWasRevealed; };
    co_await Seconds(UntilItTurns);
    // After a slow frame the card may still be appearing.
    co_await Until([&] { return needsNoTurn() || m_animationComplete; });
    if (!needsNoTurn()) CardClicked(*card);
}

void RevealCardEffect::CreateCard()
{
    SceneObject& card = SceneObject::Instantiate(*m_menuCardTemplate, &m_cardNode->GetObject());
    card.GetTransform().SetLocalPosition({0, 0, 0});
    card.GetTransform().SetLocalEulerAngles(FaceUp); // seen from behind until `m_cardNode` is turned, too
    TWUtils::SetLayer(card, GetObject().GetLayer());
    m_boosterCardToReveal = card.GetComponent<BoosterMenuCard>();
    m_boosterCardToReveal->AddListenerIfNotAdded(this, &RevealCardEffect::CardClicked);
}

// The prizes of tournaments appear at once, at full size. Other cards grow into view after the delay.
Sequence RevealCardEffect::AnimateInCardWithDelay(float delay)
{
    if (!m_tournamentReveal) co_await Seconds(delay);
    m_cardNode->SetLocalPosition({0, 0, 0});
    m_cardNode->SetLocalScale(m_tournamentReveal ? 1 : 0);
    m_cardNode->GetObject().SetActive(true);
    if (m_tournamentReveal) {
        SetAnticipationPlaying(true);
        m_anticipationGlow->AnimateIn();
        co_await Seconds(delay);
    } else {
        co_await ScaleTo(*m_cardNode, 1, 0.25f, Ease::OutBack);
        SetAnticipationPlaying(true);
    }
    m_animationComplete = true;
    PlayHooverEffect();
}

// Lets the card float from one random position near its place to the next. The time depends on how far the next one
// lies to the side.
void RevealCardEffect::PlayHooverEffect()
{
    const float x = 2 * Random::Range(-5.0f, 15.0f), y = 2 * Random::Range(-5.0f, 15.0f);
    const float time = (std::abs(GetTransform().GetLocalPosition().x - x) * 0.025f + 0.5f) * 2.5f;
    MoveLocalTo(*m_cardNode, {x, y, 0}, time, Ease::InOutSine).OnComplete(this, [this] {
        if (m_hooverActive) PlayHooverEffect();
    });
}

// Sets the colour of the glow, which stays invisible until its `AnimateIn`.
void RevealCardEffect::SetGlow(Color color)
{
    // `Common` only resets the glow, since common cards have none.
    m_anticipationGlow->SetRarity(RarityLevel::Common, /*forceGlow=*/false);
    m_anticipationGlow->GetComponent<Sprite>()->SetColor(color.WithAlpha(0));
}

// Starts or stops the motes and the smoke around a card that lies face down.
void RevealCardEffect::SetAnticipationPlaying(bool isPlaying)
{
    for (ParticleSystem* particles : {m_anticipationMotes.Get(), m_anticipationSmoke.Get()})
        if (isPlaying)
            particles->Play();
        else
            particles->Stop();
}
