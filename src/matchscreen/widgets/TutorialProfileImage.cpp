/*
 * Decides whether the guide's portrait takes the place of the opponent's picture, and changes the
 * guide's face. `OnStart` makes the decision by itself, while `ToggleActivation` can force the
 * guide to appear and leaves `m_doNotHide` set for good. The face changes all end in
 * `ShowImageFrame(int)`, which checks the index.
 */
#include "matchscreen/widgets/TutorialProfileImage.h"

#include "match/flow/GameFlow.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Random.h"
#include "services/player/CommonHelper.h"

REGISTER_COMPONENT(TutorialProfileImage)

namespace {

bool IsGuideTheOpponent()
{
    // Comes first because the tutorial counts even when there is no match object.
    if (CommonHelper::IsTutorial()) return true;
    const GameFlow* match = GameFlow::Instance();
    return match && match->IsGameAgainstAI() && CommonHelper::IntroMatchCount() > 0; // some are left to play
}

} // namespace

void TutorialProfileImage::OnStart()
{
    if (IsGuideTheOpponent())
        HideNormalImage();
    else if (!m_doNotHide)
        GetObject().SetActive(false);
}

void TutorialProfileImage::ToggleActivation(bool forceShow)
{
    if (!forceShow && !IsGuideTheOpponent()) {
        GetObject().SetActive(false);
        return;
    }
    m_doNotHide = true; // otherwise `OnStart`, which may still follow, would hide the guide again
    GetObject().SetActive(true);
    // The renderer has an enabled flag of its own, apart from the active state of the object.
    m_meshRenderer->SetEnabled(true);
    HideNormalImage();
}

void TutorialProfileImage::HideNormalImage()
{
    // Picture and frame go together: if either is missing, the other stays visible.
    if (!m_normalProfileImage || !m_normalProfileFrame) return;
    m_normalProfileImage->SetEnabled(false);
    m_normalProfileFrame->SetEnabled(false);
}

void TutorialProfileImage::ShowImageFrame(int index)
{
    if (index >= 0 && index < std::ssize(m_spriteNameList))
        m_sprite->SetSprite(m_spriteNameList[static_cast<size_t>(index)]);
}

void TutorialProfileImage::ShowImageFrame(int index, float duration)
{
    // Checked here as well, so that a wrong index neither hides the opponent's picture nor starts
    // the way back to the first face.
    if (index < 0 || index >= std::ssize(m_spriteNameList)) return;
    HideNormalImage();
    ShowImageFrame(index);
    StartSequence(SetImageFrameWithDelay(/*index=*/0, duration)); // back to the first picture
}

Sequence TutorialProfileImage::SetImageFrameWithDelay(int index, float delay)
{
    co_await Seconds(delay);
    ShowImageFrame(index);
}

Sequence TutorialProfileImage::PlayIdleAnimation()
{
    // Never ends by itself; whoever starts the sequence has to stop it.
    while (true) {
        co_await Seconds(Random::Range(1.0f, 3.0f));
        ShowImageFrame(Random::Range(0, static_cast<int32_t>(m_spriteNameList.size())));
    }
}
