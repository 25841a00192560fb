#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class TextMesh;
class ViewController;

// Shows the player's name, and leads to the views for their password and login. Their picture and tile back are shown
// by other components.
class ProfileView : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    Ref<TextMesh> m_name;
    Ref<TextMesh> m_tag; // the number behind the name
    Ref<ClickableItem> m_passwordButton;
    Ref<ClickableItem> m_loginButton;
    Ref<ViewController> m_passwordView;
    Ref<ViewController> m_loginView;
    PUBLISH(ProfileView, Component, m_name, m_tag, m_passwordButton, m_loginButton, m_passwordView, m_loginView)
};
