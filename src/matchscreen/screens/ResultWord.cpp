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

constexpr float TileDistance = 99;
constexpr float MostFullSizeTiles = 7;  // longer words are scaled down
constexpr float RotationPerTile = 3.4f; // degrees
constexpr float ArcTop = 18;            // the height of a tile in the middle of the word
constexpr float ArcDrop = 7;            // how much lower a neighbour of the middle tile lies
constexpr float DepthPerTile = 0.01f;   // each tile lies a little in front of the one to its left
constexpr float DelayPerTile = 0.08f;   // seconds
constexpr Vector3 DropHeight(0, 500, 0);

} // namespace

void ResultWord::OnStart()
{
    const std::string word = ToUpperCase(Text(m_key));
    const auto count = static_cast<float>(CountCharacters(word));
    GetTransform().SetLocalScale(std::min(1.0f, MostFullSizeTiles / count));
    float index = 0;
    for (size_t at = 0; at < word.size(); at = NextCharacter(word, at)) {
        SceneObject& tile = SceneObject::Instantiate(*m_tile, &GetObject());
        tile.GetComponentInChildren<TextMesh>(IncludeInactive)->SetText(word.substr(at, NextCharacter(word, at) - at));
        const float fromMiddle = index - (count - 1) / 2;
        tile.GetTransform().SetLocalPosition(
            {fromMiddle * TileDistance, ArcTop - ArcDrop * fromMiddle * fromMiddle, -fromMiddle * DepthPerTile});
        tile.GetTransform().SetLocalEulerAngles({0, 0, -RotationPerTile * fromMiddle});
        StartSequence(DropIn(tile, m_delay + index * DelayPerTile));
        ++index;
    }
}

Sequence ResultWord::DropIn(Ref<SceneObject> tile, float delay)
{
    Transform& transform = tile->GetTransform();
    const Vector3 target = transform.GetLocalPosition();
    transform.SetLocalPosition(target + DropHeight);
    co_await MoveLocalTo(transform, target, 0.4f, Ease::OutCubic).SetDelay(delay);
    if (auto* floating = tile->GetComponentInChildren<ClipPlayer>()) floating->Play();
}
