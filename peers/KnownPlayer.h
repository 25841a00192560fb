#pragma once

class Backend;

// Restores a player whose data the game's own backend has lost, from what the game itself has stored.
class KnownPlayer {
public:
    // Restores id, name, cards, money and experience, if the database never had a player. The game itself sends the
    // documents and the waiting purchases again.
    static void RestoreIn(Backend& backend);
};
