#pragma once

#include "platform/drawing/Camera.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Touch.h"
#include "tests/support/MatchOfTest.h"

#include <algorithm>

// A match in the player's turn, whose tiles a finger can drag.
struct TilesOfTest {
    TilesOfTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
        // As when a match begins.
        match.board.SetupBonusSquares();
        match.board.OnBoardChanged.Add(&match.player, &LocalGamePlayer::UpdatePendingScore);
        match.player.SetTurnStart(/*turn=*/0);
    }

    static Vector2 PositionOf(const Component& component) { return Vector2(component.GetTransform().GetPosition()); }
    static bool IsHighlighted(const BoardSquare& square) { return square.GetObject().Find("highlight")->IsActive(); }

    void Press(const Component& component)
    {
        finger = PositionOf(component);
        Touch::Press(finger.x, finger.y);
        match.world.Step();
    }
    // Moves the finger in a straight line, a bit in each frame.
    void MoveTo(Vector2 target, float seconds = 0.2f)
    {
        const Vector2 from = finger;
        const int steps = std::max(1, static_cast<int>(seconds * 60));
        for (int i = 1; i <= steps; ++i) {
            finger = from + (target - from) * (static_cast<float>(i) / static_cast<float>(steps));
            Touch::Move(finger.x, finger.y);
            match.world.Step();
        }
    }
    void Release()
    {
        Touch::Release();
        match.world.Step();
    }

    ActiveLetterTile& DealToOpponent(char16_t letter)
    {
        constexpr int NoId = -1, NoOwner = 0; // the bag sets id and owner
        ActiveLetterTile& tile =
            match.bag.InstantiateNewTile(match.opponent, std::make_shared<Tile>(letter, /*score=*/1, NoId, NoOwner));
        match.opponent.GetPlayerHand().AddToHand(tile);
        return tile;
    }

    MatchOfTest match{{"LANTERN", "REED"}}; // the only valid words
    Vector2 finger{0, 0};                   // its position
};
