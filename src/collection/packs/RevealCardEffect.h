#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>
#include <vector>

struct Booster;

// Not built yet: turns over one card after another.
class RevealCardEffect : public Component {
public:
    using Boosters = std::vector<std::shared_ptr<const Booster>>;

    Event<> OnRevealAnimationFinished; // the last card was tapped after its reveal

    // `autoTurn`: without a tap.
    void ShowBoosterReveal(Boosters boosters, bool autoTurn) {}
    void StartShowNextCard() {}
    void AnimateRevealCardOut() {}
    bool IsCardRevealFinished() const { return true; }
    bool IsRevealEffectFinished() const { return true; }

private:
    PUBLISH(RevealCardEffect, Component)
};
