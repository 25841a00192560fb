#include "collection/packs/RevealCardEffect.h"

#include "boosters/cards/BoosterCardRarityGlow.h"
#include "boosters/effects/TileGlowEffects.h"
#include "collection/packs/BoosterInfoBox.h"
#include "menus/BoosterMenuCard.h"
#include "menus/RarityLook.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"

#include <cmath>
#include <utility>

REGISTER_COMPONENT(RevealCardEffect)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr Vector3 FaceDown{0, 0, 0}, FaceUp{0, 180, 0};
constexpr float TurnTime = 1;
constexpr float BurstTime = 2;

// When things happen, in seconds after the card was tapped.
struct RevealTimes {
    std::string_view sound;
    float turn, flash, burst, info;
};

RevealTimes TimesOf(RarityLevel rarity)
{
    if (rarity == RarityLevel::Epic) return {"BOOSTER_PACK_OPEN_EPIC", 1, 1.25f, 1.5f, 2.5f};
    if (rarity == RarityLevel::Rare) return {"BOOSTER_PACK_OPEN_RARE", 0, 0.25f, 0.5f, 1};
    return {"BOOSTER_PACK_OPEN_COMMON", 0, 0.25f, 0.5f, 1};
}

} // namespace

// ---- one after another ----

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

// Names that nobody knows any more come as empty entries.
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
    AnimateBoosterReveal(booster, true);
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

// It is no longer this effect's card: the next one may be there before it has gone.
void RevealCardEffect::AnimateCardToToolTip()
{
    constexpr float Time = 0.3f;

    m_epicAnticipationGlow->GetObject().SetActive(false);
    if (m_infoBox) CustomActivate(m_infoBox->GetObject(), false);
    const Ref<BoosterMenuCard> card = std::exchange(m_boosterCardToReveal, nullptr);
    if (!card) return;
    card->RemoveListeners();
    card->GetObject().SetParent(&m_animateToPosition->GetObject());
    m_cardNode->GetObject().SetActive(false); // with the card's back
    ScaleTo(card->GetTransform(), 0.1f, Time);
    MoveLocalTo(card->GetTransform(), {0, 0, 0}, Time, Ease::InOutSine).OnComplete([card] {
        card->GetObject().Destroy();
    });
}

// ---- a card that lies face down ----

void RevealCardEffect::ShowBoosterRevealPack(const Boosters& boosters)
{
    m_autoTurn = m_tournamentReveal = false;
    Begin(boosters);
    if (!m_boostersToReveal.empty()) m_boostersToReveal.pop_front();
}

void RevealCardEffect::AnimateBoosterReveal(const Definition& booster, bool animate)
{
    constexpr float UntilItTurns = 0.9f;

    m_cardWasRevealed = m_animationComplete = m_isHiding = false;
    m_hooverActive = true;
    GetObject().SetActive(true);
    KillTweens(*m_cardNode);
    m_cardNode->SetLocalEulerAngles(FaceDown);
    HideMarks();
    SetGlow(Color::Hex(0xFFEDB3)); // tells nothing yet
    if (!m_boosterCardToReveal) CreateCard();
    BoosterMenuCard& card = *m_boosterCardToReveal;
    card.SetUp(booster, true, BoosterMenuCard::DisplayMode::Reveal, -1, false, true);
    card.UpdateOriginalScale(m_cardScale);
    if (m_infoBox) {
        m_infoBox->GetObject().SetActive(false);
        m_infoBox->SetBooster(*booster);
    }
    if (animate) {
        m_cardNode->GetObject().SetActive(false);
        StartSequence(AnimateInCardWithDelay(0.5f));
    } else {
        m_cardNode->SetLocalPosition({0, 0, 0});
        m_cardNode->SetLocalScale(1);
        m_cardNode->GetObject().SetActive(true);
        PlayAnticipation(true);
        m_animationComplete = true;
    }
    if (m_autoTurn)
        CallLater(UntilItTurns, [this, shown = m_boosterCardToReveal] {
            if (shown && shown == m_boosterCardToReveal && !m_cardWasRevealed) CardClicked(*shown);
        });
}

void RevealCardEffect::CreateCard()
{
    SceneObject& card = SceneObject::Instantiate(*m_menuCardTemplate, &m_cardNode->GetObject());
    card.GetTransform().SetLocalPosition({0, 0, 0});
    card.GetTransform().SetLocalEulerAngles(FaceUp);
    TWUtils::SetLayer(card, GetObject().GetLayer());
    m_boosterCardToReveal = card.GetComponent<BoosterMenuCard>();
    m_boosterCardToReveal->AddListenerIfNotAdded(this, &RevealCardEffect::CardClicked);
}

Sequence RevealCardEffect::AnimateInCardWithDelay(float delay)
{
    if (!m_tournamentReveal) co_await Seconds(delay);
    m_cardNode->SetLocalPosition({0, 0, 0});
    m_cardNode->SetLocalScale(m_tournamentReveal ? 1 : 0);
    m_cardNode->GetObject().SetActive(true);
    if (m_tournamentReveal) {
        PlayAnticipation(true);
        m_anticipationGlow->AnimateIn();
        co_await Seconds(delay);
    } else {
        co_await ScaleTo(*m_cardNode, 1, 0.25f, Ease::OutBack);
        PlayAnticipation(true);
    }
    m_animationComplete = true;
    PlayHooverEffect();
}

void RevealCardEffect::PlayHooverEffect()
{
    const float x = 2 * Random::Range(-5.0f, 15.0f), y = 2 * Random::Range(-5.0f, 15.0f);
    const float time = (std::abs(GetTransform().GetLocalPosition().x - x) * 0.025f + 0.5f) * 2.5f;
    MoveLocalTo(*m_cardNode, {x, y, 0}, time, Ease::InOutSine).OnComplete(this, [this] {
        if (m_hooverActive) PlayHooverEffect();
    });
}

// Dark until it is lit.
void RevealCardEffect::SetGlow(Color color)
{
    m_anticipationGlow->SetRarity(RarityLevel::Common, false);
    m_anticipationGlow->GetComponent<Sprite>()->SetColor(color.WithAlpha(0));
}

void RevealCardEffect::PlayAnticipation(bool plays)
{
    for (ParticleSystem* particles : {m_anticipationMotes.Get(), m_anticipationSmoke.Get()})
        if (plays)
            particles->Play();
        else
            particles->Stop();
}

// ---- turning it ----

void RevealCardEffect::CardClicked(BoosterMenuCard&)
{
    if (OnCardClicked.HasSubscribers()) return OnCardClicked(*this);
    if (!m_animationComplete) return;
    if (m_cardWasRevealed)
        RevealAnimationFinished(true);
    else
        Reveal();
}

void RevealCardEffect::Reveal()
{
    m_cardWasRevealed = true;
    m_animationComplete = false;
    PlayAnticipation(false);
    const RarityLevel rarity = GetBooster()->rariry;
    const RevealTimes times = TimesOf(rarity);
    Audio::Post(times.sound);
    RotateTo(*m_cardNode, FaceUp, TurnTime, Ease::InOutBack).SetDelay(times.turn);
    CallLater(times.flash, [card = m_boosterCardToReveal] {
        if (card) card->PlayFlashAnimation();
    });
    SetGlow(RarityLook::Of(rarity).color);
    m_anticipationGlow->AnimateIn();
    if (m_infoBox) CustomActivate(m_infoBox->GetObject(), true, times.info);
    if (rarity == RarityLevel::Epic) {
        ShakePosition(*m_cardNode, times.turn, 12, {.fadeOut = false}).SetEase(Ease::InCubic);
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
    m_animationComplete = true;
    RevealAnimationFinished(false);
}

Sequence RevealCardEffect::SlamFrame()
{
    constexpr float Time = 0.35f;

    co_await Seconds(1.4);
    Sprite& slam = *m_epicFrameSlam;
    slam.GetObject().SetActive(true);
    slam.SetColor(Color(1, 1, 1, 0));
    ColorTo(slam, Color(1, 0, 1, 1), Time, Ease::InExpo);
    slam.GetTransform().SetLocalScale({3, 3, 1});
    co_await ScaleTo(slam.GetTransform(), {1.3f, 1.3f, 1}, Time, Ease::InExpo);
    slam.GetObject().SetActive(false);
}

void RevealCardEffect::RevealAnimationFinished(bool clickedOnCard)
{
    const Definition booster = GetBooster();
    if (!m_boostersToReveal.empty()) {
        StartShowNextCard();
    } else if (clickedOnCard) {
        m_hooverActive = false;
        OnRevealAnimationFinished();
    }
    OnCardCardOpenFinished(booster);
}

void RevealCardEffect::RevealWithoutPanache(float delay)
{
    PlayAnticipation(false);
    RotateTo(*m_cardNode, FaceUp, TurnTime, Ease::InOutCubic).SetDelay(delay);
}

void RevealCardEffect::FlipBack(float delay)
{
    PlayAnticipation(true);
    RotateTo(*m_cardNode, FaceDown, 0.5f, Ease::OutBack).SetDelay(delay);
}

void RevealCardEffect::Saturate() { m_boosterCardToReveal->Saturate(); }
void RevealCardEffect::Desaturate() { m_boosterCardToReveal->Desaturate(); }
RevealCardEffect::Definition RevealCardEffect::GetBooster() const
{
    return m_boosterCardToReveal ? m_boosterCardToReveal->GetBooster() : nullptr;
}

// ---- marks ----

void RevealCardEffect::AnimateInDuplicateBadge()
{
    constexpr float Time = 0.25f;

    m_duplicateBadge->GetObject().SetActive(true);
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
    AlphaTo(*m_shadow, 0.75f, 1).SetDelay(0.2f);
}

void RevealCardEffect::HideMarks()
{
    m_duplicateBadge->GetObject().SetActive(false);
    m_shadow->GetObject().SetActive(false);
}
