#pragma once

#include "services/commerce/CommerceMethods.h"

#include <memory>
#include <string>

struct Booster;

// What a player has paid for and not yet kept, noted on this device: the pack, and the card, once one was picked. It
// outlives the view, the scene and the game.
class PackNote {
public:
    PackNote(); // of the current player, even if another one logs in later

    // Pass the result to the purchase that the note is about: if that is refused, the note is as it was before.
    OstrelConnector::Memo Write(const CommerceProduct& pack, const Booster* picked) const;
    void Forget() const;

    CommerceMethods::Product GetPack() const; // null without a note
    std::shared_ptr<const Booster> GetPicked() const;

private:
    std::string m_key;
};
