#pragma once

#include "platform/objects/Component.h"

#include <memory>

class Renderer;
class Sprite;
class TextMesh;
struct TarnwickUser;

// Not built yet: a player's picture in the frame of their league.
class ProfileImage : public Component {
public:
    // `checkForUpdatedPicture`: also looks for a newer one than the device has.
    void SetProfileImage(const std::shared_ptr<TarnwickUser>& user, bool checkForUpdatedPicture);
    void Show();
    // Lets the banners at the frame slide away, if it has any.
    void AnimateOutBanner();

    Renderer* GetPicture() const { return m_meshRenderer.Get(); }
    Sprite* GetFrame() const { return m_frame.Get(); }

private:
    Ref<Renderer> m_meshRenderer;
    Ref<Sprite> m_frame;
    Ref<Sprite> m_frameCenterBanner;
    Ref<TextMesh> m_trophyCount; // may be missing
    PUBLISH(ProfileImage, Component, m_meshRenderer, m_frame, m_frameCenterBanner, m_trophyCount)
};
