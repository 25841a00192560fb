#pragma once

#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/effects/BaseEffect.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Scenes.h"
#include "words/Letters.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <utility>

// Checks that tiles and cards return to their resting state after boosters have animated them: that they show what
// their record says, at the right place, size, rotation and colour.
class RestingState {
public:
    // Adds to `faults` what stays wrong. To be called after each frame, in the device's world; `time` is in seconds.
    void Check(const GameFlow& match, double time)
    {
        constexpr double Interval = 0.5;
        if (time < m_nextCheck) return;
        m_nextCheck = time + Interval;
        const double now = m_timeAwake += Interval; // nothing comes to rest while the device sleeps
        const bool hasEffects = CheckEffects();
        if (hasEffects || BoosterExecutor::Of(match).IsBoosterExecuting()) m_lastEffect = now;
        // Some effects start a motion that goes on after them.
        constexpr double LongestMotion = 6;
        const bool areEffectsOver = now > m_lastEffect + LongestMotion;

        constexpr double MinDuration = 1.9; // seconds: a fault counts if four more checks find the same
        const auto check = [&](const Object& object, const std::string& name, const std::string& wrong) {
            Fault& last = m_lastFaults[&object];
            if (wrong != last.wrong) last = {wrong, now}; // the object still moves
            if (areEffectsOver && !wrong.empty() && now > last.since + MinDuration) faults.insert(name + ":" + wrong);
        };
        // While a player drags a tile over their hand, the tiles in it move to make room.
        std::set<const GamePlayer*> dragging;
        match.GetTileBag().ForEachActiveTile([&](const ActiveLetterTile& tile) {
            if (tile.IsDragged()) dragging.insert(&tile.GetOwner());
        });
        match.GetTileBag().ForEachActiveTile([&](const ActiveLetterTile& tile) {
            // A tile in its initial state is still on its way from the bag to a hand.
            if (tile.IsInitialState() || (!tile.IsOnBoard() && dragging.contains(&tile.GetOwner())))
                m_lastFaults.erase(&tile);
            else
                check(tile, "tile " + std::to_string(tile.GetTile()->m_id), FindFaults(tile));
        });
        for (const GamePlayer* player : {&match.GetLocalPlayer(), &match.GetOpponentPlayer()}) {
            const BoosterCardManager& hand = BoosterCardManager::Of(*player);
            for (int i = 0; const Ref<BoosterCard>& card : hand.GetAllBoosterCards()) {
                const int index = i++;
                if (card->IsPickedUp())
                    m_lastFaults.erase(card.Get());
                else
                    check(*card, "card " + card->GetExecutableBooster()->m_boosterName, FindFaults(*card, hand, index));
            }
        }
    }

    // Lists how a tile or card differs from its resting state. Returns "" if it doesn't.
    static std::string FindFaults(const ActiveLetterTile& tile)
    {
        std::ostringstream wrong;
        const Tile& record = *tile.GetTile();
        const SceneObject& node = *tile.GetObject().Find("node/lift/shake/lean/level/turn");
        const TextMesh &letter = *node.Find("face/letter")->GetComponent<TextMesh>(), &points = tile.GetScoreTextMesh();
        const std::string score = record.m_score < 0 ? "" : std::to_string(record.m_score);
        if (letter.GetText() != Letters::ToText(record.m_letter)) wrong << " letter " << letter.GetText();
        if (points.GetText() != score) wrong << " shows " << points.GetText() << " for " << score;
        constexpr Vector3 PlaceOfPoints(42, -26, -0.1f); // as in the tile's template
        Compare(wrong, "points", points.GetTransform(), PlaceOfPoints, {0, 0, 0});
        // The position is relative to the tile's square, or to its place in the hand.
        Compare(wrong, "tile", tile.GetTransform(), {0, 0, 0}, {0, 0, 0});
        Compare(wrong, "node", tile.GetAnimationNode(), {0, 0, 0}, {0, 0, 0});
        const bool isGlowing = tile.GetAnimationNode().GetObject().GetComponentInChildren<BaseEffect>();
        if (!isGlowing && tile.GetTilebackgroundMesh().GetColor() != Color()) wrong << " tinted";
        return wrong.str();
    }
    static std::string FindFaults(const BoosterCard& card, const BoosterCardManager& hand, int index)
    {
        std::ostringstream wrong;
        if (!card.GetObject().IsActive()) wrong << " hidden";
        Compare(wrong, "card", card.GetTransform(), hand.PositionOfCard(index), hand.OrientationOfCard(index));
        // Players see the faces of their own cards until they play them, and of the opponent's cards from then on.
        if (card.IsFaceDown() != (card.IsLocalPlayer() == card.IsActivated())) wrong << " turned over";
        return wrong.str();
    }
    std::set<std::string> faults;

private:
    // Returns whether effects of boosters are running. An effect that never ends is a fault of its own, since nothing
    // else is checked while it runs.
    bool CheckEffects()
    {
        constexpr int LongestLife = 120; // checks: a minute
        std::map<const BaseEffect*, int> ages;
        for (const BaseEffect* effect : Scenes::FindComponents<BaseEffect>()) {
            if (!effect->executionState) continue; // belongs to no running booster
            ages[effect] = m_effectAges[effect] + 1;
            if (ages[effect] > LongestLife) faults.insert("effect " + effect->GetObject().GetName() + ": never ends");
        }
        m_effectAges = std::move(ages);
        return !m_effectAges.empty();
    }

    // Describes in `wrong` how the transform differs from the position, the rotation in degrees, and the scale 1.
    static void Compare(std::ostream& wrong, const char* name, const Transform& shown, Vector3 position, Vector3 angles)
    {
        const Vector3 offset = shown.GetLocalPosition() - position, growth = shown.GetLocalScale() - Vector3(1);
        const float rotation = 1 - std::abs(glm::dot(shown.GetLocalRotation(), FromEulerAngles(angles)));
        if (glm::length(offset) > 0.1f) wrong << " " << name << " off by " << offset.x << "," << offset.y;
        if (glm::length(growth) > 0.01f) wrong << " " << name << " scaled to " << shown.GetLocalScale().x;
        if (rotation > 0.0001f) wrong << " " << name << " rotated";
    }

    struct Fault {
        std::string wrong;
        double since = 0;
    };
    std::map<const Object*, Fault> m_lastFaults;
    std::map<const BaseEffect*, int> m_effectAges;
    double m_nextCheck = 0;
    double m_timeAwake = 0;
    double m_lastEffect = 0;
};
