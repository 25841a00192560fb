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

// Whether each tile and card of a device shows what its record says, once the cards that were played are over: its
// letter and points, in its place, size, angle and colour.
class ShownAtRest {
public:
    // In the device's world, whenever it has moved on.
    void Look(const GameFlow& match, double time)
    {
        constexpr double Interval = 0.5;
        if (time < m_nextLook) return;
        m_nextLook = time + Interval;
        const double now = m_timeAwake += Interval; // nothing comes to rest while the device sleeps
        const bool hasEffects = LookAtEffects();
        if (hasEffects || BoosterExecutor::Of(match).IsBoosterExecuting()) m_lastAtWork = now;
        // Some only begin a motion that goes on without them.
        constexpr double LongestMotion = 6;
        const bool isOver = now > m_lastAtWork + LongestMotion;

        const auto look = [&](const Object& thing, const std::string& name, const std::string& wrong) {
            Seen& seen = m_seen[&thing];
            if (wrong != seen.wrong) seen = {wrong, now}; // what still moves is on its way
            if (isOver && !wrong.empty() && now > seen.since + 1.9) faults.insert(name + ":" + wrong);
        };
        // The others make room for a tile that is held over the hand, as often as it moves.
        std::set<const GamePlayer*> holding;
        match.GetTileBag().ForEachActiveTile([&](const ActiveLetterTile& tile) {
            if (tile.IsDragged()) holding.insert(&tile.GetOwner());
        });
        match.GetTileBag().ForEachActiveTile([&](const ActiveLetterTile& tile) {
            if (tile.IsInitialState() || (!tile.IsOnBoard() && holding.contains(&tile.GetOwner())))
                m_seen.erase(&tile);
            else
                look(tile, "tile " + std::to_string(tile.GetTile()->m_id), Describe(tile));
        });
        for (const GamePlayer* player : {&match.GetLocalPlayer(), &match.GetOpponentPlayer()}) {
            const BoosterCardManager& hand = BoosterCardManager::Of(*player);
            for (int i = 0; const Ref<BoosterCard>& card : hand.GetAllBoosterCards()) {
                const int index = i++;
                if (card->IsPickedUp())
                    m_seen.erase(card.Get());
                else
                    look(*card, "card " + card->GetExecutableBooster()->m_boosterName, Describe(*card, hand, index));
            }
        }
    }

    // What is wrong with one at rest.
    static std::string Describe(const ActiveLetterTile& tile)
    {
        std::ostringstream wrong;
        const Tile& record = *tile.GetTile();
        const SceneObject& turn = *tile.GetObject().Find("node/lift/shake/lean/level/turn");
        const TextMesh &letter = *turn.Find("face/letter")->GetComponent<TextMesh>(), &points = tile.GetScoreTextMesh();
        const std::string score = record.m_score < 0 ? "" : std::to_string(record.m_score);
        if (letter.GetText() != Letters::ToText(record.m_letter)) wrong << " letter " << letter.GetText();
        if (points.GetText() != score) wrong << " shows " << points.GetText() << " for " << score;
        Compare(wrong, "points", points.GetTransform(), {42, -26, -0.1f}, {0, 0, 0});
        Compare(wrong, "tile", tile.GetTransform(), {0, 0, 0}, {0, 0, 0});
        Compare(wrong, "node", tile.GetAnimationNode(), {0, 0, 0}, {0, 0, 0});
        const bool isGlowing = tile.GetAnimationNode().GetObject().GetComponentInChildren<BaseEffect>();
        if (!isGlowing && tile.GetTilebackgroundMesh().GetColor() != Color()) wrong << " tinted";
        return wrong.str();
    }
    static std::string Describe(const BoosterCard& card, const BoosterCardManager& hand, int index)
    {
        std::ostringstream wrong;
        if (!card.GetObject().IsActive()) wrong << " hidden";
        Compare(wrong, "card", card.GetTransform(), hand.PositionOfCard(index), hand.OrientationOfCard(index));
        if (card.IsFaceDown() != (card.IsLocalPlayer() == card.IsActivated())) wrong << " turned over";
        return wrong.str();
    }
    std::set<std::string> faults;

private:
    // Whether a card's are at work. One that never ended would hide all that is wrong from then on.
    bool LookAtEffects()
    {
        constexpr int LongestLife = 120; // looks
        std::map<const BaseEffect*, int> ages;
        for (const BaseEffect* effect : Scenes::FindComponents<BaseEffect>()) {
            if (!effect->executionState) continue;
            ages[effect] = m_effectAges[effect] + 1;
            if (ages[effect] > LongestLife) faults.insert("effect " + effect->GetObject().GetName() + ": never ends");
        }
        m_effectAges = std::move(ages);
        return !m_effectAges.empty();
    }

    static void Compare(std::ostream& wrong, const char* name, const Transform& shown, Vector3 place, Vector3 angles)
    {
        const Vector3 offset = shown.GetLocalPosition() - place, growth = shown.GetLocalScale() - Vector3(1);
        const float turned = 1 - std::abs(glm::dot(shown.GetLocalRotation(), FromEulerAngles(angles)));
        if (glm::length(offset) > 0.1f) wrong << " " << name << " off by " << offset.x << "," << offset.y;
        if (glm::length(growth) > 0.01f) wrong << " " << name << " size " << shown.GetLocalScale().x;
        if (turned > 0.0001f) wrong << " " << name << " leans";
    }

    struct Seen {
        std::string wrong;
        double since = 0;
    };
    std::map<const Object*, Seen> m_seen;
    std::map<const BaseEffect*, int> m_effectAges;
    double m_nextLook = 0;
    double m_timeAwake = 0;
    double m_lastAtWork = 0;
};
