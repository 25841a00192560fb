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

// A player's picture in the frame of their league, with its banners.
class ProfileImage : public Component {
public:
    // `checkForUpdatedPicture`: also looks for a newer one than the device has.
    void SetProfileImage(const std::shared_ptr<TarnwickUser>& user, bool checkForUpdatedPicture);
    // Asks the backend only for a picture that the device doesn't have.
    void SetProfileImageDontUpdateIfCached(const std::shared_ptr<TarnwickUser>& user);
    void SetProfileImageLocalUser();
    // The picture alone, and only if the device has it.
    void SetLocalProfileImageOnly();
    // Shows the default picture, which belongs to no player.
    void SetDefaultImage();
    void SetImageFromTexture(const std::shared_ptr<const Texture>& texture);
    void SetRankingFrame(int32_t trophies);
    void SetTrophyText(std::string_view text);

    // Shows the picture with its frame, and hides the guide's face unless it is due.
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

    bool SetLeague(const std::shared_ptr<TarnwickUser>& user);
    void SetPicture(const TarnwickUser& user,
                    const std::function<Picture(const std::string& url, std::function<void(const Picture&)>)>& find);
    void AnimateInBanner();

    bool m_forceLocalPlayer = false; // shows the player of this device by itself
    Ref<Renderer> m_meshRenderer;
    Ref<SceneObject> m_tutorialProfileImage; // has a `PortraitCover`; may be missing
    Ref<Sprite> m_frame;
    Ref<Sprite> m_frameCenterBanner; // these may be missing, all three
    Ref<Sprite> m_frameLeftBanner;
    Ref<Sprite> m_frameRightBanner;
    Ref<TextMesh> m_trophyCount; // may be missing
    bool m_smallFrame = true;
    bool m_forceChangeOpponentIfZero = true; // users without trophies are shown with the player's own
    float m_bannerMoveYLength = -120;        // where the middle banner rests
    std::string m_shownUrl;                  // a picture that comes late may be somebody else's by then
    PUBLISH(ProfileImage, Component, m_forceLocalPlayer, m_meshRenderer, m_tutorialProfileImage, m_frame,
            m_frameCenterBanner, m_frameLeftBanner, m_frameRightBanner, m_trophyCount, m_smallFrame,
            m_forceChangeOpponentIfZero)
};
