#pragma once

#include "platform/objects/Singleton.h"

#include <memory>
#include <string>
#include <vector>

class SceneLoad;
class TextMesh;
struct TarnwickUser;

// The first screen of the game. It loads the menus in the background, and opens them once their data has come and the
// player has accepted the terms of service.
class SplashScreen : public Singleton<SplashScreen> {
public:
    // Whether the menus have the backend's configuration and the player's documents.
    static bool CanOpenMenus();

    // Opens the menus, or the terms of service if they aren't accepted yet. Does nothing until `CanOpenMenus`.
    void OnGameConfigReceive();
    void OnLogin(TarnwickUser& user);
    void AddListener(); // to the configuration and the login
    void ShowTermsOfService();

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override { AnimateFakeShadow(); }

private:
    Sequence Start();
    void LoadMainScene();

    void SetStartLoadingText();
    void ShowLoadingText();
    Sequence ShowNextLoadingText();
    Sequence AnimateTile(float delay);
    Sequence AnimateTileLoadingText();
    void AnimateFakeShadow();

    Ref<TextMesh> m_loadingText;
    Ref<SceneObject> m_tileSpinner;
    Ref<SceneObject> m_tileShadow;
    Ref<TextMesh> m_tileText;
    std::vector<std::string> m_textKeys; // at least one
    int m_loadingTextIndex = -1;
    std::shared_ptr<SceneLoad> asyncLoadMainScene; // null until the loading has begun
    PUBLISH(SplashScreen, Singleton<SplashScreen>, m_loadingText, m_tileSpinner, m_tileShadow, m_tileText, m_textKeys)
};
