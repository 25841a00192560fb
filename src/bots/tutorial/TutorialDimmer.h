#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <string_view>
#include <vector>

class ActiveLetterTile;
class BoosterCard;
class Sprite;
struct LocalicedTilePlacement;

// Highlights parts of the match for the tutorial by darkening all others. Highlights add up until `UnDim` ends them
// all. The opponent's portrait and speech bubble are always highlighted, too.
//
// `duration`: seconds until all highlights end, including later ones. With 0 they stay.
class TutorialDimmer : public Component {
public:
    // Also highlights the player's tiles. While one of them lies in the wrong place, an animated finger shows how to
    // take it back.
    void DimGhostLetters(float duration);
    void DimSubmitButton();
    // An animated finger shows how to play the card, until the player has done so.
    void DimPlayerBooster(std::string_view boosterName, float duration);
    void DimTimer(float durationUntilUndim);
    void DimEmote();
    void DimBonusSquares();

    // Ends the highlight of all bonus squares, except for those on which `exceptions` has letters. Other
    // highlights stay. `exceptions` may be null.
    void UnDimBonusSquares(const LocalicedTilePlacement* exceptions);
    // Ends all highlights after `duration` seconds. Here, 0 means at once.
    Sequence UnDim(float duration);
    void UnDimDimmer() { StartSequence(UnDim(/*duration=*/0)); }
    void AddOpponentProfile();

private:
    using Objects = std::vector<Ref<SceneObject>>;

    Sequence ShowHowToPlayCard(Ref<BoosterCard> card);
    static ActiveLetterTile* FindMisplacedTile();
    Sequence ShowHowToTakeTileBack();
    Sequence AnimateDrag(Vector2 from, Vector2 to);
    void StopDrag(RunningSequence& drag);
    void AddHighlight(SceneObject& object);
    void DarkenOthers(float duration);
    // The highlighted objects look like the rest of the match again, which may still be darkened.
    void EndHighlights();

    Ref<SceneObject> m_timer;
    Ref<SceneObject> m_opponentProfile;
    Ref<SceneObject> m_opponentEmote;
    Ref<Sprite> m_finger;
    Objects objectsCurrentlyDimmed; // despite the name, the highlighted ones
    RunningSequence m_takeBackHint; // runs `ShowHowToTakeTileBack`
    PUBLISH(TutorialDimmer, Component, m_timer, m_opponentProfile, m_opponentEmote, m_finger)
};
