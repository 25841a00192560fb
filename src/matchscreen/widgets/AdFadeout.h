#pragma once

#include "platform/objects/Singleton.h"

class SlicedSprite;
class TextMesh;
class TilebackLoader;

// Covers the screen after a match, while an advertisement is shown and until the menus are open. Shows a spinning tile
// once the advertisement has closed.
class AdFadeout : public Singleton<AdFadeout> {
public:
    void ShowFadeout();
    // Called when the advertisement has ended, or can't be shown.
    void AdClosed();
    // Called when the menus are shown. The cover then fades out within seconds, even if the advertisement never reports
    // its end.
    void MainViewShown();
    // Whether the cover is shown, even if the advertisement has already ended.
    bool IsAdRunning() const { return m_adRunning; }

protected:
    void OnStart() override;

private:
    Sequence SpinTile();
    Sequence AnimateDots();
    Sequence FadeOutAfterAd();

    Ref<SlicedSprite> m_fadeoutSprite;
    Ref<TilebackLoader> m_tileBackLoader;
    Ref<SceneObject> m_tileSpinner;
    Ref<TextMesh> m_tileText;
    float fadeTime = 0.3f; // seconds

    bool m_adRunning = false; // see `IsAdRunning`
    bool m_adClosed = false;
    bool m_tileAnimationRunning = false;
    bool m_mainMenuShown = false;
    PUBLISH(AdFadeout, Singleton<AdFadeout>, m_fadeoutSprite, m_tileBackLoader, m_tileSpinner, m_tileText, fadeTime)
};
