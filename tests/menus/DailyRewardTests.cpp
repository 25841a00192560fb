/*
 * Claims daily rewards from a simulated backend and follows them from the popup to the balances in
 * the top bar. A test shows the popup, starts a claim and lets time pass, while a callback counts
 * the claims that the controller reports as done. The backend may grant the products, refuse them
 * or stay out of reach for a while. Taps beside the popup test when it may be closed, and the
 * rewards must reach the balance even if it closes early.
 */
#include "connector/CommerceRequests.h"
#include "menus/DailyRewardController.h"
#include "menus/DailyRewardItem.h"
#include "platform/drawing/Screen.h"
#include "platform/log/Log.h"
#include "services/Methods.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/NetworkOfTest.h"

using namespace OstrelConnector;

namespace {

constexpr int32_t Coins = 1, Gems = 10;

// Builds a product that costs nothing. Without a currency it has no wallet amount, as for the
// reward that is merely asked for. The products that the backend awards name one.
std::shared_ptr<CommerceProduct> Product(const std::string& name, int32_t currency = 0, int64_t amount = 0)
{
    auto product = std::make_shared<CommerceProduct>();
    product->name = name;
    product->prices = {{.currency = Coins, .amount = 0}};
    if (currency != 0) product->walletAmount = {.currency = currency, .amount = amount};
    return product;
}

struct DailyRewardTest : testing::Test {
    MenuOfTest menu;
    // Members are initialised in the order of their declaration, so the menus exist before the
    // controller is looked up.
    DailyRewardController& rewards = *DailyRewardController::Instance();
    const DailyChallengeProgress challenge; // all but the tutorial's bring the same reward
    int claims = 0;                         // how often the controller has reported a claim

    // Opens the popup and claims a reward. The backend grants `awarded`, or refuses the claim if `awarded` is empty.
    void Claim(std::vector<ItemWithProduct> awarded)
    {
        // The answer has to be registered before the claim below sends its request.
        LocalPeers::Current().GetBackend()->Answer<RequestPurchaseAndConsumeBundleProduct>(
            [awarded = std::move(awarded)](const auto&, BackendCall&) {
                // An empty list stands for a refusal, so this helper can't simulate a granted
                // claim that brings nothing.
                if (awarded.empty()) throw BackendError("not yours");
                CommerceConsumeBundleResponse response;
                response.awardedProducts = awarded;
                return response;
            });
        rewards.Show(MenuOfTest::Find("menu/pages/home/upper/challenges"));
        rewards.ClaimInviteFriends(Product("InviteFriendsReward_1"), [this] { ++claims; });
    }
    static void TapBesidePopup() { Touch::Tap(0, -600); } // closes the popup if it can be closed
    static std::vector<DailyRewardItem*> Items()
    {
        return MenuOfTest::Find("daily_reward_popup/rewards").GetComponentsInChildren<DailyRewardItem>(IncludeInactive);
    }
};

} // namespace

TEST_F(DailyRewardTest, FansOutTheRewardsAndLetsThemFlyToTheTopBar)
{
    Screen::DrawOffscreen();
    const Log::Capture log;
    rewards.Show(MenuOfTest::Find("menu/pages/home/upper/challenges"));
    rewards.ClaimChallenge(challenge, [this] { ++claims; }); // brings 40 coins, 8 gems and 5 energy
    menu.world.Run(0.4);
    // This tap comes 0.4 seconds after the claim and must have no effect. The same tap closes the
    // popup further below, once the rewards have been fanned out.
    TapBesidePopup();
    menu.world.Run(1.3);
    EXPECT_EQ(menu.View(), "daily_reward_popup") << "a tap on the shade has closed the popup before the box was open";
    Screen::Save("daily_reward");
    EXPECT_EQ(claims, 1);
    EXPECT_TRUE(log.Contains(R"("eventName":"ChallengeClaim")"));
    const auto items = Items();
    ASSERT_EQ(items.size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
        // The fan is 108 degrees wide.
        const Vector3 position = items[i]->GetTransform().GetLocalPosition();
        // With x as the first argument, the angle is measured from straight up. The three items
        // lie at -54, 0 and 54 degrees.
        EXPECT_NEAR(std::atan2(position.x, position.y) * 180 / 3.14159f, -54 + 54 * static_cast<float>(i), 0.1f);
    }
    EXPECT_EQ(items[1]->GetComponentInChildren<TextMesh>()->GetText(), "8 GEMS");
    menu.world.Run(1);
    // Closing the popup sends the rewards flying. The picture is taken 0.3 seconds later, while
    // they are on their way.
    TapBesidePopup();
    menu.world.Run(0.3);
    Screen::Save("daily_reward_flies");
    menu.world.Run(3);
    EXPECT_EQ(menu.View(), "home");
    EXPECT_EQ(menu.Text("menu/top/bars/coins/amount"), "40");
    EXPECT_EQ(menu.Text("menu/top/bars/gems/amount"), "8");
    // The bar was full with 20, and the 5 won are added on top.
    EXPECT_EQ(menu.Text("menu/top/bars/energy/move/amount"), "25/20") << "the won energy doesn't go beyond a full bar";
    EXPECT_TRUE(Items().empty()) << "the closed popup still has its rewards";
}

TEST_F(DailyRewardTest, ShowsASingleRewardInTheMiddle)
{
    Claim({{Product("gems", Gems, 1), 1}});
    menu.world.Run(2);
    // A lone reward belongs at angle 0 of the fan, where x is 0.
    EXPECT_NEAR(Items().at(0)->GetTransform().GetLocalPosition().x, 0, 0.01f);
    EXPECT_EQ(Items().at(0)->GetComponentInChildren<TextMesh>()->GetText(), "1 GEM");
}

TEST_F(DailyRewardTest, OpensAfterAnotherPopupHasClosed)
{
    menu.Tap("menu/pages/home/settings", 1);
    Touch::PressBack();
    // Far shorter than the closing takes, so the claim meets a popup that is still on the screen.
    menu.world.Run(0.05); // the settings are still closing
    Claim({{Product("gems", Gems, 5), 1}});
    menu.world.Run(2);
    EXPECT_EQ(Items().size(), 1u);
}

TEST_F(DailyRewardTest, EndsAChallengeWhoseRewardAnEarlierRunOfTheGameHasClaimed)
{
    // Unlike other refusals, not_due counts as a finished claim: the callback runs and no alert is
    // left open. Otherwise the challenge could never end, as the backend would refuse each new
    // attempt.
    LocalPeers::Current().GetBackend()->Answer<RequestPurchaseAndConsumeBundleProduct>(
        [](const auto&, BackendCall&) -> CommerceConsumeBundleResponse { throw BackendError("not_due"); });
    rewards.Show(MenuOfTest::Find("menu/pages/home/upper/challenges"));
    rewards.ClaimChallenge(challenge, [this] { ++claims; });
    menu.world.Run(3);
    EXPECT_EQ(claims, 1);
    EXPECT_EQ(menu.View(), "home");
}

TEST_F(DailyRewardTest, AddsRewardsToTheTopBarEvenIfThePopupWasClosedBeforeTheAnswer)
{
    const auto network = std::make_shared<NetworkOfTest>();
    Methods::QueueExecutor()->Executor = network;
    // Set before the claim, so that the first request already fails.
    network->isBroken = true;
    rewards.Show(MenuOfTest::Find("menu/pages/home/upper/challenges"));
    rewards.ClaimChallenge(challenge, [this] { ++claims; });
    menu.world.Run(9); // after 8 seconds the popup can be closed
    TapBesidePopup();
    menu.world.Run(1);
    EXPECT_EQ(menu.View(), "home");
    network->isBroken = false;
    // No new claim is made here. The one that is waiting has to succeed by itself within 60
    // seconds after the network is back.
    EXPECT_TRUE(menu.world.RunUntil([this] { return claims == 1; }, 60));
    menu.world.Run(7); // as no coins fly, the top bar shows the new balance after six seconds
    EXPECT_EQ(menu.Text("menu/top/bars/coins/amount"), "40");
    EXPECT_EQ(menu.Text("menu/top/bars/gems/amount"), "8");
}

TEST_F(DailyRewardTest, ShowsAnAlertIfTheClaimIsRefused)
{
    Claim(/*awarded=*/{});
    menu.world.Run(2);
    EXPECT_EQ(menu.View(), "alert");
    // A refused claim must not be reported as done, or the caller would treat the reward as
    // received.
    EXPECT_EQ(claims, 0);
    Touch::PressBack();
    menu.world.Run(1);
    // Closing the alert must lead to the home page, not back to a popup without rewards.
    EXPECT_EQ(menu.View(), "home");
}
