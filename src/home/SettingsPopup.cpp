#include "home/SettingsPopup.h"

#include "connector/QueueExecutor.h"
#include "platform/drawing/TextMesh.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(SettingsPopup)

void SettingsPopup::OnEnable()
{
    const auto player = UserMethods::Player();
    const auto* queue = Methods::QueueExecutor();
    m_versionLabel->SetText((player ? "UserID: " + std::to_string(player->userId) + " " : "") +
                            "Version: " + (queue ? queue->Version.value_or("") : ""));
}
