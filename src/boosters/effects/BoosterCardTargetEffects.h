#pragma once

#include "boosters/effects/BaseEffect.h"

class BoosterCard;

// Effects that show what boosters do to booster cards.

// Cards that were drawn appear side by side in the middle of the screen.
class BoosterDrawEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DrawBooster; }

protected:
    void OnStart() override;

private:
    PUBLISH(BoosterDrawEffect, BaseEffect)
};

// A card that was discarded burns.
class BoosterDiscardEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardedBooster; }

protected:
    void OnStart() override;

private:
    PUBLISH(BoosterDiscardEffect, BaseEffect)
};

// The padlock falls over a card that was locked.
class ActivateBoosterModifierEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    PUBLISH(ActivateBoosterModifierEffect, BaseEffect)
};

// A card is lifted out of its hand, hovers, and is slammed back.
class BoosterHooverAndSlamEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    void Animate(BoosterCard& card) const;

    float m_liftDuration = 0.5f;
    float m_hooverDuration = 1;
    float m_slamDuration = 0.5f;
    float m_hooverScale = 1.2f;
    Vector3 m_localHooverOffset{0, 200, -200};
    Vector3 m_localHooverMidOffset{0, 100, -100}; // passed on the way back
    Vector3 m_opponentHooverOffset{0, -200, -200};
    Vector3 m_opponentHooverMidOffset{0, -50, -100};
    bool m_applyHooverRotation = false; // to the other player's cards
    Vector3 m_hooverRotation{0, 0, 0};
    PUBLISH(BoosterHooverAndSlamEffect, BaseEffect)
    SET_BY_BOOSTERS(BoosterHooverAndSlamEffect, ("liftDuration", m_liftDuration), ("hooverDuration", m_hooverDuration),
                    ("slamDuration", m_slamDuration), ("hooverScale", m_hooverScale),
                    ("localHooverOffset", m_localHooverOffset), ("localHooverMidOffset", m_localHooverMidOffset),
                    ("opponentHooverOffset", m_opponentHooverOffset),
                    ("opponentHooverMidOffset", m_opponentHooverMidOffset),
                    ("applyHooverRotation", m_applyHooverRotation), ("hooverRotation", m_hooverRotation))
};
