#pragma once

#include "boosters/effects/BaseEffect.h"
#include "effects/CatmullRomCurve.h"
#include "platform/drawing/Material.h"

class CatmullRomSpline;
class MeshRenderer;
class ParticleSystem;
class Renderer;

// Effects with a rod that bends: the pole of a flag, and the fuse of dynamite.

// A flag is driven into its target, waves, and burns away.
class FlagDropEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Land();
    Sequence BurnAway();
    void Burn(Renderer& part, const std::shared_ptr<const Material>& material) const;
    void BuildCloth();

    Ref<CatmullRomSpline> m_flagpole;
    Ref<MeshRenderer> m_flagpoleMeshRenderer, m_flagMeshRenderer;
    std::shared_ptr<const Material> m_flagpoleDissolveMaterial, m_flagDissolveMaterial;
    Color m_flagColor, m_flagShade;
    float m_bendAmplitude = 0.5f; // how far the pole leans when it lands, in radians
    float m_bendFrequency = 15;   // radians per second
    float m_bendDuration = 2;     // seconds until the pole stands still
    float m_length = 14;          // of the pole

    float m_amplitude = 0; // how far the pole leans now, at most
    float m_time = 0;
    PUBLISH(FlagDropEffect, BaseEffect, m_flagpole, m_flagpoleMeshRenderer, m_flagMeshRenderer,
            m_flagpoleDissolveMaterial, m_flagDissolveMaterial, m_flagColor, m_flagShade, m_bendAmplitude,
            m_bendFrequency, m_bendDuration, m_length)
};

// A stick of dynamite is lobbed into the middle of the board. What it does there is up to other effects.
class DynamiteLobberEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Transform> m_dynamite;
    Ref<CatmullRomSpline> m_fuse;
    Ref<ParticleSystem> m_fuseParticleSystem;
    float m_bendFrequency = 4; // of the fuse, in radians per second
    float m_amplitude = 1;     // how far the fuse leans at most, in radians
    float m_length = 40;       // of the fuse

    float m_time = 0;
    float m_fuseProgress = 1; // the part that hasn't burnt yet
    PUBLISH(DynamiteLobberEffect, BaseEffect, m_dynamite, m_fuse, m_fuseParticleSystem, m_bendFrequency, m_amplitude,
            m_length)
};
