#pragma once

#include "platform/objects/Math.h"
#include "social/friends/FriendsBaseCell.h"

#include <cstdint>
#include <string>
#include <vector>

class ClickableItem;
class InviteFriendsRewardCell;
class ViewController;

// Shows the rewards for bringing friends to the game. On the friends page, the player can invite friends there; in a
// popup, they claim the rewards that they have earned. The last reward is given again for every further friend.
class InviteFriendView : public FriendsBaseCell {
public:
    void SetupCell(const TWFriendCell& row, bool updateProfilePic) override;
    void SetupForInvite();
    void SetupForClaim(ViewController& viewController);

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    enum class Mode { Invite, Claim };

    void SetupCells();
    void ShowMode(Mode mode);
    int32_t ClaimedRewards() const;      // the number of cells with a claimed reward
    int32_t NewFriendsRecruited() const; // the number of rewards that can be claimed now
    void OnClaim();
    Sequence ClaimSequence();
    void ClaimNext(bool animate = true);

    Color m_cellTopColor = Color::Hex(0x276876);
    Color m_cellBottomColor = Color::Hex(0x0C2A36);
    Color m_cellClaimTopColor = Color::Hex(0x17424F); // of claimed rewards
    Color m_cellClaimBottomColor = Color::Hex(0x0C2A36);
    std::vector<Ref<InviteFriendsRewardCell>> m_rewardCells;
    // The pictures for rewards of gems, in the order in which these rewards appear.
    std::vector<std::string> m_gemRewardSprites;
    std::vector<Vector3> m_gemRewardOffsets;
    std::vector<float> m_gemRewardScales;
    std::vector<std::string> m_coinRewardSprites; // the same for coins
    std::vector<Vector3> m_coinRewardOffsets;
    std::vector<float> m_coinRewardScales;
    Ref<TextMesh> m_congratulationsText;
    Ref<TextMesh> m_inviteAmountText;
    Ref<TextMesh> m_inviteDescriptionText;
    Ref<SceneObject> m_inviteButtonObject;
    Ref<SceneObject> m_claimButtonObject;
    Ref<ClickableItem> m_claimButtonUIItem;
    bool m_isClaim = false;               // there are rewards to claim, and the player hasn't tapped the button yet
    Ref<ViewController> m_viewcontroller; // of the popup; null on the friends page
    // The rewards that are being claimed, and haven't been granted yet.
    size_t m_nextClaim = 0;
    size_t m_endOfClaims = 0; // one past the last of these rewards
    PUBLISH(InviteFriendView, FriendsBaseCell, m_cellTopColor, m_cellBottomColor, m_cellClaimTopColor,
            m_cellClaimBottomColor, m_rewardCells, m_gemRewardSprites, m_gemRewardOffsets, m_gemRewardScales,
            m_coinRewardSprites, m_coinRewardOffsets, m_coinRewardScales, m_congratulationsText, m_inviteAmountText,
            m_inviteDescriptionText, m_inviteButtonObject, m_claimButtonObject, m_claimButtonUIItem)
};
