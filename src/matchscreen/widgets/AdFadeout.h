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
    // Called when the menus are shown. The cover then leaves within seconds, even if the advertisement never reports
    // its end.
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
