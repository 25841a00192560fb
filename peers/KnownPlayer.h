#pragma once

class Backend;

// What the game itself still holds of its player: for its own backend, whose database may be lost or damaged.
class KnownPlayer {
public:
    // Into a database that never had a player, with number, name, cards, money and experience. Their documents, and
    // purchases that wait, come by themselves.
    static void BringBackTo(Backend& backend);
};
