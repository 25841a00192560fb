/*
 * Puts a player's picture, league frame, trophy count and banners on screen. Setting a user first
 * updates frame and banners from the trophies, then looks up the picture, which may come in two
 * steps: at once from the cache and later through a callback. `m_shownUrl` ties these steps
 * together: it holds the URL wanted last, and a late arrival for another URL is dropped. Updating
 * the frame also starts the banners' slide in, while sliding out ends by hiding them.
 */
#include "profile/ProfileImage.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/drawing/Texture.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "profile/PortraitCover.h"
#include "profile/RankingController.h"
#include "profile/RemoteImageCache.h"
#include "services/player/UserMethods.h"
#include "services/settings/RankingConfigMethods.h"

REGISTER_COMPONENT(ProfileImage)

namespace {

constexpr float BannerTime = 0.25f; // seconds for which a banner moves in or out

} // namespace

void ProfileImage::OnWake()
{
    // The banner's position at wake is where it rests after sliding in. It has to be read before
    // the first slide, which moves the banner away.
    if (m_frameCenterBanner) m_bannerMoveYLength = m_frameCenterBanner->GetTransform().GetLocalPosition().y;
}

void ProfileImage::OnStart()
{
    if (m_forceLocalPlayer) SetProfileImageLocalUser();
}

void ProfileImage::SetProfileImage(const std::shared_ptr<TarnwickUser>& user, bool checkForUpdatedPicture)
{
    if (!SetLeague(user)) return;
    SetPicture(*user, [&](const std::string& url, auto callback) {
        return RemoteImageCache::Instance()->GetImage(url, std::move(callback), checkForUpdatedPicture);
    });
}

void ProfileImage::SetProfileImageDontUpdateIfCached(const std::shared_ptr<TarnwickUser>& user)
{
    if (!SetLeague(user)) return;
    SetPicture(*user, [](const std::string& url, auto callback) {
        return RemoteImageCache::Instance()->GetImageCheckUpdatesIfNoCache(url, std::move(callback));
    });
}

void ProfileImage::SetProfileImageLocalUser()
{
    const auto player = UserMethods::Player();
    // A player without a name counts as absent, and picture, frame and banners stay as they are.
    if (player && !player->username.value_or("").empty()) SetProfileImage(player);
}

void ProfileImage::SetLocalProfileImageOnly()
{
    if (const auto player = UserMethods::Player())
        SetPicture(*player, [](const std::string& url, const auto&) {
            // No receiver is passed on, so a picture that isn't returned right here won't follow
            // later.
            return RemoteImageCache::Instance()->GetImage(url, nullptr, /*checkForUpdatedPicture=*/false);
        });
}

// ---- the picture ----

// Shows the picture that `find` returns, and later the picture that `find` passes to its callback. If `find` returns
// none, a previous picture of the same player stays. Otherwise the player gets a face of the village, one of the game's
// own pictures.
void ProfileImage::SetPicture(
    const TarnwickUser& user,
    const std::function<Picture(const std::string& url, std::function<void(const Picture&)>)>& find)
{
    RemoteImageCache* cache = RemoteImageCache::Instance();
    if (!cache) return;
    const bool hasUploadedPicture = user.avatarId2 == 1;
    // The new URL is stored before the search, so callbacks of earlier searches no longer match.
    // It is empty for a player without an uploaded picture, which turns away their late arrivals
    // too.
    const std::string previousUrl =
        std::exchange(m_shownUrl, hasUploadedPicture ? user.applicationAvatarUrl.value_or("") : std::string());
    Picture picture;
    if (!m_shownUrl.empty())
        picture = find(m_shownUrl, WhileAlive(this, [this, url = m_shownUrl](const Picture& received) {
                           // Rows of lists may show another player by now.
                           if (url == m_shownUrl) SetImageFromTexture(received);
                       }));
    // Going from URL A to B while B isn't at hand shows a village face until B arrives, so that
    // A's player isn't shown for B's. Asking for A again leaves `picture` null, and
    // `SetImageFromTexture` then keeps what is there.
    if (!picture && (m_shownUrl.empty() || m_shownUrl != previousUrl)) picture = cache->GetVillageImage(user.userId);
    SetImageFromTexture(picture);
}

void ProfileImage::SetDefaultImage()
{
    // Without this, a picture still awaited would match its URL and replace the default one.
    m_shownUrl.clear();
    if (const RemoteImageCache* cache = RemoteImageCache::Instance()) SetImageFromTexture(cache->GetDefaultImage());
}

void ProfileImage::SetImageFromTexture(const Picture& texture)
{
    if (m_meshRenderer && texture && texture->GetWidth() > 0 && texture->GetHeight() > 0)
        m_meshRenderer->GetMaterial().SetMainTexture(texture);
}

void ProfileImage::Show()
{
    m_meshRenderer->SetEnabled(true);
    m_frame->SetEnabled(true);
    // With `forceShow` off, the cover goes by its own condition, so this call may hide it as well.
    if (m_tutorialProfileImage)
        m_tutorialProfileImage->GetComponent<PortraitCover>()->ToggleActivation(/*forceShow=*/false);
}

// ---- the league ----

bool ProfileImage::SetLeague(const std::shared_ptr<TarnwickUser>& user)
{
    if (!user) return false;
    const int32_t trophies = user->GetPublicReadWriteUserState().trophies;
    // If the user has 0 trophies and this device's player 1200, both the frame and the number
    // shown are those for 1200.
    const bool useOwnTrophies = trophies == 0 && m_forceChangeOpponentIfZero;
    SetRankingFrame(useOwnTrophies ? UserMethods::PublicPlayerState().trophies : trophies);
    return true;
}

void ProfileImage::SetRankingFrame(int32_t trophies)
{
    const RankingController* leagues = RankingController::Instance();
    if (!leagues) return;
    // Hidden rankings give everyone the lowest frame. The trophy text isn't touched on this path,
    // and no banner slides in.
    if (RankingConfigMethods::RankingHidden()) {
        constexpr int LowestLeague = 0;
        m_frame->SetSprite(leagues->GetRankingFrameName(LowestLeague, m_smallFrame));
        return HideBanner();
    }
    const int league = RankingConfigMethods::GetRankingForTrophyCount(trophies).leagueId;
    m_frame->SetSprite(leagues->GetRankingFrameName(league, m_smallFrame));
    // The middle banner stands for all three: if it is set, the side banners must be set too.
    if (m_frameCenterBanner) {
        const auto show = [](Sprite& banner, const std::string& name) {
            banner.GetObject().SetActive(!name.empty());
            if (!name.empty()) banner.SetSprite(name);
        };
        // Below one trophy the middle banner is hidden even if the league has a name for it. An
        // empty name hides a side banner in the same way.
        show(*m_frameCenterBanner, trophies < 1 ? "" : leagues->GetFrameBanner1Name(league));
        show(*m_frameLeftBanner, leagues->GetFrameBanner2Name(league));
        show(*m_frameRightBanner, leagues->GetFrameBanner2Name(league));
    }
    SetTrophyText(std::to_string(trophies));
    AnimateInBanner();
}

void ProfileImage::SetTrophyText(std::string_view text)
{
    if (m_trophyCount) m_trophyCount->SetText(text);
}

void ProfileImage::AnimateInBanner()
{
    if (!m_frameCenterBanner) return;
    const auto slideIn = [](Sprite& banner, Vector3 from, float height, float delay) {
        // A slide from an earlier call may still be waiting or running, and two would then move
        // the same banner.
        KillTweens(banner.GetTransform());
        banner.GetTransform().SetLocalPosition(from);
        MoveLocalTo(banner.GetTransform(), Axis::Y, height, BannerTime, Ease::OutBack).SetDelay(delay);
    };
    constexpr float SideHeight = 10, SideDelay = 1.7f;
    // The middle banner moves from 1.5 to 1.75 seconds, the side ones from 1.7 to 1.95, dropping
    // from 70 to 10.
    slideIn(*m_frameCenterBanner, {0, -40, 0}, m_bannerMoveYLength, /*delay=*/1.5f);
    slideIn(*m_frameLeftBanner, {-90, 70, 0}, SideHeight, SideDelay);
    slideIn(*m_frameRightBanner, {90, 70, 0}, SideHeight, SideDelay);
}

void ProfileImage::AnimateOutBanner()
{
    if (!m_frameCenterBanner) return;
    // Only the middle banner moves. The side banners stay in place until it arrives, then all
    // three are hidden together.
    MoveLocalTo(m_frameCenterBanner->GetTransform(), Axis::Y, 0, BannerTime, Ease::InBack)
        .OnComplete(this, &ProfileImage::HideBanner);
}

void ProfileImage::HideBanner()
{
    for (const Ref<Sprite>& banner : {m_frameCenterBanner, m_frameLeftBanner, m_frameRightBanner})
        if (banner) banner->GetObject().SetActive(false);
}
