#pragma once

#include "menus/PageHolder.h"
#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class PlayButtonDoors;
class PreGameView;
class ProfileImage;
class SpriteAlignToText;
class TextMesh;
class ViewController;
struct TarnwickUser;

// The home page: who the player is, and the button that leads into a match.
class MainView : public Component, public PageHolder {
public:
    bool IsLookingForOpponent() const;
    bool IsHeld() const override { return IsLookingForOpponent(); }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnPlayClicked();
    void StartMatch();
    void OnLogin(TarnwickUser& user);
    void ShowPlayer(bool withPicture);

    Ref<PlayButtonDoors> m_playButton;
    Ref<ClickableItem> m_settingsButton;
    Ref<TextMesh> m_name;
    Ref<TextMesh> m_levelText;
    Ref<SpriteAlignToText> m_alignLevel; // may be missing
    Ref<ProfileImage> m_profileImage;
    Ref<ViewController> m_preGameView;
    Ref<ViewController> m_settingsView;
    std::string m_nameTagColorCode = "^C6EC2D2FF";
    PUBLISH(MainView, Component, m_playButton, m_settingsButton, m_name, m_levelText, m_alignLevel, m_profileImage,
            m_preGameView, m_settingsView, m_nameTagColorCode)
};
