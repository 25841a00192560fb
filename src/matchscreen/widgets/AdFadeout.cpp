#include "matchscreen/widgets/AdFadeout.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "profile/TilebackLoader.h"
#include "services/ads/AdManager.h"
#include "services/player/UserMethods.h"
#include "ui/display/TWUtils.h"

REGISTER_COMPONENT(AdFadeout)

namespace {

constexpr float LongestWait = 3; // seconds that the menus stay covered if the advertisement doesn't report its end
constexpr float TileSize = 1.8f;
constexpr float FlipTime = 1;
constexpr float DotTime = 0.15f;
const Quaternion HalfRotation(0, 0, 1, 0); // about the y axis

} // namespace

void AdFadeout::OnStart()
{
    Singleton::OnStart();
    if (AdManager* ads = AdManager::Instance()) ads->OnInterstitialEnded.Add(this, &AdFadeout::AdClosed);
}

void AdFadeout::ShowFadeout()
{
    StopAllSequences();
    m_adRunning = true; // the cover is shown, with or without an advertisement
    m_mainMenuShown = m_adClosed = m_tileAnimationRunning = false;
    TWUtils::ChangeObjectsToBoardPopupLayer(GetObject());
    TWUtils::SetSortingLayerBoardOverlay(GetObject());
    m_tileSpinner->SetActive(false);
    m_fadeoutSprite->GetObject().SetActive(true);
    m_fadeoutSprite->SetAlpha(0);
    AlphaTo(*m_fadeoutSprite, 1, fadeTime);
    if (const int32_t tileBack = UserMethods::PlayerState().TileBackId; tileBack > 0)
        m_tileBackLoader->LoadTileBack(tileBack);
    StartSequence(SpinTile());
    StartSequence(FadeOutAfterAd());
}

// Lets the tile spin while the menus are still loading.
void AdFadeout::AdClosed() { m_adClosed = m_tileAnimationRunning = true; }

void AdFadeout::MainViewShown()
{
    m_mainMenuShown = true;
    if (!m_adRunning) return;
    // Keeps the cover in front: the menus are drawn on other layers than the match.
    TWUtils::ChangeObjectsToMainPopupLayer(GetObject());
    TWUtils::SetSortingLayerMenuOverlay(GetObject());
}

Sequence AdFadeout::SpinTile()
{
    co_await Until([this] { return m_tileAnimationRunning; });
    Transform& tile = m_tileSpinner->GetTransform();
    m_tileSpinner->SetActive(true);
    tile.SetLocalRotation(Quaternion(1, 0, 0, 0));
    tile.SetLocalScale(0);
    ScaleTo(tile, TileSize, 0.25f, Ease::OutExpo);
    // `showsFace`: this flip turns the face to the player, the next one the back.
    for (bool showsFace = true; m_tileAnimationRunning && !m_mainMenuShown; showsFace = !showsFace) {
        if (showsFace) StartSequence(AnimateDots());
        RotateLocalTo(tile, tile.GetLocalRotation() * HalfRotation, FlipTime, Ease::InOutExpo);
        for (float time = 0; time < FlipTime && m_tileAnimationRunning && !m_mainMenuShown; time += Time::Delta())
            co_await NextFrame();
    }
    ScaleTo(tile, 0, 0.2f, Ease::InExpo);
    co_await Seconds(0.2f);
    m_tileSpinner->SetActive(false);
}

Sequence AdFadeout::AnimateDots()
{
    m_tileText->SetText("");
    co_await Seconds(3 * DotTime); // until the face is about to be seen
    for (const char* dots : {".", "..", "..."}) {
        m_tileText->SetText(dots);
        co_await Seconds(DotTime);
    }
}

Sequence AdFadeout::FadeOutAfterAd()
{
    for (float timeLeft = LongestWait; timeLeft > 0 && !(m_adClosed && m_mainMenuShown);) {
        if (m_mainMenuShown) timeLeft -= Time::Delta(); // until then, the cover waits without a limit
        co_await NextFrame();
    }
    m_tileAnimationRunning = false;
    AlphaTo(*m_fadeoutSprite, 0, fadeTime).OnComplete(this, [this] {
        m_fadeoutSprite->GetObject().SetActive(false);
        m_adRunning = false;
    });
}
