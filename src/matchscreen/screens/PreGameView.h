#pragma once

#include "matchscreen/screens/RandomStringList.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "services/RtpHost.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Camera;
class ClickableItem;
class FullScreenBlur2;
class ParticleSystem;
class Renderer;
class SceneLoad;
class TextMesh;
class TilebackLoader;
class ViewController;

// Searches for an opponent, shows hints meanwhile, and leads into the match. The tutorial and the introductory matches
// need no search: their opponent is a bot on this device.
class PreGameView : public Component {
public:
    // Called once, when the player cancels or the search fails.
    std::function<void()> m_cancelledCallback;

    // Call these before the view is pushed.
    void SetGameMode(OstrelRTP::GameType mode) { m_gameMode = mode; }
    void SetUnlimitedEnergy(bool unlimited) { m_unlimitedEnergy = unlimited; }
    // Whether to play against a bot on this device, without a search.
    void SetRunLocally(bool locally) { m_runGameLocally = locally; }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    bool IsTournament() const { return m_gameMode == OstrelRTP::GameType::Tournament; }

    // ---- PreGameView.cpp: the screen ----

    void OnWillShow();
    void OnShow();
    void OnWillHide();
    void ResetTile();
    Sequence AnimateTile(float delay);
    Sequence AnimateDots();
    void AnimateTileOpponentFound();
    Sequence ShowBoardScene(float dimDelay, float loadAfterDimDelay);
    void ShowNextToolTip();
    void ShowToolTip(const std::string& text, float delay);
    void HideToolTip(float delay, bool showNext);
    void CancelButtonClicked();
    void LeaveView();
    void FadeOut();
    void CallCancelledCallback();

    // ---- PreGameViewMatching.cpp: the search ----

    void StartMatchMaking();
    std::vector<std::string> FillAndGetHand();
    void OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle);
    void OpponentFound(OstrelRTP::RtpLifeCycleHandler& lifeCycle);
    void HandleError(const OstrelRTP::RtpLifeCycleHandler& lifeCycle);
    void TrackStateError(const OstrelRTP::RtpLifeCycleHandler& lifeCycle) const;
    void AlertMessage(const std::string& title, const std::string& message);
    void ShowGenericServerError();
    void StopListening();

    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_cancelButton;
    Ref<ClickableItem> m_cancelItem;
    Ref<TextMesh> m_lookingForOpponentText;
    Ref<SceneObject> m_lookingForOpponent; // holds the text
    Ref<Transform> m_hintBox;
    Ref<TextMesh> m_hintText;
    std::shared_ptr<const RandomStringList> m_hintList;
    Ref<FullScreenBlur2> m_blurOverlay;
    Ref<Transform> m_tileSpinner;
    Ref<TextMesh> m_tileText;
    Ref<Renderer> m_tileRenderer;
    std::shared_ptr<const Material> m_tileLookingForOpponentMaterial;
    std::shared_ptr<const Material> m_tileOpponentFoundMaterial;
    Ref<ParticleSystem> m_tileFoundParticles;
    Ref<TilebackLoader> m_tilebackLoader;
    float m_toolTipDuration = 10; // seconds that a hint is shown
    bool m_runGameLocally = true; // see `SetRunLocally`

    OstrelRTP::GameType m_gameMode = OstrelRTP::GameType::Classic;
    bool m_unlimitedEnergy = false;         // the match costs no energy
    std::shared_ptr<SceneLoad> m_boardLoad; // kept for the next search if this one is cancelled
    bool m_tileAnimationRunning = false;
    Ref<Camera> m_mainCamera;    // the menus' camera, switched off while this view is open
    bool m_playerCancel = false; // set when the player cancels the search
    Quaternion m_initialTileRotation{1, 0, 0, 0};
    std::vector<std::string> selectedBoosters; // the hand that was sent with the search
    PUBLISH(PreGameView, Component, m_viewController, m_cancelButton, m_cancelItem, m_lookingForOpponentText,
            m_lookingForOpponent, m_hintBox, m_hintText, m_hintList, m_blurOverlay, m_tileSpinner, m_tileText,
            m_tileRenderer, m_tileLookingForOpponentMaterial, m_tileOpponentFoundMaterial, m_tileFoundParticles,
            m_tilebackLoader, m_toolTipDuration, m_runGameLocally)
};
