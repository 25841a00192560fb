#pragma once

class Backend;

// Restores a player whose data the game's own backend has lost, from what the game itself has stored.
class KnownPlayer {
public:
    // Restores id, name, cards, money and experience. Does nothing if the database has ever had a player. The rest
    // comes from the game itself, which sends its documents and unanswered purchases again.
    static void RestoreIn(Backend& backend);
};
