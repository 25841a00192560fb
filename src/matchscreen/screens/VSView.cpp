#include "matchscreen/screens/VSView.h"

#include "effects/LightningArcEffect2.h"
#include "effects/screen/FullScreenBlur2.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/PopupManager.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "profile/ProfileImage.h"
#include "services/player/TarnwickUser.h"

REGISTER_COMPONENT(VSView)

namespace {

constexpr float ToTheRight = 1, ToTheLeft = -1;        // directions
constexpr float OpponentDelay = 0.2f;                  // seconds after the player's side
constexpr float LocalBend = 0.5f, OpponentBend = 0.1f; // see `FlyToPanel`
constexpr Vector3 FromAbove(0, 600, 0);
constexpr Vector3 FromBelow(0, -700, 0);
constexpr Vector2 InitialPlateSize(100, 79);
constexpr float PlateWidth = 600;
constexpr float ShockWaveDistance = 2500;
constexpr float Dissolved = -0.3f, Solid = 1.5f; // values of the shader that dissolves the names
constexpr Vector3 PanelScale(0.42f, 0.42f, 1);   // of a portrait on its panel

} // namespace

void VSView::OnStart()
{
    m_lightning->target1 = m_lightningTarget1;
    m_lightning->target2 = m_lightningTarget2;
}

void VSView::ShowPopup(const EndState*)
{
    GetObject().SetActive(true);
    StartSequence(PlayAnimation());
}

Sequence VSView::PlayAnimation()
{
    const GameFlow& match = *GameFlow::Instance();
    m_blurOverlay->GetObject().SetActive(true);
    m_blurOverlay->CaptureAndBlurBackground(/*fadeInFromBlack=*/true);
    Audio::Post("TO_BATTLE_BOARD");
    FlyIn(m_opponentPlayer, FromBelow, match.GetOpponentPlayer().GetUser());
    FlyIn(m_localPlayer, FromAbove, match.GetLocalPlayer().GetUser());
    co_await NextFrame();

    ShowName(m_localPlayer, /*delay=*/0, ToTheRight);
    ShowName(m_opponentPlayer, OpponentDelay, ToTheLeft);
    co_await Seconds(1.5f);
    PlayNameGlitter(m_localPlayer, ToTheRight);
    co_await Seconds(OpponentDelay);
    PlayNameGlitter(m_opponentPlayer, ToTheLeft);
    co_await Seconds(1.5f);

    FadeOutOverlay();
    co_await Seconds(0.5f);
    FlyToPanel(m_localPlayer, m_localPlayerProfilePictureTargetPosition, LocalBend);
    FlyToPanel(m_opponentPlayer, m_opponentPlayerProfilePictureTargetPosition, OpponentBend);
    co_await Seconds(0.5f);
    match.GetGameBoard().ShowProfilePicture(); // the same portraits, on the panels
    HidePicturesInDust();
    co_await Seconds(2);

    PopupManager::Instance()->ShowPopupCamera(false); // it was switched on for this view
    GetObject().SetActive(false);
}

void VSView::FlyIn(const Side& side, Vector3 from, const std::shared_ptr<TarnwickUser>& user)
{
    side.profilePicture->SetProfileImage(user);
    side.name->SetText(user ? user->GetUsernameTruncated() : "");
    const Vector3 target = side.node->GetPosition();
    side.node->SetPosition(target + from);
    MoveTo(*side.node, target, 0.5f, Ease::OutExpo).SetDelay(1);
    MaterialFloatTo(*side.picture, "_DistanceOffset", 1, 0.35f).SetDelay(2); // reveals the portrait
}

// Lets the name appear bit by bit on a plate that grows in width, while a shock wave runs across the screen.
void VSView::ShowName(const Side& side, float delay, float direction) const
{
    TextMesh& name = *side.name;
    const std::shared_ptr<const Material> plain = Material::Default();
    name.SetMaterial(m_materialize);
    name.GetMaterial().SetFloat("_DissolveValue", Dissolved);
    name.GetMaterial().SetVector("_Center", Vector4(-100 * direction, 0, 0, 0)); // shifts the pattern of the dust
    MaterialFloatTo(name, "_DissolveValue", Solid, 0.35f).SetDelay(1.5f + delay).OnComplete([&name, plain] {
        name.SetMaterial(plain);
    });

    SlicedSprite& plate = *side.nameBackground;
    plate.SetDimensions(InitialPlateSize); // both plates grow at once, so `delay` isn't used for them
    plate.SetAlpha(0);
    AlphaTo(plate, 1, 0.1f).SetDelay(1.3f);
    SizeTo(plate, {PlateWidth, InitialPlateSize.y}, 0.3f, Ease::OutBack).SetDelay(1.3f);

    MoveLocalTo(*side.shockWave, Axis::X, ShockWaveDistance * direction, 0.75f, Ease::Linear).SetDelay(1.2f + delay);
}

void VSView::PlayNameGlitter(const Side& side, float direction)
{
    const float nameEnd = side.name->GetEstimatedBounds().Width() / 2 * direction;
    ParticleSystem& glitter = *side.nameParticles;
    const Vector3 start = glitter.GetTransform().GetLocalPosition();
    glitter.GetTransform().SetLocalPosition({-nameEnd, start.y, start.z});
    glitter.Play();
    MoveLocalTo(glitter.GetTransform(), Axis::X, nameEnd, 0.25f).OnComplete([&glitter] { glitter.Stop(); });
}

void VSView::FadeOutOverlay()
{
    Camera::Main()->SetEnabled(true);
    m_blurOverlay->AnimateOut(/*onComplete=*/{});
    AlphaTo(*m_lightning->GetComponent<Renderer>(), 0, 0.5f);
    for (const Side* side : {&m_localPlayer, &m_opponentPlayer}) {
        side->profilePicture->AnimateOutBanner();
        AlphaTo(*side->name, 0, 0.5f);
        AlphaTo(*side->nameBackground, 0, 0.5f);
    }
}

// Flies the portrait to its panel in a curve. With a `bend` of 0.5 the curve bends halfway, with less it bends closer
// to the middle of the screen.
void VSView::FlyToPanel(const Side& side, Vector3 panel, float bend)
{
    Transform& picture = side.profilePicture->GetTransform();
    const Vector3 start = picture.GetLocalPosition(), path = panel - start;
    const Vector3 sideways = Vector3(path.y, -path.x, 0) * 0.3f;
    MoveLocalAlong(picture, {(start + panel) * bend - sideways, panel}, 0.5f, Ease::InQuad);
    ScaleTo(picture, PanelScale, 0.5f, Ease::InQuad);
}

void VSView::HidePicturesInDust()
{
    Audio::Post("PROFILE_PICTURE_HIT_CIRCLE");
    for (const Side* side : {&m_localPlayer, &m_opponentPlayer}) {
        side->dust->Play();
        side->picture->SetEnabled(false);
        side->frame->SetEnabled(false);
    }
    if (m_tutorialPicture) m_tutorialPicture->SetEnabled(false);
    m_ground->SetActive(false); // lets touches reach the match again
}
