/*
 * Fills a tile with a letter, its score and the tile back from the player's state, and plays its
 * reveal with a sound. During the clip, EnableEpicDustEffect() switches on an effect that a timer
 * ends after five seconds.
 */
#include "home/records/StatsBestWordTile.h"

#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "profile/TilebackLoader.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(StatsBestWordTile)

void StatsBestWordTile::Setup(int score, std::string_view letter)
{
    m_letterTextMesh->SetText(letter);
    m_scoreTextMesh->SetText(score < 1 ? "" : std::to_string(score));
    m_tileBackLoader->LoadTileBack(UserMethods::PlayerState().TileBackId);
}

void StatsBestWordTile::PlayReveal()
{
    m_animation->Play();
    Audio::Post("TILE_FLIP_RARE");
}

void StatsBestWordTile::EnableEpicDustEffect()
{
    constexpr float Duration = 5; // seconds

    m_epicDustEffect->SetActive(true);
    CallLater(Duration, [this] { m_epicDustEffect->SetActive(false); });
}
