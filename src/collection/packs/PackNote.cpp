#include "collection/packs/PackNote.h"

#include "platform/files/Preferences.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"

#include <algorithm>

// The names stand in one text, with a space between.

PackNote::PackNote()
{
    const auto player = UserMethods::Player();
    m_key = "unfinished_pack_" + std::to_string(player ? player->userId : 0);
}

void PackNote::Write(const CommerceProduct& pack, const Booster* picked) const
{
    Preferences::Current().Set(m_key, pack.name + (picked ? " " + picked->boosterInternalName : ""));
    Preferences::Current().Save();
}

void PackNote::Forget() const
{
    if (!Preferences::Current().Has(m_key)) return;
    Preferences::Current().Delete(m_key);
    Preferences::Current().Save();
}

CommerceMethods::Product PackNote::GetPack() const
{
    const std::string noted = Preferences::Current().Get(m_key, "");
    return CommerceMethods::GetProductWithName(noted.substr(0, noted.find(' ')));
}

std::shared_ptr<const Booster> PackNote::GetPicked() const
{
    const std::string noted = Preferences::Current().Get(m_key, "");
    const size_t end = std::min(noted.size(), noted.find(' '));
    return end == noted.size() ? nullptr : BoosterLoader::Instance()->GetBoosterWithName(noted.substr(end + 1));
}
