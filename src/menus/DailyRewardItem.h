#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// `Card` is never shown: the top bar, which the rewards fly into, has no balance of cards.
enum class DailyRewardType { Gems = 0, Coins = 1, Card = 2, Energy = 3 };

// One reward that comes out of the box, shown as a text such as "40 COINS".
class DailyRewardItem : public Component {
public:
    void Set(DailyRewardType type, int amount);
    DailyRewardType GetRewardType() const { return m_type; }
    int GetAmount() const { return m_amount; }

private:
    Ref<TextMesh> m_amountText;
    int m_amount = 0;
    DailyRewardType m_type = DailyRewardType::Gems;
    PUBLISH(DailyRewardItem, Component, m_amountText)
};
