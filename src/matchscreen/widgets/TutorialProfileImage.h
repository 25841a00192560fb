#pragma once

#include "platform/objects/Component.h"
#include "profile/PortraitCover.h"

#include <string>
#include <vector>

class Renderer;
class Sprite;

// The guide's portrait. Replaces the opponent's picture in the tutorial and in the introductory matches after it.
class TutorialProfileImage : public Component, public PortraitCover {
public:
    // Shows the guide if they are the opponent or `forceShow` is set, and hides them otherwise.
    void ToggleActivation(bool forceShow) override;
    void HideNormalImage();
    // Shows a picture of `m_spriteNameList`. Does nothing if there is none with this index.
    void ShowImageFrame(int index);
    // Shows the picture for `duration` seconds, and then the first one again.
    void ShowImageFrame(int index, float duration);
    Sequence SetImageFrameWithDelay(int index, float delay);
    Sequence PlayIdleAnimation();

protected:
    void OnStart() override;

private:
    Ref<Renderer> m_meshRenderer;              // shows the portrait
    Ref<Sprite> m_sprite;                      // changes its face
    bool m_doNotHide = false;                  // stays visible even if the guide isn't the opponent
    std::vector<std::string> m_spriteNameList; // the guide's faces
    Ref<Renderer> m_normalProfileImage;        // the opponent's picture; may be missing
    Ref<Renderer> m_normalProfileFrame;        // may be missing
    PUBLISH(TutorialProfileImage, Component, m_meshRenderer, m_sprite, m_doNotHide, m_spriteNameList,
            m_normalProfileImage, m_normalProfileFrame)
};
