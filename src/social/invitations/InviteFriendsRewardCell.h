#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class SceneObject;
class Sprite;
class TextMesh;
namespace OstrelConnector {
struct CommerceProduct;
}

enum class InviteFriendsRewardType { Coins = 0, Gems = 1, Bundle = 2 };
ENUMERATORS(InviteFriendsRewardType, Coins, Gems, Bundle)

// Shows the reward for one more friend who has joined the game.
class InviteFriendsRewardCell : public Component {
public:
    using Product = std::shared_ptr<const OstrelConnector::CommerceProduct>;

    // The label says how many friends the reward takes.
    void SetupWithProduct(const Product& product, const std::string& label);
    InviteFriendsRewardType GetRewardType() const { return m_rewardType; }
    void SetRewardIcon(std::string_view sprite, Vector3 offset, float scale);
    void SetClaimed(bool claimed);
    void ShowFlare(bool show);
    void SetColors(Color top, Color bottom);
    int32_t GetRewardAmount() const;

    void AnimateCheckmark(Color top, Color bottom);
    // Claims the reward for a friend. `number` is 3 for the third friend who has joined the game.
    void ClaimReward(bool animate, int32_t number);

private:
    Ref<Sprite> m_rewardIcon;
    Ref<TextMesh> m_rewardText;
    Ref<Sprite> m_friendIcon;
    Ref<TextMesh> m_friendText;
    Ref<Sprite> m_checkmarkIcon;
    Ref<Sprite> m_topBackground;
    Ref<Sprite> m_bottomBackground;
    Ref<Sprite> m_flare; // rotates behind a reward that can be claimed
    InviteFriendsRewardType m_rewardType = InviteFriendsRewardType::Coins;
    Product m_product;
    PUBLISH(InviteFriendsRewardCell, Component, m_rewardIcon, m_rewardText, m_friendIcon, m_friendText, m_checkmarkIcon,
            m_topBackground, m_bottomBackground, m_flare, m_rewardType)
};
