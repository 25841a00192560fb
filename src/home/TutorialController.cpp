#include "home/TutorialController.h"

#include "home/MainView.h"
#include "platform/log/Debug.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Transform.h"
#include "services/KestrinUtils.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/shades/TutorialTiler.h"

REGISTER_COMPONENT(TutorialController)

void TutorialController::OnStart()
{
    if (UserMethods::LoggedIn()) {
        if (!KestrinUtils::IsAutoPlayOn()) SelectFirstHandAndWelcome();
        return;
    }
    // The login is still running. The settings are the first that it reads.
    GameConfigMethods::OnGameConfigReceive().Add(this, &TutorialController::OnGameConfigReceive);
}

void TutorialController::OnGameConfigReceive()
{
    GameConfigMethods::OnGameConfigReceive().Remove(this, &TutorialController::OnGameConfigReceive);
    Debug::Log("Show tiler");
    SelectFirstHandAndWelcome();
}

void TutorialController::SelectFirstHandAndWelcome()
{
    if (!CommonHelper::IsTutorial()) return;
    std::vector<std::string> cards;
    for (const auto& booster : BoosterLoader::Instance()->GetStartBoosters())
        cards.push_back(booster->boosterInternalName);
    UserMethods::SetBoosters(cards); // the hand for the next match
    m_tiler->ShowTiler("tutorial.main_menu", m_tilerPosition);
    m_homePage = Scenes::FindComponent<MainView>(IncludeInactive)->GetTransform();
}

// Moves the guide together with the home page when the player changes the page.
void TutorialController::OnLateUpdate()
{
    if (!m_homePage) return; // the guide hasn't welcomed the player
    Transform& guide = m_tiler->GetTransform();
    const Vector3 position = guide.GetPosition();
    guide.SetPosition({m_homePage->GetPosition().x, position.y, position.z});
}
