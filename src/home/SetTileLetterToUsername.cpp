/*
 * Turns the player's name into a single upper-case initial, for its own object's text once at
 * start and for other callers through `GetInitial`.
 */
#include "home/SetTileLetterToUsername.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(SetTileLetterToUsername)

std::string SetTileLetterToUsername::GetInitial()
{
    const auto player = UserMethods::Player();
    const std::string name = player ? player->GetUsernameTruncated() : "";
    return ToUpperCase(name.substr(0, NextCharacter(name, 0))); // one character, which may have several bytes
}

void SetTileLetterToUsername::OnStart()
{
    // Without a player the text stays as it was.
    if (UserMethods::Player()) GetComponent<TextMesh>()->SetText(GetInitial());
}
