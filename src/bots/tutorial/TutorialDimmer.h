#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <string_view>
#include <vector>

class ActiveLetterTile;
class BoosterCard;
class Sprite;
struct LocalicedTilePlacement;

// Darkens the match but for what the tutorial points at. What is lit stays so until all of it is released together; the
// opponent's portrait and words are always lit with it.
//
// A duration in seconds releases everything once it is over, whatever has been lit since; 0 leaves it.
class TutorialDimmer : public Component {
public:
    // With the letters that the player can lay on them. A finger takes back those that are in the way.
    void DimGhostLetters(float duration);
    void DimSubmitButton();
    // A finger shows how the card is played, until it has been.
    void DimPlayerBooster(std::string_view boosterName, float duration);
    void DimTimer(float durationUntilUndim);
    void DimEmote();
    void DimBonusSquares();

    // All but those at the placement's letters, while the rest stays lit; null releases them all.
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
    Objects objectsCurrentlyDimmed; // lit, that is
    RunningSequence m_wayBack;
    PUBLISH(TutorialDimmer, Component, m_timer, m_opponentProfile, m_opponentEmote, m_finger)
};
