#include "profile/ProfileImage.h"

#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "services/player/TarnwickUser.h"

#include <string>

REGISTER_COMPONENT(ProfileImage)

void ProfileImage::SetProfileImage(const std::shared_ptr<TarnwickUser>& user, bool checkForUpdatedPicture)
{
    if (user && m_trophyCount) m_trophyCount->SetText(std::to_string(user->GetPublicReadWriteUserState().trophies));
}

void ProfileImage::Show()
{
    m_meshRenderer->SetEnabled(true);
    m_frame->SetEnabled(true);
}

void ProfileImage::AnimateOutBanner()
{
    if (!m_frameCenterBanner) return;
    MoveLocalTo(m_frameCenterBanner->GetTransform(), Axis::Y, 0, 0.25f, Ease::InBack).OnComplete(this, [this] {
        m_frameCenterBanner->GetObject().SetActive(false);
    });
}
