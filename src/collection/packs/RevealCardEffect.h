#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/boosters/BoosterEnums.h"

#include <deque>
#include <memory>
#include <vector>

class BoosterCardRarityGlow;
class BoosterInfoBox;
class BoosterMenuCard;
class ParticleSystem;
class SceneObject;
class Sprite;
class TextMesh;
class TileSimpleGlowEffect;
struct Booster;

// Shows a card face down, and turns it over with effects that depend on its rarity. Either presents a list of cards,
// one after another, or is one of the cards that a pack has dealt.
class RevealCardEffect : public Component {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Boosters = std::vector<Definition>;

    // The player has tapped the last card after it was turned over, or there was none to show.
    Event<> OnRevealAnimationFinished;
    // A card has been turned over. Raised again when the player taps the last card of the list.
    Event<const Definition&> OnCardCardOpenFinished;
    // If this event has a handler, a tap does nothing else: the handler calls `Reveal`.
    Event<RevealCardEffect&> OnCardClicked;

    // ---- presenting a list of cards ----

    // `autoTurn`: whether the cards turn over without a tap.
    void ShowBoosterReveal(const Boosters& boosters, bool autoTurn);
    // For prizes of tournaments: the cards appear at full size, and turn over without a tap.
    void ShowTournamentBoosterReveal(const Boosters& boosters);
    // Lets the current card fly away, and shows the next one. Does nothing after the last card.
    void StartShowNextCard();
    // Lets the current card fly away.
    void AnimateRevealCardOut();
    bool IsCardRevealFinished() const { return m_cardWasRevealed && m_animationComplete; }
    bool IsRevealEffectFinished() const { return m_boostersToReveal.empty() && IsCardRevealFinished(); }

    // ---- being one card of a pack ----

    // Call this first, with a list of just this card. The card isn't shown before `AnimateBoosterReveal`.
    void ShowBoosterRevealPack(const Boosters& boosters);
    // Shows the card face down. `animate`: whether it grows into view, and floats until it is turned over.
    void AnimateBoosterReveal(const Definition& booster, bool animate);
    // Turns the card over.
    void Reveal();
    // Turns the card over without effects, to show what else the player could have picked.
    void RevealWithoutPanache(float delay);
    void FlipBack(float delay); // face down
    void Saturate();            // gives the card its colours back
    void Desaturate();          // makes the card grey
    void AnimateInDuplicateBadge();
    void AnimateInShadow();
    void HideBadgeAndShadow();
    Definition GetBooster() const; // null if no card is shown

    int m_gridIndex = 0; // the card's slot in `PackCards`

private:
    static constexpr Vector3 FaceDown{0, 0, 0}, FaceUp{0, 180, 0}; // rotations of `m_cardNode`

    void Begin(const Boosters& boosters);
    void PresentNext();
    void CreateCard();
    Sequence TurnByItself(Ref<BoosterMenuCard> card);
    Sequence AnimateInCardWithDelay(float delay);
    void PlayHooverEffect();
    void CardClicked(BoosterMenuCard& card);
    void RevealAnimationFinished(bool clickedOnCard);
    Sequence HideBoosterAndShowNext();
    void AnimateCardToToolTip();

    void SetGlow(Color color);
    void SetAnticipationPlaying(bool isPlaying);
    Sequence Burst(RarityLevel rarity);
    Sequence SlamFrame();

    Ref<SceneObject> m_menuCardTemplate;
    Ref<Transform> m_cardNode; // the card's parent
    float m_cardScale = 1.35f;
    Ref<BoosterInfoBox> m_infoBox; // may be missing
    Ref<ParticleSystem> m_anticipationMotes, m_anticipationSmoke;
    Ref<ParticleSystem> m_commonRevealBurst;
    Ref<ParticleSystem> m_rareRevealBurst, m_rareRevealGlow;
    Ref<ParticleSystem> m_epicRevealZoom, m_epicRevealBurst, m_epicRevealBurstGold, m_epicRevealGlow;
    Ref<BoosterCardRarityGlow> m_anticipationGlow; // on the same object as the glow's sprite
    Ref<TileSimpleGlowEffect> m_epicAnticipationGlow;
    Ref<Sprite> m_epicFrameSlam;
    Ref<Transform> m_animateToPosition; // where a card flies once the player has seen it
    Ref<Sprite> m_duplicateBadge;
    Ref<TextMesh> m_duplicateText;
    Ref<Sprite> m_shadow;
    float m_waitUntilNextCard = 0.3f; // seconds

    Ref<BoosterMenuCard> m_boosterCardToReveal;
    std::deque<Definition> m_boostersToReveal; // after the current card
    bool m_cardWasRevealed = false;
    bool m_animationComplete = false; // the card has appeared, or has been turned over: it can be tapped again
    bool m_autoTurn = false;
    bool m_isHiding = false; // the card flies away
    bool m_tournamentReveal = false;
    bool m_hooverActive = true; // the card goes on floating
    PUBLISH(RevealCardEffect, Component, m_menuCardTemplate, m_cardNode, m_cardScale, m_infoBox, m_anticipationMotes,
            m_anticipationSmoke, m_commonRevealBurst, m_rareRevealBurst, m_rareRevealGlow, m_epicRevealZoom,
            m_epicRevealBurst, m_epicRevealBurstGold, m_epicRevealGlow, m_anticipationGlow, m_epicAnticipationGlow,
            m_epicFrameSlam, m_animateToPosition, m_duplicateBadge, m_duplicateText, m_shadow, m_waitUntilNextCard)
};
