#pragma once

#include "platform/objects/Component.h"
#include "profile/PortraitCover.h"

#include <string>
#include <vector>

class Renderer;
class Sprite;

// The guide's portrait, in place of the opponent's picture in the tutorial and the matches after it.
class TutorialProfileImage : public Component, public PortraitCover {
public:
    // Shows it if the guide is the opponent or `forceShow` is set; otherwise hides it.
    void ToggleActivation(bool forceShow) override;
    void HideNormalImage();
    // Does nothing if there is no such frame.
    void ShowImageFrame(int index);
    // Returns to the first frame after `duration` seconds.
    void ShowImageFrame(int index, float duration);
    Sequence SetImageFrameWithDelay(int index, float delay);
    Sequence PlayIdleAnimation();

protected:
    void OnStart() override;

private:
    Ref<Renderer> m_meshRenderer;
    Ref<Sprite> m_sprite;
    bool m_doNotHide = false; // it has been shown on purpose
    std::vector<std::string> m_spriteNameList;
    Ref<Renderer> m_normalProfileImage; // these may be missing
    Ref<Renderer> m_normalProfileFrame;
    PUBLISH(TutorialProfileImage, Component, m_meshRenderer, m_sprite, m_doNotHide, m_spriteNameList,
            m_normalProfileImage, m_normalProfileFrame)
};
