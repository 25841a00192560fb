#include "collection/packs/BoosterPack.h"
#include "collection/packs/BoosterPackOpen.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "ui/activators/SceneObjectExtensions.h"

// The movements of the pack, whose object is `m_objectToAnimate`. It belongs to another screen, which may destroy it at
// any time.

namespace {

constexpr float FlightTime = 0.3f;

} // namespace

BoosterPack* BoosterPackOpen::GetPack() const
{
    return m_objectToAnimate ? m_objectToAnimate->GetComponentInChildren<BoosterPack>(IncludeInactive) : nullptr;
}

Tween BoosterPackOpen::FlyPackIn()
{
    if (!m_objectToAnimate) return {};
    m_objectToAnimate->SetActive(true);
    FadePackLight(0);
    if (BoosterPack* pack = GetPack()) pack->SwingIn(FlightTime);
    return m_flight.FlyTo(*m_objectToAnimate, m_cardPosition->GetPosition(), /*scale=*/1, FlightTime)
        .SetEase(Ease::InOutCubic);
}

// The light is the second child of the pack's object.
void BoosterPackOpen::FadePackLight(float alpha) const
{
    if (!m_objectToAnimate || m_objectToAnimate->GetChildCount() < 2) return;
    if (auto* light = m_objectToAnimate->GetChild(1).GetComponent<Sprite>()) AlphaTo(*light, alpha, FlightTime);
}

void BoosterPackOpen::FlyPackBack()
{
    if (BoosterPack* pack = GetPack()) pack->ResetAnimation();
    if (!m_flight.IsAway()) return; // the pack is in its own screen
    FadePackLight(1);
    m_flight.FlyBack(FlightTime, [this] {
        if (m_activatePackOnClose && m_objectToAnimate) m_objectToAnimate->SetActive(true);
    });
}

void BoosterPackOpen::AnimatePackOpen()
{
    BoosterPack* pack = GetPack();
    if (pack && pack->IsOpening()) return;
    SceneObjectExtensions::CustomActivate(*m_buyInfo, false);
    Audio::Post("THE_BOOK"); // the pack looks like a book
    if (!pack) return SpawnCardsFromPack(/*pack=*/nullptr);
    pack->ResetAnimation();
    pack->PlayOpening(); // the cards come out when the pack bursts
    m_opening.Stop();    // may still wait for an earlier opening, and would put the pack away before its cards come out
    m_opening = StartSequence(WaitForAnimationComplete());
}

// Puts the pack, whole again, back into its screen some time after it has burst. This view stays open.
Sequence BoosterPackOpen::WaitForAnimationComplete()
{
    co_await Until([this] { return !GetPack() || !GetPack()->IsOpening(); });
    co_await Seconds(2);
    if (BoosterPack* pack = GetPack()) pack->ResetAnimation();
    FadePackLight(1);
    m_flight.PutBack();
}
