#include "social/invitations/InviteFriendView.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "social/invitations/InviteFriendsRewardCell.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(InviteFriendView)

namespace {

// `count` is how many rewards of this kind have got a picture so far, and is increased. If there are more rewards than
// pictures, the last picture is used again.
void SetNextIcon(InviteFriendsRewardCell& cell, size_t& count, const std::vector<std::string>& sprites,
                 const std::vector<Vector3>& offsets, const std::vector<float>& scales)
{
    const size_t index = std::min(count++, sprites.size() - 1);
    cell.SetRewardIcon(sprites[index], offsets[index], scales[index]);
}

} // namespace

void InviteFriendView::OnStart() { m_claimButtonUIItem->OnClick.Add(this, &InviteFriendView::OnClaim); }

// Returns how many cells show a claimed reward. The last cell never does, since every further friend earns its reward
// again.
int32_t InviteFriendView::ClaimedRewards() const
{
    return std::min(UserMethods::PlayerState().totalFriendRewardsClaimed,
                    static_cast<int32_t>(m_rewardCells.size()) - 1);
}

// Returns how many rewards can be claimed now. Each cell is counted only once.
int32_t InviteFriendView::NewFriendsRecruited() const
{
    const TWUserState& state = UserMethods::PlayerState();
    return std::clamp(state.totalFriendsRecruited - state.totalFriendRewardsClaimed, 0,
                      static_cast<int32_t>(m_rewardCells.size()) - ClaimedRewards());
}

void InviteFriendView::ShowMode(Mode mode)
{
    const bool isClaim = m_isClaim = mode == Mode::Claim;
    m_congratulationsText->GetObject().SetActive(isClaim);
    m_inviteAmountText->GetObject().SetActive(isClaim);
    m_claimButtonObject->SetActive(isClaim);
    m_inviteDescriptionText->GetObject().SetActive(!isClaim);
    m_inviteButtonObject->SetActive(!isClaim);
    SetupCells();
}

void InviteFriendView::SetupCell(const TWFriendCell& row, bool)
{
    FriendsBaseCell::SetupCell(row, /*updateProfilePic=*/false);
    SetupForInvite();
}

void InviteFriendView::SetupForInvite() { ShowMode(Mode::Invite); }

void InviteFriendView::SetupForClaim(ViewController& viewController)
{
    m_viewcontroller = viewController;
    const int32_t friends = NewFriendsRecruited();
    m_inviteAmountText->SetText(
        Text(friends == 1 ? "ui.invite_friends_view.single_invite_amount" : "ui.invite_friends_view.invite_amount",
             std::to_string(friends)));
    Audio::Post("FRIEND_CLAIM_POPUP");
    TWUtils::ChangeObjectsToMainPopupLayer(GetObject());
    ShowMode(Mode::Claim);
}

// Lights the rewards that can still be earned or, in the popup, only those that can be claimed now.
void InviteFriendView::SetupCells()
{
    const auto products = CommerceMethods::GetAllInviteFriendBundles();
    const auto claimed = static_cast<size_t>(std::max(0, ClaimedRewards()));
    const size_t endOfNew = claimed + static_cast<size_t>(NewFriendsRecruited());
    size_t gems = 0, coins = 0; // the number of such rewards so far
    for (size_t i = 0; i < m_rewardCells.size(); ++i) {
        InviteFriendsRewardCell& cell = *m_rewardCells[i];
        if (i < products.size()) {
            // The last reward is for every further friend, too: "6+".
            cell.SetupWithProduct(products[i], std::to_string(i + 1) + (i + 1 == m_rewardCells.size() ? "+" : ""));
            if (cell.GetRewardType() == InviteFriendsRewardType::Gems)
                SetNextIcon(cell, gems, m_gemRewardSprites, m_gemRewardOffsets, m_gemRewardScales);
            else if (cell.GetRewardType() == InviteFriendsRewardType::Coins)
                SetNextIcon(cell, coins, m_coinRewardSprites, m_coinRewardOffsets, m_coinRewardScales);
        }
        const bool isLit = i >= claimed && (!m_isClaim || i < endOfNew);
        cell.SetClaimed(i < claimed);
        cell.ShowFlare(m_isClaim && isLit);
        // The colours named "Claim" are the dark ones, of claimed rewards.
        cell.SetColors(isLit ? m_cellTopColor : m_cellClaimTopColor,
                       isLit ? m_cellBottomColor : m_cellClaimBottomColor);
    }
}

void InviteFriendView::OnClaim()
{
    // Ignores a second click. It would claim the last reward again, which isn't marked as claimed before the backend
    // has answered.
    if (!std::exchange(m_isClaim, false)) return;
    m_nextClaim = static_cast<size_t>(ClaimedRewards());
    m_endOfClaims = m_nextClaim + static_cast<size_t>(NewFriendsRecruited());
    StartSequence(ClaimSequence());
}

void InviteFriendView::ClaimNext(bool animate)
{
    m_rewardCells[m_nextClaim++]->ClaimReward(animate,
                                              /*number=*/UserMethods::PlayerState().totalFriendRewardsClaimed + 1);
}

Sequence InviteFriendView::ClaimSequence()
{
    while (m_nextClaim < m_endOfClaims) {
        InviteFriendsRewardCell& cell = *m_rewardCells[m_nextClaim];
        Audio::Post("FRIEND_CLAIM_" + std::to_string(m_nextClaim + 1));
        cell.AnimateCheckmark(m_cellClaimTopColor, m_cellClaimBottomColor);
        co_await Seconds(0.3f);
        ClaimNext();
        co_await Seconds(0.4f);
    }
    // The last reward is a bundle, which takes longer to show.
    if (m_endOfClaims == m_rewardCells.size()) co_await Seconds(0.2f);
    if (m_viewcontroller) NavigationManager::Instance()->PopWhenIdle(*m_viewcontroller);
}

// Grants the remaining rewards if the player leaves before the end of the animation.
void InviteFriendView::OnDisable()
{
    while (m_nextClaim < m_endOfClaims)
        ClaimNext(/*animate=*/false);
}
