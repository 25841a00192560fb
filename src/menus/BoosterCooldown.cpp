/*
 * Switches the cooldown frame on and off and shows the text it is given; the caller does the
 * counting.
 */
#include "menus/BoosterCooldown.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(BoosterCooldown)

void BoosterCooldown::ShowCooldown() { m_frame->SetActive(true); }
void BoosterCooldown::HideCooldown() { m_frame->SetActive(false); }
void BoosterCooldown::SetText(std::string_view text) { m_cooldownText->SetText(text); }
