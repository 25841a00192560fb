#pragma once

class Backend;

// Restores a player whose data the game's own backend has lost, from what the game itself has stored.
class KnownPlayer {
public:
    // Restores the player's id, name, cards, money and experience. The game then sends the player's documents and
    // unanswered purchases again by itself. Does nothing if the database has ever had a player.
    static void RestoreIn(Backend& backend);
};
