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

// The guide of the menus: welcomes new players, and tells them what to do next while everything else is dark. This
// object is always active; only its children are shown and hidden.
class TutorialTiler : public Singleton<TutorialTiler> {
public:
    using Objects = std::vector<Ref<SceneObject>>;

    // True while the guide leads the player through the menus. Nothing else may open by itself then.
    static bool IsRunningTutorial();
    void SetRunningTutorial(bool running) { m_isRunning = running; }
    // Raised when the tutorial has ended or was cancelled.
    Event<> OnTutorialFinished;

    bool IsSpeaking() const { return m_tiler->IsActive(); }

    // Shows the welcome, where the player can choose the language. `key` names the text, which follows the language.
    void ShowTiler(std::string_view key, Vector3 position);
    void ShowTilerWithoutDimmer(std::string_view message, Vector3 position);
    // These two functions darken the screen. Despite its name, `objectsToDim` lists what stays bright; the guide is
    // added to the list. With `closeWithShade`, a tap on the dark part hides the guide, but only after
    // `closableAfterTime` seconds.
    void ShowTilerWithDimmer(Objects& objectsToDim, std::string_view message, bool closeWithShade, Vector3 position,
                             int closableAfterTime);
    void ShowDimmer(Objects& objectsToDim, bool closeWithShade, int closableAfterTime);

    void HideTiler();
    // Without `runColorizeEffect` the tint stays, and the caller has to remove it.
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
    Ref<SlicedSprite> m_speech; // the bubble around the text
    Ref<SceneObject> m_tiler;   // the guide and the bubble
    Ref<SceneObject> m_blocker;
    Ref<SceneObject> m_background; // this and the next three are for the welcome only
    Ref<SceneObject> m_backgroundPattern;
    Ref<SceneObject> m_flare;
    Ref<SceneObject> m_languagePicker;
    float m_flareRotation = 0;
    bool m_isRunning = false;
    PUBLISH(TutorialTiler, Singleton<TutorialTiler>, m_text, m_speech, m_tiler, m_blocker, m_background,
            m_backgroundPattern, m_flare, m_languagePicker)
};
