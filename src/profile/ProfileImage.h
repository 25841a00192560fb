#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class PortraitCover;
class Renderer;
class SceneObject;
class Sprite;
class TextMesh;
class Texture;
struct TarnwickUser;

// Shows a player's picture in the frame of their league, with the league's banners.
class ProfileImage : public Component {
public:
    // Shows the picture that the device has, and with `checkForUpdatedPicture` a newer one once the backend has sent
    // it.
    void SetProfileImage(const std::shared_ptr<TarnwickUser>& user, bool checkForUpdatedPicture = true);
    // Asks the backend only if the device doesn't have the picture.
    void SetProfileImageDontUpdateIfCached(const std::shared_ptr<TarnwickUser>& user);
    // Shows the player of this device like any other, with frame and banners.
    void SetProfileImageLocalUser();
    // Shows only the picture of this device's player, without asking the backend. Leaves frame and banners as they are.
    void SetLocalProfileImageOnly();
    // Shows the default picture, which belongs to no player.
    void SetDefaultImage();
    void SetImageFromTexture(const std::shared_ptr<const Texture>& texture);
    void SetRankingFrame(int32_t trophies);
    void SetTrophyText(std::string_view text);

    // Shows the picture with its frame or, if the guide is the opponent, the guide's face.
    void Show();
    void AnimateOutBanner();
    void HideBanner();

    Renderer* GetPicture() const { return m_meshRenderer.Get(); }
    Sprite* GetFrame() const { return m_frame.Get(); }

protected:
    void OnWake() override;
    void OnStart() override;

private:
    using Picture = std::shared_ptr<const Texture>;

    // Returns false if there is no user.
    bool SetLeague(const std::shared_ptr<TarnwickUser>& user);
    // Shows the picture that `find` returns, and later the picture that `find` passes to its callback.
    void SetPicture(const TarnwickUser& user,
                    const std::function<Picture(const std::string& url, std::function<void(const Picture&)>)>& find);
    void AnimateInBanner();

    bool m_forceLocalPlayer = false; // shows the player of this device from the start
    Ref<Renderer> m_meshRenderer;
    Ref<SceneObject> m_tutorialProfileImage; // has a `PortraitCover`; may be missing
    Ref<Sprite> m_frame;
    Ref<Sprite> m_frameCenterBanner; // all three banners may be missing
    Ref<Sprite> m_frameLeftBanner;
    Ref<Sprite> m_frameRightBanner;
    Ref<TextMesh> m_trophyCount; // may be missing
    bool m_smallFrame = true;
    bool m_forceChangeOpponentIfZero = true; // a user without trophies gets the frame of this device's player
    float m_bannerMoveYLength = -120;        // the height at which the middle banner rests
    std::string m_shownUrl;                  // of the picture that is shown or awaited; empty for a default one
    PUBLISH(ProfileImage, Component, m_forceLocalPlayer, m_meshRenderer, m_tutorialProfileImage, m_frame,
            m_frameCenterBanner, m_frameLeftBanner, m_frameRightBanner, m_trophyCount, m_smallFrame,
            m_forceChangeOpponentIfZero)
};
