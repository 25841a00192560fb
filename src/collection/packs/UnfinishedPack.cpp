#include "collection/packs/UnfinishedPack.h"

#include "platform/files/Preferences.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/Advance.h"
#include "services/player/UserMethods.h"

#include <algorithm>

namespace {

// `text` is the pack's name. If a card is picked, a space and the card's name follow. If no pack is unfinished, `text`
// is empty.
void Store(const std::string& key, const std::string& text)
{
    if (text.empty())
        Preferences::Current().Delete(key);
    else
        Preferences::Current().Set(key, text);
    Preferences::Current().Save();
}

// If the backend refuses a purchase, this calls the function below, which stores the earlier text again. The memo of
// the purchase holds the key, a space and that text. `Limited`: the purchase isn't sent again for ever, since the
// player waits for the answer.
const Advance s_pack("pack", Advance::Retries::Limited, [](const std::string& memo, const auto& /*refusal*/) {
    const size_t end = memo.find(' ');
    Store(memo.substr(0, end), memo.substr(end + 1));
});

} // namespace

UnfinishedPack::UnfinishedPack()
{
    const auto player = UserMethods::Player();
    m_key = "unfinished_pack_" + std::to_string(player ? player->userId : 0);
}

OstrelConnector::Memo UnfinishedPack::Save(const CommerceProduct& pack, const Booster* picked) const
{
    const std::string before = Preferences::Current().Get(m_key, "");
    Store(m_key, pack.name + (picked ? " " + picked->boosterInternalName : ""));
    return s_pack.MakeMemo(m_key + " " + before);
}

void UnfinishedPack::Delete() const
{
    if (Preferences::Current().Has(m_key)) Store(m_key, "");
}

CommerceMethods::Product UnfinishedPack::GetProduct() const
{
    const std::string stored = Preferences::Current().Get(m_key, "");
    return CommerceMethods::GetProductWithName(stored.substr(0, stored.find(' ')));
}

std::shared_ptr<const Booster> UnfinishedPack::GetPicked() const
{
    const std::string stored = Preferences::Current().Get(m_key, "");
    const size_t end = std::min(stored.size(), stored.find(' ')); // of the pack's name
    return end == stored.size() ? nullptr : BoosterLoader::Instance()->GetBoosterWithName(stored.substr(end + 1));
}
