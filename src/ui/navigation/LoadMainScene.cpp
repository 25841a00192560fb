#include "ui/navigation/LoadMainScene.h"

#include "platform/objects/Scenes.h"

REGISTER_COMPONENT(LoadMainScene)

void LoadMainScene::LoadScene()
{
    if (!async) async = Scenes::LoadInBackground("Main", Scenes::HoldActivation);
}

// Also begins the loading, even if the switch to the menus isn't allowed yet.
void LoadMainScene::SetAllowSceneActivation(bool allow)
{
    LoadScene();
    if (allow) async->Activate();
}

bool LoadMainScene::IsSceneFinishedLoading() const { return async && async->IsLoaded(); }
