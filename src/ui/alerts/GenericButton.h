/*
 * Declares a button that turns a click on its item into an event with the alert action it was set
 * up with.
 */
#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "ui/alerts/Alert.h"

class ClickableItem;

// A button of the alert.
class GenericButton : public Component {
public:
    Event<const Alert::AlertAction&> OnClickButton;

    void SetUp(const Alert::AlertAction& action, float width);

protected:
    void OnStart() override;

private:
    void Click();

    Ref<ClickableItem> m_uiItem;
    Ref<TextMesh> m_title;
    Ref<SlicedSprite> m_background;
    Ref<SlicedSprite> m_backgroundDown; // while the button is pressed
    // Until `SetUp` replaces it, a click reports the default action: `Close` with the type `None`.
    Alert::AlertAction m_action;
    PUBLISH(GenericButton, Component, m_uiItem, m_title, m_background, m_backgroundDown)
};
