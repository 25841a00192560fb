/*
 * Turns a card face up, with sound, glow, particles and shaking timed by its rarity, and can add a
 * badge, a shadow or grey. A tap arrives in CardClicked and, without a handler, leads to Reveal,
 * which starts the effects together, each with its own delay. Burst then calls
 * RevealAnimationFinished, which goes on to the next card or leaves the last one waiting for a
 * tap. In between m_animationComplete is false, so that CardClicked ignores further taps.
 */
#include "boosters/cards/BoosterCardRarityGlow.h"
#include "boosters/effects/TileGlowEffects.h"
#include "collection/packs/BoosterInfoBox.h"
#include "collection/packs/RevealCardEffect.h"
#include "menus/BoosterMenuCard.h"
#include "menus/RarityLook.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"
#include "ui/activators/SceneObjectExtensions.h"

// The effects with which a card is turned over.

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float TurnTime = 1;
// Counted from the burst until the card can be tapped again: 0.5 + 2 = 2.5 seconds after Reveal
// began, and 1.5 + 2 = 3.5 for an epic card.
constexpr float BurstTime = 2;

// The sound, and when each effect begins, in seconds after the card was tapped.
struct RevealTimes {
    std::string_view sound;
    float turn, flash, burst, info;
};

// Common and rare cards differ only in their sound. An epic card waits a second before it turns,
// and its other effects come later too.
RevealTimes TimesOf(RarityLevel rarity)
{
    if (rarity == RarityLevel::Epic)
        return {.sound = "BOOSTER_PACK_OPEN_EPIC", .turn = 1, .flash = 1.25f, .burst = 1.5f, .info = 2.5f};
    const bool isRare = rarity == RarityLevel::Rare;
    return {.sound = isRare ? "BOOSTER_PACK_OPEN_RARE" : "BOOSTER_PACK_OPEN_COMMON",
            .turn = 0,
            .flash = 0.25f,
            .burst = 0.5f,
            .info = 1};
}

} // namespace

void RevealCardEffect::CardClicked(BoosterMenuCard&)
{
    if (OnCardClicked.HasSubscribers()) return OnCardClicked(*this); // the handler decides what a tap does
    if (!m_animationComplete) return;
    if (m_cardWasRevealed)
        RevealAnimationFinished(/*clickedOnCard=*/true);
    else
        Reveal();
}

void RevealCardEffect::Reveal()
{
    m_cardWasRevealed = true;
    m_animationComplete = false;
    SetAnticipationPlaying(false);
    // Needs a card: without one, GetBooster returns null.
    const RarityLevel rarity = GetBooster()->rariry;
    const RevealTimes times = TimesOf(rarity);
    Audio::Post(times.sound);
    RotateTo(*m_cardNode, FaceUp, TurnTime, Ease::InOutBack).SetDelay(times.turn);
    // Holds this card itself, since m_boosterCardToReveal may be empty or name the next card by
    // then.
    CallLater(times.flash, [card = m_boosterCardToReveal] {
        if (card) card->PlayFlashAnimation();
    });
    SetGlow(RarityLook::Of(rarity).color);
    m_anticipationGlow->AnimateIn();
    if (m_infoBox) CustomActivate(m_infoBox->GetObject(), true, /*delay=*/times.info);
    if (rarity == RarityLevel::Epic) {
        constexpr float Strength = 12;
        // Lasts as long as the delay of the turn, 1 second, so that it stops when the card begins
        // to turn.
        ShakePosition(*m_cardNode, /*duration=*/times.turn, Strength, {.fadeOut = false}).SetEase(Ease::InCubic);
        m_epicRevealZoom->Play();
        m_epicAnticipationGlow->GetObject().SetActive(true);
        m_epicAnticipationGlow->Play();
        StartSequence(SlamFrame());
    }
    StartSequence(Burst(rarity));
}

Sequence RevealCardEffect::Burst(RarityLevel rarity)
{
    co_await Seconds(TimesOf(rarity).burst);
    if (rarity == RarityLevel::Epic) {
        m_epicRevealBurst->Play();
        m_epicRevealGlow->Play();
        m_epicRevealBurstGold->Play();
    } else if (rarity == RarityLevel::Rare) {
        m_rareRevealBurst->Play();
        m_rareRevealGlow->Play();
    } else {
        m_commonRevealBurst->Play();
    }
    co_await Seconds(BurstTime);
    // Set before the call, since HideBoosterAndShowNext clears it again if more cards wait.
    m_animationComplete = true;
    RevealAnimationFinished(/*clickedOnCard=*/false);
}

// A large frame shrinks onto the card, just before the burst.
Sequence RevealCardEffect::SlamFrame()
{
    constexpr float Time = 0.35f;

    co_await Seconds(1.4);
    Sprite& slam = *m_epicFrameSlam;
    slam.GetObject().SetActive(true);
    slam.SetColor(Color(1, 1, 1, 0));
    ColorTo(slam, Color(1, 0, 1, 1), Time, Ease::InExpo); // purple, like all that belongs to epic cards
    slam.GetTransform().SetLocalScale({3, 3, 1});
    co_await ScaleTo(slam.GetTransform(), {1.3f, 1.3f, 1}, Time, Ease::InExpo);
    slam.GetObject().SetActive(false);
}

// Shows the next card of the list. After the last one, only a tap ends the presentation.
void RevealCardEffect::RevealAnimationFinished(bool clickedOnCard)
{
    const Definition booster = GetBooster(); // before `StartShowNextCard` sends the card away
    if (!m_boostersToReveal.empty()) {
        StartShowNextCard();
    } else if (clickedOnCard) {
        // The movement under way may still end, but PlayHooverEffect then starts no other.
        m_hooverActive = false;
        OnRevealAnimationFinished();
    }
    OnCardCardOpenFinished(booster); // raised again when the player taps the last card
}

// Leaves m_cardWasRevealed and m_animationComplete alone and raises no event, so for
// IsCardRevealFinished nothing has changed.
void RevealCardEffect::RevealWithoutPanache(float delay)
{
    SetAnticipationPlaying(false);
    RotateTo(*m_cardNode, FaceUp, TurnTime, Ease::InOutCubic).SetDelay(delay);
}

void RevealCardEffect::FlipBack(float delay)
{
    // The motes and the smoke start at once, while the turn waits for the delay.
    SetAnticipationPlaying(true);
    RotateTo(*m_cardNode, FaceDown, 0.5f, Ease::OutBack).SetDelay(delay);
}

// Saturate and Desaturate need a card to be there; GetBooster also works without one.
void RevealCardEffect::Saturate() { m_boosterCardToReveal->Saturate(); }
void RevealCardEffect::Desaturate() { m_boosterCardToReveal->Desaturate(); }
RevealCardEffect::Definition RevealCardEffect::GetBooster() const
{
    return m_boosterCardToReveal ? m_boosterCardToReveal->GetBooster() : nullptr;
}

// ---- the badge of a duplicate, and the shadow ----

void RevealCardEffect::AnimateInDuplicateBadge()
{
    constexpr float Time = 0.25f;

    m_duplicateBadge->GetObject().SetActive(true);
    // Badge and text start out transparent, so that a repeated call fades them in anew.
    m_duplicateBadge->SetColor(Color(1, 1, 1, 0));
    m_duplicateText->SetColor(Color(1, 1, 1, 0));
    AlphaTo(*m_duplicateBadge, 1, Time);
    AlphaTo(*m_duplicateText, 1, Time);
    m_duplicateBadge->GetTransform().SetLocalScale({1.5f, 1.5f, 1});
    ScaleTo(m_duplicateBadge->GetTransform(), {1.23f, 1.23f, 1}, Time);
}

void RevealCardEffect::AnimateInShadow()
{
    m_shadow->GetObject().SetActive(true);
    m_shadow->SetColor(Color(1, 1, 1, 0));
    // Reaches three quarters of full opacity 1.2 seconds after the call: 0.2 of delay and 1 of
    // fading.
    AlphaTo(*m_shadow, 0.75f, 1).SetDelay(0.2f);
}

void RevealCardEffect::HideBadgeAndShadow()
{
    m_duplicateBadge->GetObject().SetActive(false);
    m_shadow->GetObject().SetActive(false);
}
