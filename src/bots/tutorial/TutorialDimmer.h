#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <string_view>
#include <vector>

class ActiveLetterTile;
class BoosterCard;
class Sprite;
struct LocalicedTilePlacement;

// Darkens the match except for what the tutorial points at. What is lit stays lit until all of it is released together.
// The opponent's portrait and words are always lit, too.
//
// After `duration` seconds everything is released, including what has been lit since; 0 keeps it lit.
class TutorialDimmer : public Component {
public:
    // Also lights the tiles that the player can lay there. An animated finger shows how to take back tiles that are in
    // the way.
    void DimGhostLetters(float duration);
    void DimSubmitButton();
    // A finger shows how the card is played, until it has been.
    void DimPlayerBooster(std::string_view boosterName, float duration);
    void DimTimer(float durationUntilUndim);
    void DimEmote();
    void DimBonusSquares();

    // Darkens all bonus squares except those at the placement's letters, or all if it is null. Everything else stays
    // lit.
    void UnDimBonusSquares(const LocalicedTilePlacement* exceptions);
    Sequence UnDim(float duration);
    void UnDimDimmer() { StartSequence(UnDim(0)); }
    void AddOpponentProfile();

private:
    using Objects = std::vector<Ref<SceneObject>>;

    Sequence ShowDrag(Ref<BoosterCard> card);
    static ActiveLetterTile* FindStrayLetter();
    Sequence ShowWayBack();
    Sequence Drag(Vector2 from, Vector2 to);
    void EndDrag(RunningSequence& drag);
    void Light(SceneObject& object);
    void Darken(float duration);
    void Release();

    Ref<SceneObject> m_timer;
    Ref<SceneObject> m_opponentProfile;
    Ref<SceneObject> m_opponentEmote;
    Ref<Sprite> m_finger;
    Objects objectsCurrentlyDimmed; // despite the name, those that are lit
    RunningSequence m_wayBack;
    PUBLISH(TutorialDimmer, Component, m_timer, m_opponentProfile, m_opponentEmote, m_finger)
};
