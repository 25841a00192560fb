#include "boosters/effects/TileLiftEffects.h"

#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(TileLiftEffect)
REGISTER_COMPONENT(TileGrowEffect)
REGISTER_COMPONENT(TileAscendEffect)
REGISTER_COMPONENT(TileSlamEffect)
REGISTER_COMPONENT(TileHooverAndSlamEffect)

namespace {

constexpr float LongestPause = 0.2f; // before a tile rises
const Vector3 Upright(0, 0, 0);

// Shows `score` on the tile instead of its own. A tile whose own score is negative shows none.
void ShowScore(const ActiveLetterTile& tile, int32_t score)
{
    if (tile.GetScore() >= 0) tile.GetScoreTextMesh().SetText(std::to_string(score));
}

// Returns the way on which the tile rises. Tiles in the other player's hand, at the upper edge of the screen, move down
// instead of up.
Vector3 Upwards(const ActiveLetterTile& tile, Vector3 way)
{
    const bool isAtUpperEdge = tile.IsInHand() && !tile.GetOwner().IsLocalPlayer();
    return {way.x, isAtUpperEdge ? -way.y : way.y, way.z};
}

// Returns the local position of the tile's animation node at which the tile is lifted by `offset` on the screen. Tiles
// also move a little apart as they come nearer.
Vector3 Above(const ActiveLetterTile& tile, Vector3 offset)
{
    offset = Upwards(tile, offset);
    const Transform& home = tile.GetTransform();
    const Vector3 position = home.GetPosition();
    return home.InverseTransformPoint(position + Vector3(0.05f * position.x, 0, 0) + offset);
}

} // namespace

void TileLiftEffect::OnStart()
{
    const bool isForAll = instanceType == EffectInstanceCount::One;
    for (const Ref<SceneObject>& target : targets) {
        const float pause = isForAll ? Random::Range(0.0f, LongestPause) : 0;
        if (auto* tile = target ? target->GetComponent<ActiveLetterTile>() : nullptr) {
            tile->ResetAnimationNode();
            Animate(*tile, /*pauseBefore=*/pause, /*pauseAbove=*/isForAll ? LongestPause - pause : 0);
        }
        if (!isForAll) break; // the other tiles have effects of their own
    }
    DestroyWithDelay(0); // the tiles' animations go on without this effect
}

void TileGrowEffect::Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove)
{
    Transform& node = tile.GetAnimationNode();
    const float height =
        tile.GetOwner().IsLocalPlayer() ? 30 * Random::Range(0.8f, 1.0f) : 70 * Random::Range(0.9f, 1.0f);
    const Vector3 rise = Upwards(tile, {0, height, -50});
    // The tile has its new score already. Show a third of it first, then two thirds, and at last all of it.
    ShowScore(tile, tile.GetScore() / 3);
    TweenSequence(node)
        .AppendInterval(pauseBefore)
        .Append(ShakePosition(node, /*duration=*/0.5f, /*strength=*/5).SetEase(Ease::InCubic))
        .AppendCallback([&tile] { ShowScore(tile, 2 * tile.GetScore() / 3); })
        .Append(ScaleTo(node, Vector3(1.1f, 1.5f, 1), 0.4f, Ease::OutElastic))
        .AppendInterval(0.2f)
        .AppendCallback([&tile] { tile.Refresh(); })
        .Append(ScaleTo(node, Vector3(2, 2, 1), 0.3f, Ease::OutElastic))
        .AppendCallback([&tile] { tile.EnableEpicDustEffect(); })
        .AppendInterval(pauseAbove)
        .Append(ScaleTo(node, 1, 0.5f, Ease::OutBounce))
        .Append(ShakePosition(node, /*duration=*/0.5f, /*strength=*/2).SetEase(Ease::InCubic));
    TweenSequence(node)
        .AppendInterval(pauseBefore + 0.5f)
        .Append(RotateLocalTo(node, Vector3(-20, 10, 0), 0.4f, Ease::OutElastic))
        .AppendInterval(0.2f)
        .Append(RotateLocalTo(node, Vector3(-10, 0, 0), 0.3f, Ease::OutElastic))
        .AppendInterval(pauseAbove)
        .Append(RotateLocalTo(node, Upright, 0.4f, Ease::OutCubic));
    TweenSequence(node)
        .AppendInterval(pauseBefore + 1)
        .Append(MoveLocalTo(node, rise, 0.4f, Ease::OutCubic))
        .AppendInterval(pauseAbove)
        .Append(MoveLocalTo(node, {0, 0, 0}, 0.5f, Ease::OutBounce));
}

void TileAscendEffect::Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove)
{
    Transform& node = tile.GetAnimationNode();
    const Vector3 rise = Upwards(tile, {0, 40 * Random::Range(0.8f, 1.0f), -50});
    const Vector3 big(1.4f, 1.4f, 1);
    if (m_particleEffect)
        SceneObject::Instantiate(*m_particleEffect, tile.GetTransform().GetPosition(), &tile.GetObject());
    // The tile has its new score already. Show a third of it first, then a half, three quarters, and all of it.
    ShowScore(tile, tile.GetScore() / 3);
    TweenSequence(node)
        .AppendInterval(pauseBefore)
        .Append(ShakePosition(node, /*duration=*/0.2f, /*strength=*/5).SetEase(Ease::InCubic))
        .AppendInterval(0.9f)
        .AppendCallback([&tile] { ShowScore(tile, 2 * tile.GetScore() / 4); })
        .AppendInterval(0.5f)
        .AppendCallback([&tile] { ShowScore(tile, 3 * tile.GetScore() / 4); })
        .AppendInterval(0.5f)
        .AppendCallback([&tile] { tile.Refresh(); });
    TweenSequence(node)
        .AppendInterval(pauseBefore + 0.2f)
        .Append(RotateLocalTo(node, Vector3(-10, 5, 0), 1, Ease::InOutSine))
        .Append(RotateLocalTo(node, Vector3(-10, -5, 0), 1, Ease::InOutSine))
        .Append(RotateLocalTo(node, Vector3(-10, 0, 0), 0.4f, Ease::InOutSine))
        .AppendInterval(pauseAbove + 0.1f)
        .Append(RotateLocalTo(node, Upright, 0.5f, Ease::OutCubic));
    TweenSequence(node)
        .AppendInterval(pauseBefore + 0.2f)
        .Append(MoveLocalTo(node, rise, 2, Ease::InOutSine))
        .AppendInterval(pauseAbove + 0.5f)
        .Append(MoveLocalTo(node, {0, 0, 0}, 0.5f, Ease::OutBounce));
    TweenSequence(node)
        .AppendInterval(pauseBefore + 0.2f)
        .Append(ScaleTo(node, big, 2, Ease::InOutSine))
        .Append(ScaleTo(node, big * 0.95f, 0.4f, Ease::InOutSine))
        .AppendInterval(pauseAbove + 0.1f)
        .Append(ScaleTo(node, 1, 0.5f, Ease::OutBounce));
}

void TileSlamEffect::Animate(ActiveLetterTile& tile, float pauseBefore, float pauseAbove)
{
    Transform& node = tile.GetAnimationNode();
    const Vector3 above = Above(tile, {0, 110 * Random::Range(0.8f, 1.0f), -100});
    TweenSequence(node)
        .AppendInterval(pauseBefore)
        .Append(MoveLocalTo(node, above, 0.8f, Ease::OutCubic))
        .Join(ScaleTo(node, 1.2f, 0.8f, Ease::OutCubic))
        .AppendInterval(pauseAbove)
        .Append(MoveLocalTo(node, {0, 0, 0}, 0.5f, Ease::OutBounce))
        .Join(ScaleTo(node, 1, 0.5f, Ease::OutBounce))
        .AppendCallback([&tile] { tile.Refresh(); }); // shows the new score
}

// Ignores the pauses: the booster's definition sets all times.
void TileHooverAndSlamEffect::Animate(ActiveLetterTile& tile, float, float)
{
    Transform& node = tile.GetAnimationNode();
    TweenSequence(node)
        .Append(MoveLocalTo(node, Above(tile, m_hooverOffset), m_liftDuration, Ease::OutCubic))
        .Join(ScaleTo(node, m_hooverScale, m_liftDuration, Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(MoveLocalAlong(node, {Above(tile, m_hooverMidOffset), {0, 0, 0}}, m_slamDuration, Ease::OutBounce,
                               PathKind::Straight))
        .Join(ScaleTo(node, 1, m_slamDuration, Ease::OutBounce))
        .AppendCallback([&tile] { tile.Refresh(); }); // shows the new score
    if (!m_applyHooverRotation || tile.GetOwner().IsLocalPlayer()) return;
    TweenSequence(node)
        .Append(RotateLocalTo(node, m_hooverRotation, m_liftDuration, Ease::OutCubic))
        .AppendInterval(m_hooverDuration)
        .Append(RotateLocalTo(node, Upright, m_slamDuration / 2, Ease::InOutSine));
}
