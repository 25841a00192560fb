#pragma once

class ActiveLetterTile;

// A component's interface: takes a tile that has left the match off the screen, and destroys it.
class TileFarewell {
public:
    virtual ~TileFarewell() = default;
    virtual void TakeAway(ActiveLetterTile& tile, bool faceUp) = 0;
};
