#include "matchscreen/screens/ResultWord.h"

#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(ResultWord)

namespace {

constexpr float Pitch = 99;
constexpr float Width = 7;   // tiles; longer words are smaller
constexpr float Turn = 3.4f; // degrees from tile to tile
constexpr float Sag = 7;     // of the arc, one tile from its middle
constexpr float FromTileToTile = 0.08f;
constexpr Vector3 DropHeight(0, 500, 0);

} // namespace

void ResultWord::OnStart()
{
    const std::string word = ToUpperCase(Text(m_key));
    const auto count = static_cast<float>(CountCharacters(word));
    GetTransform().SetLocalScale(std::min(1.0f, Width / count));
    float index = 0;
    for (size_t at = 0; at < word.size(); at = NextCharacter(word, at)) {
        SceneObject& tile = SceneObject::Instantiate(*m_tile, &GetObject());
        tile.GetComponentInChildren<TextMesh>(IncludeInactive)->SetText(word.substr(at, NextCharacter(word, at) - at));
        const float place = index - (count - 1) / 2;
        tile.GetTransform().SetLocalPosition({place * Pitch, 18 - Sag * place * place, -place * 0.01f});
        tile.GetTransform().SetLocalEulerAngles({0, 0, -Turn * place});
        StartSequence(DropIn(tile, m_delay + index * FromTileToTile));
        ++index;
    }
}

Sequence ResultWord::DropIn(Ref<SceneObject> tile, float delay)
{
    Transform& transform = tile->GetTransform();
    const Vector3 place = transform.GetLocalPosition();
    transform.SetLocalPosition(place + DropHeight);
    co_await MoveLocalTo(transform, place, 0.4f, Ease::OutCubic).SetDelay(delay);
    if (auto* bob = tile->GetComponentInChildren<ClipPlayer>()) bob->Play();
}
