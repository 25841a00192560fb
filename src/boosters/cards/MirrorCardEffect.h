#pragma once

#include "platform/objects/Component.h"

#include <string>

struct BoosterExecutionWrapper;
class Sprite;

// The picture on the card "mirror": a scene by the water. It shows the booster that the card would copy, which is the
// other player's last one, and the reflection of that booster in the water.
class MirrorCardEffect : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void BoosterWasPlayed(BoosterExecutionWrapper& wrapper);
    void Show(const std::string& image);
    void Flash(const std::string& image);

    Ref<Sprite> m_picture;            // the scene
    Ref<Sprite> m_copy, m_reflection; // the copied booster's picture, twice
    float m_warpSpeed = 1;            // of the reflection, which sways
    float m_warpStrength = 0.125f;
    float m_warpTime = 0;
    PUBLISH(MirrorCardEffect, Component, m_picture, m_copy, m_reflection)
};
