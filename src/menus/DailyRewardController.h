#pragma once

#include "platform/objects/Singleton.h"

#include <functional>
#include <memory>
#include <vector>

class DailyRewardView;
class FullScreenBlur2;
class SceneObject;
class TextMesh;
class ViewController;
struct DailyChallengeProgress;
namespace OstrelConnector {
struct CommerceProduct;
struct ItemWithProduct;
} // namespace OstrelConnector

// Claims the reward for a daily challenge or for invited friends, and shows it in a popup. Call `Show` first.
class DailyRewardController : public Singleton<DailyRewardController> {
public:
    using ProductRef = std::shared_ptr<const OstrelConnector::CommerceProduct>;

    // Opens the popup. Its box starts at `rewardBox`, which the player has tapped, and shakes until the claim is
    // answered.
    void Show(const SceneObject& rewardBox);
    // `whenClaimed` is called when the reward arrives. Until then the challenge must stay as it is, so that a failed
    // claim can be repeated.
    void ClaimChallenge(const DailyChallengeProgress& progress, std::function<void()> whenClaimed);
    // Claims the reward for invited friends: `product`, or if it is null, the first reward of the daily challenges.
    void ClaimInviteFriends(const ProductRef& product, std::function<void()> whenClaimed = {});
    // The reward for a daily challenge: the short one (`challengeId` 0) or the long one (any other id). Null if no
    // product is known.
    static ProductRef GetChallengeProduct(const DailyChallengeProgress& progress, int challengeId);

protected:
    void OnWake() override;

private:
    using Awarded = std::vector<OstrelConnector::ItemWithProduct>;

    void Claim(const ProductRef& product, std::function<void(const Awarded&)> whenClaimed);
    void GotRewardProducts(const Awarded& awarded);
    void Close();
    void CloseWithError();

    Ref<ViewController> m_viewController;
    Ref<DailyRewardView> m_rewardView;
    Ref<TextMesh> m_title;
    Ref<FullScreenBlur2> m_blur;
    PUBLISH(DailyRewardController, Singleton<DailyRewardController>, m_viewController, m_rewardView, m_title, m_blur)
};
