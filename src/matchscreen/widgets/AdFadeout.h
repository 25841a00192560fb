#pragma once

#include "platform/objects/Singleton.h"

class SlicedSprite;
class TextMesh;
class TilebackLoader;

// Covers the screen on the way from a match over an advertisement to the menus, and shows a turning tile once the
// advertisement has closed.
class AdFadeout : public Singleton<AdFadeout> {
public:
    void ShowFadeout();
    // The advertisement has ended, or there is none.
    void AdClosed();
    // The menus have begun: the cover leaves, soon, whatever the advertisement says.
    void MainViewShown();
    // Until the cover has left.
    bool IsAdRunning() const { return m_adRunning; }

protected:
    void OnStart() override;

private:
    Sequence TurnTile();
    Sequence CountDots();
    Sequence Leave();

    Ref<SlicedSprite> m_fadeoutSprite;
    Ref<TilebackLoader> m_tileBackLoader;
    Ref<SceneObject> m_tileSpinner;
    Ref<TextMesh> m_tileText;
    float fadeTime = 0.3f;

    bool m_adRunning = false;
    bool m_adClosed = false;
    bool m_tileAnimationRunning = false;
    bool m_mainMenuShown = false;
    PUBLISH(AdFadeout, Singleton<AdFadeout>, m_fadeoutSprite, m_tileBackLoader, m_tileSpinner, m_tileText, fadeTime)
};
