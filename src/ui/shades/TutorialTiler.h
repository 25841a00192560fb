#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Singleton.h"

#include <string>
#include <string_view>
#include <vector>

class SlicedSprite;
class TextMesh;

// The guide of the menus: welcomes new players, and tells them what to do next while everything else is dark. Stays
// active; what it shows is its children.
class TutorialTiler : public Singleton<TutorialTiler> {
public:
    using Objects = std::vector<Ref<SceneObject>>;

    // While it leads the player through the menus, nothing else opens by itself.
    static bool IsRunningTutorial();
    void SetRunningTutorial(bool running) { m_isRunning = running; }
    // Raised when the tutorial has ended, or was broken off.
    Event<> OnTutorialFinished;

    bool IsSpeaking() const { return m_tiler->IsActive(); }

    // The welcome, with the language to choose. The text follows it.
    void ShowTiler(std::string_view key, Vector3 position);
    void ShowTilerWithoutDimmer(std::string_view message, Vector3 position);
    // These darken the menus, except for the objects and the guide, who is added to them. With `closeWithShade` a tap
    // beside them ends it, once `closableAfterTime` seconds have passed.
    void ShowTilerWithDimmer(Objects& objectsToDim, std::string_view message, bool closeWithShade, Vector3 position,
                             int closableAfterTime);
    void ShowDimmer(Objects& objectsToDim, bool closeWithShade, int closableAfterTime);

    void HideTiler();
    // Without `runColorizeEffect` the tint stays, for a caller that hands it on.
    void HideTilerWithDimmer(bool runColorizeEffect);
    void HideDimmer(bool runColorizeEffect);

    // Keeps all touches from the menus.
    void ShowBlocker() { m_blocker->SetActive(true); }
    void HideBlocker() { m_blocker->SetActive(false); }
    bool IsBlocking() const { return m_blocker->IsActiveSelf(); }
    void SetText(std::string_view text);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void ShowPanel(Vector3 position);

    Ref<TextMesh> m_text;
    Ref<SlicedSprite> m_speech; // the bubble around it
    Ref<SceneObject> m_tiler;   // the guide and the bubble
    Ref<SceneObject> m_blocker;
    Ref<SceneObject> m_background; // these belong to the welcome
    Ref<SceneObject> m_backgroundPattern;
    Ref<SceneObject> m_flare;
    Ref<SceneObject> m_languagePicker;
    float m_flareRotation = 0;
    bool m_isRunning = false;
    PUBLISH(TutorialTiler, Singleton<TutorialTiler>, m_text, m_speech, m_tiler, m_blocker, m_background,
            m_backgroundPattern, m_flare, m_languagePicker)
};
