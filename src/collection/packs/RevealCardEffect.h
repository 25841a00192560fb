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

// A card that lies face down and is turned with more or less of a show, by its rarity; then the next one of its list.
class RevealCardEffect : public Component {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Boosters = std::vector<Definition>;

    Event<> OnRevealAnimationFinished; // the last card was tapped, once it lay open
    // A card lies open; raised again when it is tapped.
    Event<const Definition&> OnCardCardOpenFinished;
    // If this has a handler, a tap only raises it, and the handler turns the card by `Reveal`.
    Event<RevealCardEffect&> OnCardClicked;

    // ---- one after another, by taps ----

    // `autoTurn`: the cards turn by themselves.
    void ShowBoosterReveal(const Boosters& boosters, bool autoTurn);
    void ShowTournamentBoosterReveal(const Boosters& boosters);
    void StartShowNextCard();
    void AnimateRevealCardOut();
    bool IsCardRevealFinished() const { return m_cardWasRevealed && m_animationComplete; }
    bool IsRevealEffectFinished() const { return m_boostersToReveal.empty() && IsCardRevealFinished(); }

    // ---- one of many, by whoever deals them ----

    void ShowBoosterRevealPack(const Boosters& boosters);
    // Face down; `animate`: it appears, and floats until it is turned.
    void AnimateBoosterReveal(const Definition& booster, bool animate);
    void Reveal();
    // Turns the card without a show, for comparison.
    void RevealWithoutPanache(float delay);
    void FlipBack(float delay);
    void Saturate();
    void Desaturate();
    void AnimateInDuplicateBadge();
    void AnimateInShadow();
    void HideMarks(); // both of them
    Definition GetBooster() const;

    int m_gridIndex = 0; // its place among those dealt

private:
    static constexpr Vector3 FaceDown{0, 0, 0}, FaceUp{0, 180, 0}; // of its node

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
    void PlayAnticipation(bool plays);
    Sequence Burst(RarityLevel rarity);
    Sequence SlamFrame();

    Ref<SceneObject> m_menuCardTemplate;
    Ref<Transform> m_cardNode; // turns it
    float m_cardScale = 1.35f;
    Ref<BoosterInfoBox> m_infoBox; // may be missing
    Ref<ParticleSystem> m_anticipationMotes, m_anticipationSmoke;
    Ref<ParticleSystem> m_commonRevealBurst;
    Ref<ParticleSystem> m_rareRevealBurst, m_rareRevealGlow;
    Ref<ParticleSystem> m_epicRevealZoom, m_epicRevealBurst, m_epicRevealBurstGold, m_epicRevealGlow;
    Ref<BoosterCardRarityGlow> m_anticipationGlow; // beside its sprite
    Ref<TileSimpleGlowEffect> m_epicAnticipationGlow;
    Ref<Sprite> m_epicFrameSlam;
    Ref<Transform> m_animateToPosition; // where cards go that have been seen
    Ref<Sprite> m_duplicateBadge;
    Ref<TextMesh> m_duplicateText;
    Ref<Sprite> m_shadow;
    float m_waitUntilNextCard = 0.3f;

    Ref<BoosterMenuCard> m_boosterCardToReveal;
    std::deque<Definition> m_boostersToReveal;
    bool m_cardWasRevealed = false;
    bool m_animationComplete = false; // of its present step
    bool m_autoTurn = false;
    bool m_isHiding = false;
    bool m_tournamentReveal = false;
    bool m_hooverActive = true;
    PUBLISH(RevealCardEffect, Component, m_menuCardTemplate, m_cardNode, m_cardScale, m_infoBox, m_anticipationMotes,
            m_anticipationSmoke, m_commonRevealBurst, m_rareRevealBurst, m_rareRevealGlow, m_epicRevealZoom,
            m_epicRevealBurst, m_epicRevealBurstGold, m_epicRevealGlow, m_anticipationGlow, m_epicAnticipationGlow,
            m_epicFrameSlam, m_animateToPosition, m_duplicateBadge, m_duplicateText, m_shadow, m_waitUntilNextCard)
};
