#pragma once

#include "platform/objects/Component.h"

#include <string_view>

class ClickableItem;
class TextMesh;

// Marks a button as new until it is clicked for the first time.
class FirstVisitBadge : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    // The preference that is set by the first click.
    virtual std::string_view SeenKey() const { return ""; }
    // Whether the button has something new to offer yet.
    virtual bool IsDue() const { return false; }
    void OnClick();

    Ref<SceneObject> m_badge;
    Ref<TextMesh> m_label;
    Ref<ClickableItem> m_buttonClicked; // the marked button
    bool visible = false;               // the badge is shown
    PUBLISH(FirstVisitBadge, Component, m_badge, m_label, m_buttonClicked)
};
