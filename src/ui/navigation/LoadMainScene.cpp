#include "ui/navigation/LoadMainScene.h"

#include "platform/objects/Scenes.h"

REGISTER_COMPONENT(LoadMainScene)

void LoadMainScene::LoadScene()
{
    constexpr bool HoldActivation = true;

    if (!async) async = Scenes::LoadInBackground("Main", HoldActivation);
}

void LoadMainScene::SetAllowSceneActivation(bool allow)
{
    LoadScene();
    if (allow) async->Activate();
}

bool LoadMainScene::IsSceneFinishedLoading() const { return async && async->IsLoaded(); }
