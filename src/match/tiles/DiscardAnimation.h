#pragma once

class ActiveLetterTile;

// An interface of components that take a discarded tile off the screen.
class DiscardAnimation {
public:
    virtual ~DiscardAnimation() = default;
    // Plays the animation, and then destroys the tile.
    virtual void Discard(ActiveLetterTile& tile, bool faceUp) = 0;
};
