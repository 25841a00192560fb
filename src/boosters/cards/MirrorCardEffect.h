#pragma once

#include "platform/objects/Component.h"

#include <string>

struct BoosterExecutionWrapper;
class Sprite;

// The picture on the card "mirror". It shows what the card would copy, the other player's last booster, and its
// reflection in the water.
class MirrorCardEffect : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void BoosterWasPlayed(BoosterExecutionWrapper& wrapper);
    void Show(const std::string& image);
    void Flash(const std::string& image);

    Ref<Sprite> m_picture;
    Ref<Sprite> m_copy, m_reflection;
    float m_warpSpeed = 1;
    float m_warpStrength = 0.125f;
    float m_warpTime = 0;
    PUBLISH(MirrorCardEffect, Component, m_picture, m_copy, m_reflection)
};
