#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class ViewController;

// Puts a tinted shade behind the popup on top, if it asks for one, and closes that popup when the shade is tapped.
class ShadeController : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowShadeBehind(ViewController& popup);
    void HideOrMoveToNext(ViewController& popup);
    void HideShade();
    void MoveShadeBehind(const ViewController& popup);
    void OnShadeTapped();
    const ViewController* GetShadedPopup() const;

    float m_fadeDuration = 0.3f;
    Ref<SceneObject> m_shade;
    Ref<ClickableItem> m_shadeItem;
    bool m_isModalShowing = false;
    int m_tintRequests = 0; // open requests to `CameraEffects`, one for each popup with a shade
    PUBLISH(ShadeController, Component, m_fadeDuration, m_shade, m_shadeItem)
};
