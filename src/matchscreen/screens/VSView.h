#pragma once

#include "match/popups/MatchPopup.h"
#include "platform/drawing/Material.h"
#include "platform/json/Record.h"
#include "platform/objects/Math.h"

class FullScreenBlur2;
class LightningArcEffect2;
class ParticleSystem;
class ProfileImage;
class Renderer;
class SlicedSprite;
class TextMesh;
struct TarnwickUser;

// Introduces the two players over the blurred board, before the first turn. Then their portraits fly to the panels.
class VSView : public MatchPopup {
public:
    // The parts that show one player.
    struct Side {
        Ref<ProfileImage> profilePicture;
        Ref<Renderer> picture; // draws the portrait of `profilePicture`
        Ref<Renderer> frame;
        Ref<Transform> node; // holds the name and its plate
        Ref<TextMesh> name;
        Ref<SlicedSprite> nameBackground;
        Ref<ParticleSystem> nameParticles;
        Ref<Transform> shockWave;
        Ref<ParticleSystem> dust;
        FIELDS(Side, profilePicture, picture, frame, node, name, nameBackground, nameParticles, shockWave, dust)
    };

    // Ignores `result`: the match has none yet.
    void ShowPopup(const EndState* result = nullptr) override;

protected:
    void OnStart() override;

private:
    Sequence PlayAnimation();

    // ---- the steps of the animation, in their order. `direction`: 1 is to the right, -1 to the left ----

    static void FlyIn(const Side& side, Vector3 from, const std::shared_ptr<TarnwickUser>& user);
    void ShowName(const Side& side, float delay, float direction) const;
    static void PlayNameGlitter(const Side& side, float direction);
    void FadeOutOverlay();
    static void FlyToPanel(const Side& side, Vector3 panel, float bend);
    void HidePicturesInDust();

    Ref<FullScreenBlur2> m_blurOverlay;
    Ref<SceneObject> m_ground; // keeps touches off the match until the portraits have reached it
    Ref<Transform> m_lightningTarget1;
    Ref<Transform> m_lightningTarget2;
    Ref<LightningArcEffect2> m_lightning;
    Vector3 m_localPlayerProfilePictureTargetPosition{0, 0, 0};
    Vector3 m_opponentPlayerProfilePictureTargetPosition{0, 0, 0};
    Side m_localPlayer;
    Side m_opponentPlayer;
    std::shared_ptr<const Material> m_materialize; // lets a name appear bit by bit
    Ref<Renderer> m_tutorialPicture;               // the guide's face
    PUBLISH(VSView, MatchPopup, m_blurOverlay, m_ground, m_lightningTarget1, m_lightningTarget2, m_lightning,
            m_localPlayerProfilePictureTargetPosition, m_opponentPlayerProfilePictureTargetPosition, m_localPlayer,
            m_opponentPlayer, m_materialize, m_tutorialPicture)
};
