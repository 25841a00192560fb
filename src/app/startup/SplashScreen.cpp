#include "app/startup/SplashScreen.h"

#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/texts/Text.h"

#include <cmath>
#include <numbers>

REGISTER_COMPONENT(SplashScreen)

using ZelCenterTool::TermsWrapper;
using ZelCenterTool::ZelCenter;

namespace {

constexpr std::string_view MainScene = "Main";

} // namespace

void SplashScreen::OnWake()
{
    Singleton::OnWake();
    GetTransform().SetPosition({0, 0, GetTransform().GetPosition().z});
}

void SplashScreen::OnStart()
{
    Singleton::OnStart();
    StartSequence(Start());
}

Sequence SplashScreen::Start()
{
    co_await EndOfFrame();
    KestrinHost::Instance()->m_startedFromSplash = true;
    if (TermsWrapper* terms = ZelCenter::TermsOfService())
        terms->OnNeedsAccepting().Add(this, &SplashScreen::ShowTermsOfService);
    AddListener();
    OnGameConfigReceive(); // configuration and login may be there already
    StartSequence(AnimateTile(/*delay=*/0));
    SetStartLoadingText();
    co_await EndOfFrame();
    LoadMainScene(); // does nothing if `OnGameConfigReceive` has begun to load it
}

// ---- opening the menus ----

void SplashScreen::AddListener()
{
    GameConfigMethods::OnGameConfigReceive().Add(this, &SplashScreen::OnGameConfigReceive);
    UserMethods::OnLogin().Add(this, &SplashScreen::OnLogin);
}

bool SplashScreen::CanOpenMenus() { return GameConfigMethods::IsConfigReceived() && UserMethods::HasDocuments(); }

void SplashScreen::OnLogin(TarnwickUser&) { OnGameConfigReceive(); }

// Opens the menus or, until they are accepted, the terms of service. Called for the configuration and for the login, of
// which either may come first.
void SplashScreen::OnGameConfigReceive()
{
    if (!CanOpenMenus()) return;
    LoadMainScene();
    if (TermsWrapper::HasBeenAccepted())
        asyncLoadMainScene->Activate();
    else
        ShowTermsOfService();
}

void SplashScreen::ShowTermsOfService()
{
    ZelCenter::TermsOfService()->Open([splash = Ref<SplashScreen>(this)](bool accepted) {
        if (splash && accepted) splash->OnGameConfigReceive();
    });
}

void SplashScreen::LoadMainScene()
{
    if (!asyncLoadMainScene) asyncLoadMainScene = Scenes::LoadInBackground(MainScene, Scenes::HoldActivation);
}

// ---- the loading texts and the spinning tile ----

// Begins with a random text, but never with the first of several.
void SplashScreen::SetStartLoadingText()
{
    const auto count = static_cast<int>(m_textKeys.size());
    m_loadingTextIndex = count > 1 ? Random::Range(0, count - 1) + 1 : 0;
    ShowLoadingText();
}

void SplashScreen::ShowLoadingText()
{
    m_loadingText->SetText(Text(m_textKeys[static_cast<size_t>(m_loadingTextIndex)]));
}

Sequence SplashScreen::ShowNextLoadingText()
{
    constexpr Vector3 Outside{-800, 0, 0};
    constexpr float RestingX = -170;

    co_await AlphaTo(*m_loadingText, 0, 0.5f);
    m_loadingTextIndex = (m_loadingTextIndex + 1) % static_cast<int>(m_textKeys.size());
    ShowLoadingText();
    m_loadingText->GetTransform().SetLocalPosition(Outside);
    MoveLocalTo(m_loadingText->GetTransform(), Axis::X, RestingX, 0.5f, Ease::OutExpo);
    AlphaTo(*m_loadingText, 1, 0.25f);
}

// Flips the tile again and again. During one flip, dots appear on the tile; during the next, the text below changes.
Sequence SplashScreen::AnimateTile(float delay)
{
    co_await Seconds(delay);
    m_tileSpinner->SetActive(true);
    for (bool showsDots = true;; showsDots = !showsDots) {
        StartSequence(showsDots ? AnimateTileLoadingText() : ShowNextLoadingText());
        co_await RotateBy(m_tileSpinner->GetTransform(), {0, 180, 0}, 1, Ease::InOutExpo);
    }
}

Sequence SplashScreen::AnimateTileLoadingText()
{
    constexpr float DotTime = 0.15f;

    m_tileText->SetText("");
    co_await Seconds(3 * DotTime);
    m_tileText->SetText(".");
    co_await Seconds(DotTime);
    m_tileText->SetText("..");
    co_await Seconds(DotTime);
    m_tileText->SetText("...");
}

// Makes the shadow narrow while the tile shows its edge.
void SplashScreen::AnimateFakeShadow()
{
    constexpr float Size = 170;
    constexpr float NarrowestPart = 0.3f; // of the size

    const float angle = m_tileSpinner->GetTransform().GetLocalEulerAngles().y * std::numbers::pi_v<float> / 180;
    m_tileShadow->GetTransform().SetLocalScale(
        {(std::abs(std::cos(angle)) * (1 - NarrowestPart) + NarrowestPart) * Size, Size, 1});
}
