/*
 * Writes the player's name and tag whenever the component is enabled, and puts the password or
 * login view on the navigation stack at a tap.
 */
#include "home/ProfileView.h"

#include "platform/drawing/TextMesh.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(ProfileView)

void ProfileView::OnStart()
{
    m_passwordButton->OnClick.Add(this, [this] { NavigationManager::Instance()->Push(*m_passwordView); });
    m_loginButton->OnClick.Add(this, [this] { NavigationManager::Instance()->Push(*m_loginView); });
}

void ProfileView::OnEnable()
{
    const auto player = UserMethods::Player();
    if (!player) return;
    m_name->SetText(player->GetUsernameTruncated());
    // Without a digit tag the text is emptied, so no earlier tag stays.
    m_tag->SetText(player->userNameDigitTag ? player->GetTag() : "");
}
