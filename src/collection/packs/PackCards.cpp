#include "collection/packs/PackCards.h"

#include "collection/packs/BoosterPack.h"
#include "collection/packs/RevealCardEffect.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"
#include "ui/display/TWUtils.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(PackCards)

namespace {

constexpr float DealtScale = 0.7f;
constexpr float UnpickedScale = 0.4f; // while the picked card is shown

// The slots lie in three columns of three. Columns and rows are counted from the middle: -1, 0, 1.
constexpr int ColumnOf(int slot) { return slot / 3 - 1; }
constexpr int RowOf(int slot) { return slot % 3 - 1; }

Vector2 RandomPointInDisc(float radius)
{
    Vector2 point;
    do {
        point = {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
    } while (glm::length(point) > 1);
    return point * radius;
}

} // namespace

// Returns the factor by which cards are smaller and closer together on narrow screens; 1 on wide ones.
float PackCards::GetNarrowScreenScale() const
{
    constexpr float Width = 840; // of the narrowest screen that has room for cards of full size

    return std::min(1.0f, Camera::ForLayer(GetObject().GetLayer())->GetExtents().Width() / Width);
}

Vector3 PackCards::PositionOf(int slot) const { return {260 * ColumnOf(slot), 400 * RowOf(slot), 0}; }

// ---- dealing ----

void PackCards::Deal(const Definitions& boosters, const BoosterPack* pack)
{
    constexpr float Time = 1;
    constexpr float Sidestep = 200, Scatter = 100;
    constexpr float Interval = 0.05f;

    Clear();
    float delays[2] = {0, 0}; // until the next card starts, for each side of the pack
    for (int slot = 0; slot < std::min(Slots, static_cast<int>(boosters.size())); ++slot) {
        // Where the card comes out, as seen from the middle of the pack.
        const float offset = -45 + 10 * static_cast<float>(slot);
        const float side = offset < 0 ? -1 : 1;
        Transform& card = AddCard(slot, boosters[slot]).GetTransform();
        card.SetLocalEulerAngles({35, 34, -7.5f}); // the card is upright again when it reaches its slot
        card.SetLocalScale(0.5f);
        card.SetPosition(pack ? pack->GetCardPosition(offset, /*planarOffset=*/0) : Vector3(0));
        const Vector3 besidePack = pack ? pack->GetCardPosition(side * Sidestep, Scatter) : Vector3(0);
        MoveAlong(card, {besidePack, PositionOf(slot)}, Time)
            .SetDelay(std::exchange(delays[side > 0], delays[side > 0] + Interval));
        ScaleTo(card, DealtScale, Time, Ease::OutBack);
        RotateLocalTo(card, {0, 0, 0}, Time, Ease::OutBack);
    }
}

void PackCards::ShowAlone(const Definition& booster)
{
    constexpr int Middle = 4;

    Clear();
    Pick(AddCard(Middle, booster));
}

RevealCardEffect& PackCards::AddCard(int slot, const Definition& booster)
{
    RevealCardEffect& card = SceneObject::Instantiate(*m_revealTemplate, &GetObject());
    TWUtils::SetLayer(card.GetObject(), GetObject().GetLayer());
    card.OnCardClicked.Add(this, [this](RevealCardEffect& clicked) { OnCardClicked(clicked); });
    card.OnCardCardOpenFinished.Add(this, [this](const Definition&) { OnPickedOpen(); });
    m_cards.emplace_back(card);
    card.m_gridIndex = slot;
    card.ShowBoosterRevealPack({booster}); // only prepares the card; the next line shows it
    card.AnimateBoosterReveal(booster, /*animate=*/false);
    return card;
}

// If another card has `booster`, that card gets what `card` had.
void PackCards::SetHiddenBooster(RevealCardEffect& card, const Definition& booster)
{
    for (const Ref<RevealCardEffect>& other : m_cards)
        if (*other->GetBooster() == *booster) other->AnimateBoosterReveal(card.GetBooster(), /*animate=*/false);
    card.AnimateBoosterReveal(booster, /*animate=*/false);
}

void PackCards::Clear()
{
    for (const Ref<RevealCardEffect>& card : m_cards)
        if (card) card->GetObject().Destroy();
    m_cards.clear();
    m_discardedCardSlots.clear();
    m_selectedCardToReveal = nullptr;
}

// ---- picking ----

void PackCards::Pick(RevealCardEffect& picked)
{
    constexpr float Time = 0.5f;
    constexpr float InFrontOfOthers = -50; // z

    m_selectedCardToReveal = picked;
    picked.Reveal();
    MoveTo(picked.GetTransform(), Axis::Z, InFrontOfOthers, Time);
    for (const Ref<RevealCardEffect>& card : m_cards)
        ScaleTo(card->GetTransform(), card == &picked ? 0.8f : 0.5f, Time, Ease::OutBack);
}

Sequence PackCards::ShowAroundPicked()
{
    constexpr float Time = 0.75f;
    constexpr float Columns[] = {-350, -200, 200, 350}; // two on each side of the picked card
    constexpr float Rows[] = {245, 455};

    float delay = 0;
    for (const Ref<RevealCardEffect>& card : m_cards)
        if (card != m_selectedCardToReveal) card->RevealWithoutPanache(std::exchange(delay, delay + 0.05f));
    co_await Seconds(1);

    const float fit = GetNarrowScreenScale();
    int index = 0;         // among the cards that weren't picked
    float interval = 0.1f; // until the next card moves; becomes shorter
    delay = 0;
    for (const Ref<RevealCardEffect>& card : m_cards) {
        if (card == m_selectedCardToReveal) continue;
        MoveTo(card->GetTransform(), Vector3(Columns[index % 4], Rows[index / 4], 0) * fit, Time, Ease::InOutCubic)
            .SetDelay(delay);
        ScaleTo(card->GetTransform(), UnpickedScale * fit, Time, Ease::InOutCubic).SetDelay(delay);
        delay += std::exchange(interval, interval * 0.8f);
        ++index;
    }
    Transform& picked = m_selectedCardToReveal->GetTransform();
    MoveTo(picked, Vector3(0, 328, -10) * fit, Time, Ease::InOutCubic).SetDelay(0.2f);
    ScaleTo(picked, 0.85f * fit, Time).SetDelay(0.2f);
    m_selectedCardToReveal->AnimateInShadow();
    co_await Seconds(1.5);
}

void PackCards::Pulse(RevealCardEffect& card)
{
    const float fit = GetNarrowScreenScale();
    ScaleTo(card.GetTransform(), 0.35f * fit, 0.05f).OnComplete(&card, [&card, fit] {
        ScaleTo(card.GetTransform(), UnpickedScale * fit, 0.15f, Ease::OutBack);
    });
}

// ---- dealing again ----

Sequence PackCards::DealAgain()
{
    const Ref<RevealCardEffect> discarded = std::exchange(m_selectedCardToReveal, nullptr);
    m_discardedCardSlots.push_back(discarded->m_gridIndex);
    std::erase(m_cards, discarded);
    // The card leaves the screen to the left.
    MoveBy(discarded->GetTransform(), {-900, 0, 0}, 0.5f).OnComplete([discarded] { discarded->GetObject().Destroy(); });

    float delay = 0.1f, interval = 0.1f, z = 0;
    for (const Ref<RevealCardEffect>& card : m_cards) {
        card->FlipBack(delay); // face down
        card->HideBadgeAndShadow();
        delay += interval;
        ScaleTo(card->GetTransform(), UnpickedScale, 0.5f, Ease::OutExpo).SetDelay(delay);
        card->StartSequence(Gather(*card, delay, z));
        z -= 6; // `Gather` moves each card forward by up to 6, so the next one lies in front of it all the time
        delay += 0.05f;
        interval *= 0.9f;
    }
    co_await Seconds(delay + 0.6f);

    for (size_t left = m_cards.size(); left > 1; --left) // shuffles the cards
        std::swap(m_cards[left - 1], m_cards[Random::Range(0, static_cast<int32_t>(left))]);
    Spread();
}

void PackCards::Spread()
{
    float delay = 0;
    auto card = m_cards.begin();
    for (int slot = 0; slot < Slots && card != m_cards.end(); ++slot) {
        if (std::ranges::find(m_discardedCardSlots, slot) != m_discardedCardSlots.end()) continue;
        RevealCardEffect& dealt = **card++;
        dealt.Saturate();
        dealt.m_gridIndex = slot;
        dealt.StartSequence(Settle(dealt, slot, delay));
        delay += 0.05f;
    }
}

// Moves the card to the middle, and shakes it there twice. `z` is its depth in the pile.
Sequence PackCards::Gather(RevealCardEffect& card, float delay, float z)
{
    constexpr float JoltTime = 0.1f;

    Transform& transform = card.GetTransform();
    co_await Seconds(delay);
    co_await MoveTo(transform, {0, 0, 0}, 0.5f, Ease::OutExpo);
    for (int i = 0; i < 2; ++i, z -= 3) {
        const Vector2 jolt = RandomPointInDisc(200);
        RotateLocalTo(transform, {0.1f * jolt.x, 0.1f * jolt.y, 0}, JoltTime);
        co_await MoveLocalTo(transform, {jolt.x, jolt.y, z}, JoltTime);
        RotateLocalTo(transform, {0, 0, Random::Range(-10.0f, 10.0f)}, JoltTime, Ease::InQuad);
        co_await MoveLocalTo(transform, {0, 0, z}, JoltTime, Ease::InQuad);
    }
}

// Moves the card into its slot, where it swings until it is at rest.
Sequence PackCards::Settle(RevealCardEffect& card, int slot, float delay) const
{
    constexpr Elastic SwingOut{.amplitude = 2.7f, .period = 0.5f};

    Transform& transform = card.GetTransform();
    ScaleTo(transform, DealtScale, 0.5f, Ease::OutBack).SetDelay(delay);
    MoveTo(transform, PositionOf(slot), 0.5f, Ease::OutBack).SetDelay(delay);
    co_await Seconds(delay + 0.1f);
    Audio::Post("CARD_DROPED");
    // The tilt depends on the slot, and differs a little each time.
    const auto vary = [](float angle) { return Random::Range(angle - 10, angle + 10); };
    const Vector3 tilt(vary(30.0f * RowOf(slot)), vary(-30.0f * ColumnOf(slot)), vary(0));
    co_await RotateLocalTo(transform, tilt, 0.1f);
    RotateLocalTo(transform, {0, 0, 0}, 2.5f).SetEase(Ease::OutElastic, SwingOut);
}

void PackCards::SendPickedToCollection()
{
    constexpr float Time = 0.35f;
    constexpr Vector3 CollectionTab{-200, -667, 0};

    Audio::Post("CARD_DROPED");
    for (const Ref<RevealCardEffect>& card : m_cards) {
        KillTweens(card->GetTransform()); // it may still be moving to its position beside the picked card
        if (card != m_selectedCardToReveal) ScaleTo(card->GetTransform(), 0, 0.15f, Ease::InCubic);
    }
    MoveTo(m_selectedCardToReveal->GetTransform(), CollectionTab, Time, Ease::InCubic);
    ScaleTo(m_selectedCardToReveal->GetTransform(), 0, Time, Ease::InCubic);
}
