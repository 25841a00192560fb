/*
 * Builds the sprite's name from the base name and the app's language when the object starts. The
 * base name alone is never tried.
 */
#include "ui/toolbox/LocalisedSprite.h"

#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "ui/texts/LanguageSelection.h"

REGISTER_COMPONENT(LocalisedSprite)

void LocalisedSprite::OnStart()
{
    if (!m_sprite) m_sprite = GetComponent<Sprite>();
    const std::string name = m_originalSpriteName + std::string(NameOf(LanguageSelection::GetAppLanguage()));
    m_sprite->SetSprite(Sprite::Exists(name) ? name : m_originalSpriteName + "en");
}
