/*
 * Keeps one stored text per player: a pack's name and, once a card is picked, that card's name
 * too. Write replaces the text and returns a memo with the old one, from which s_pack restores it
 * after a refusal.
 */
#include "collection/packs/PackNote.h"

#include "platform/files/Preferences.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/Advance.h"
#include "services/player/UserMethods.h"

#include <algorithm>

// The names stand in one text, with a space between.

namespace {

void Put(const std::string& key, const std::string& text)
{
    if (text.empty())
        Preferences::Current().Delete(key);
    else
        Preferences::Current().Set(key, text);
    Preferences::Current().Save();
}

// The first space ends the key. From "unfinished_pack_7 gold ace" comes the text "gold ace"; if
// there was no note before, the text is empty and Put deletes the key.
const Advance s_pack("pack", Advance::Retries::Limited, [](const std::string& before, const auto&) {
    const size_t end = before.find(' ');
    Put(before.substr(0, end), before.substr(end + 1));
});

} // namespace

PackNote::PackNote()
{
    const auto player = UserMethods::Player();
    m_key = "unfinished_pack_" + std::to_string(player ? player->userId : 0);
}

OstrelConnector::Memo PackNote::Write(const CommerceProduct& pack, const Booster* picked) const
{
    const std::string before = Preferences::Current().Get(m_key, "");
    Put(m_key, pack.name + (picked ? " " + picked->boosterInternalName : ""));
    return s_pack.MakeMemo(m_key + " " + before);
}

void PackNote::Forget() const
{
    if (Preferences::Current().Has(m_key)) Put(m_key, "");
}

CommerceMethods::Product PackNote::GetPack() const
{
    const std::string noted = Preferences::Current().Get(m_key, "");
    return CommerceMethods::GetProductWithName(noted.substr(0, noted.find(' ')));
}

std::shared_ptr<const Booster> PackNote::GetPicked() const
{
    const std::string noted = Preferences::Current().Get(m_key, "");
    // Without a space, find gives npos, and min turns that into the length: for "gold" both are 4,
    // so no card is picked.
    const size_t end = std::min(noted.size(), noted.find(' '));
    return end == noted.size() ? nullptr : BoosterLoader::Instance()->GetBoosterWithName(noted.substr(end + 1));
}
