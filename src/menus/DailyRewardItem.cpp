/*
 * Turns a reward's type and amount into an upper-case label, and keeps both values so that the
 * reward view can read them back when the reward flies off.
 */
#include "menus/DailyRewardItem.h"

#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "ui/texts/Text.h"

#include <stdexcept>

REGISTER_COMPONENT(DailyRewardItem)

namespace {

std::string_view FormatKey(DailyRewardType type)
{
    switch (type) {
    case DailyRewardType::Gems:
        return "ui.store.gem.format";
    case DailyRewardType::Coins:
        return "ui.store.coin.format";
    case DailyRewardType::Card:
        return "ui.store.card.format";
    case DailyRewardType::Energy:
        return "ui.store.energy.format";
    }
    // Reached only by a value outside the four enumerators, since each of those returns above.
    throw std::out_of_range("unknown DailyRewardType " + std::to_string(static_cast<int>(type)));
}

} // namespace

void DailyRewardItem::Set(DailyRewardType type, int amount)
{
    m_type = type;
    m_amount = amount;
    m_amountText->SetText(ToUpperCase(Text(FormatKey(type), std::to_string(amount))));
}
