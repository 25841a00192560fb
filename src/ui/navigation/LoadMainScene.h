#pragma once

#include "platform/objects/Component.h"

#include <memory>

class SceneLoad;

// Loads the menus in the background, and switches to them once that is allowed.
class LoadMainScene : public Component {
public:
    void LoadScene();
    void SetAllowSceneActivation(bool allow); // also begins the loading, in any case
    bool IsSceneFinishedLoading() const;

private:
    std::shared_ptr<SceneLoad> async; // null until the loading begins
    PUBLISH(LoadMainScene, Component)
};
