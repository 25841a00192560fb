#pragma once

#include "match/popups/MatchPopup.h"

class ClickableItem;
class TextMesh;

// The settings of a running match, in which the player can resign. They close by themselves when the match ends.
class Settings : public MatchPopup {
public:
    void OnShowView();
    void ShowPopup(const EndState*) override { OnShowView(); }
    void HideOverlay(); // closes the settings
    void Resign();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<ClickableItem> m_uiItemOverlay; // the screen behind the panel
    Ref<ClickableItem> m_resignButton;
    Ref<TextMesh> m_resignTitle;
    bool m_visible = false;
    PUBLISH(Settings, MatchPopup, m_uiItemOverlay, m_resignButton, m_resignTitle)
};
