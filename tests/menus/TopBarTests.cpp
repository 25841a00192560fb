/*
 * Checks the bars at the top of the menus: level, coins, energy and the text of countdowns. The
 * fixture loads the real scene as a new player; the tests then change wallets, energy or language
 * as the server or the settings would, and read the shown texts. Since the bars animate, most
 * tests run the world for a chosen time and look either in the middle of a change or after it.
 */
#include "connector/Times.h"
#include "menus/Countdown.h"
#include "menus/EnergyBar.h"
#include "menus/TopBar.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t Coins = 1;

struct TopBarTest : testing::Test {
    World world;
    TopBar* bar = nullptr;

    TopBarTest()
    {
        Scenes::Load("Main");
        world.Run(1);
        Touch::Tap(0, -240); // a new player accepts the terms
        world.Run(3);
        // The bar belongs to the scene, so it can be fetched only once that is loaded.
        bar = TopBar::Instance();
    }
    static void SetWallet(int32_t currency, int64_t amount)
    {
        // Sends one wallet as the server would. `amount` is the new balance and not a difference.
        auto wallet = std::make_shared<CommerceWallet>();
        wallet->currency = currency;
        wallet->amount = amount;
        CommerceMethods::UpdateWalletsFromServer({wallet});
    }
    std::string Text(std::string_view path) const
    {
        // The path starts at the top bar and must lead to an object with a TextMesh, as nothing
        // here checks for a missing one.
        return bar->GetObject().Find(path)->GetComponent<TextMesh>()->GetText();
    }
};

} // namespace

TEST_F(TopBarTest, ShowsTheLevelInThePlayersLanguage)
{
    EXPECT_EQ(Text("bars/level/text"), "LEVEL 0");
    LanguageSelection::SetAppLanguage(Language::de);
    // Loads the texts of the language chosen above. Labels already on the screen must change with
    // it, without the menus being opened again.
    LanguageSelection::SetLocaliseFileFromLanguage();
    EXPECT_EQ(Text("bars/level/text"), "STUFE 0");
}

TEST_F(TopBarTest, CountsDownAtOnceAndUpWhenTheCoinsHaveFlownIn)
{
    SetWallet(Coins, 100);
    bar->UpdateTopBar();
    EXPECT_EQ(Text("bars/coins/amount"), "100");
    SetWallet(Coins, 37);
    std::vector<std::string> shown;
    for (int frame = 0; frame < 60; ++frame) {
        // Reads before it steps, so the list begins with what the update itself has shown. That is
        // 88 and not 100: a fifth of 63 is 12 when rounded down, and the first step is taken at
        // once.
        const std::string text = Text("bars/coins/amount");
        if (shown.empty() || shown.back() != text) shown.push_back(text);
        world.Step();
    }
    // Five steps of a fifth of the difference, rounded down, and then the rest.
    EXPECT_EQ(shown, (std::vector<std::string>{"88", "76", "64", "52", "40", "37"}));

    SetWallet(Coins, 6'000'000'000); // more than 32 bits hold
    world.Run(1);
    EXPECT_EQ(Text("bars/coins/amount"), "37") << "the balance grows before the coins have flown in";
    // Taken before the coins fly, to count what the animation adds and what it leaves.
    const size_t before = Scenes::FindComponents<Renderer>().size();
    bar->AnimateCurrencyToTopBar({0, -300, 0}, CommerceCurrencyTypes::Coin, /*amount=*/1000);
    // Forty coins with one renderer of sparks each make 80, even though the amount is 1000.
    EXPECT_LE(Scenes::FindComponents<Renderer>().size(), before + 80) << "more than 40 coins fly, each with its sparks";
    world.Run(3);
    EXPECT_EQ(Text("bars/coins/amount"), "6000000000");
    // One sound for the whole flight, not one for each coin.
    EXPECT_EQ(Audio::CountPosted("CURRENCY_COIN_INCREASE"), 1);
    world.Run(2);
    EXPECT_EQ(Scenes::FindComponents<Renderer>().size(), before + 1)
        << "something other than the light on the balance is left";
}

TEST_F(TopBarTest, LiesAbovePopupsThatShowIt)
{
    const SceneObject& bars = *bar->GetObject().Find("bars");
    auto& reward = *Scenes::Find("daily_reward_popup")->GetComponent<ViewController>();
    NavigationManager::Instance()->Push(reward);
    world.Run(1);
    // The bars move to the layer of the popup and have to return to their own when it closes, or
    // they would cover later popups.
    EXPECT_EQ(bars.GetLayer(), "_MainPopup");
    NavigationManager::Instance()->Pop();
    world.Run(1);
    EXPECT_EQ(bars.GetLayer(), "Default");
}

TEST_F(TopBarTest, MarksTheEnergyThatTheHandWillCost)
{
    EnergyBar& energy = bar->GetEnergyBar();
    TWUserState& state = UserMethods::PlayerState();
    state.currentEnergy = 12;
    state.UnlimitedEnergyTimestamp = 0;
    energy.Setup();
    world.Step(); // lets the bar update itself, which it then won't do for ten seconds
    energy.SetBoosterViewVisible(true);
    constexpr int Cost = 5;
    constexpr float NoDelay = 0, AtOnce = 0;
    energy.UpdateCurrentEnergy(NoDelay, /*duration=*/0.4f, Cost);
    world.Run(0.5);
    // The cost is only marked here: the text and the filled part stay at 12 of 20, while the
    // animated part ends at 7 of 20, or 0.35.
    EXPECT_EQ(Text("bars/energy/move/amount"), "12/20");
    EXPECT_NEAR(energy.GetPercentFilled(), 12.0f / 20, 0.001f);
    EXPECT_NEAR(energy.GetAnimatedFill(), (12.0f - Cost) / 20, 0.001f)
        << "the marked part doesn't begin where it should";

    energy.m_countBoosters = false; // the player pays for the hand, so the bar shows what will be left
    constexpr int TooHighCost = 15;
    energy.UpdateCurrentEnergy(NoDelay, AtOnce, TooHighCost);
    world.Run(0.1);
    // 12 - 15 is shown as -3 and not cut off at 0, but the fill can't shrink below its least
    // width.
    EXPECT_EQ(Text("bars/energy/move/amount"), "-3/20");
    EXPECT_EQ(bar->GetObject().Find("bars/energy/move/fill")->GetComponent<SlicedSprite>()->GetDimensions().x, 38)
        << "the empty bar doesn't have its least width";
}

TEST_F(TopBarTest, ShowsTheEnergyClockAgainAfterUnlimitedEnergy)
{
    const SceneObject& clock = *bar->GetObject().Find("bars/energy/move/clock");
    TWUserState& state = UserMethods::PlayerState();
    state.currentEnergy = 12;
    bar->GetEnergyBar().Setup();
    world.Run(1);
    EXPECT_TRUE(clock.IsActive());
    // Unlimited energy ends one minute from now. The checks after 50 and after 62 seconds lie on
    // both sides of that.
    state.UnlimitedEnergyTimestamp = CommonHelper::GetCurrentServerTicks() + Times::TicksPerMinute;
    bar->GetEnergyBar().Setup();
    world.Run(50);
    EXPECT_FALSE(clock.IsActive());
    world.Run(12); // now the minute is over
    // The bar has to notice the end by itself, since Setup isn't called again.
    EXPECT_TRUE(clock.IsActive());
}

TEST_F(TopBarTest, RoundsCountdownsUp)
{
    using namespace Times;
    // A countdown is rounded up to the smaller of the units it shows, and this may carry over: a
    // millisecond less than two hours counts as 120 minutes and becomes "2 h 0 min". A time that
    // has passed gives "0 s".
    const std::pair<int64_t, const char*> cases[] = {
        {2 * MillisecondsPerDay, "2 d 0 h"},
        {2 * MillisecondsPerDay - 1, "2 d 0 h"},
        {MillisecondsPerDay + MillisecondsPerHour / 2, "1 d 1 h"},
        {MillisecondsPerDay - 1, "1 d 0 h"},
        {2 * MillisecondsPerHour - 1, "2 h 0 min"},
        {MillisecondsPerHour - MillisecondsPerMinute, "59 min"},
        {MillisecondsPerHour - 1, "1 h 0 min"},
        {MillisecondsPerMinute - 1, "1 min"},
        {1, "1 s"},
        {-5000, "0 s"},
    };
    for (const auto& [left, text] : cases)
        EXPECT_EQ(Countdown::Of(left).text, text) << left << " ms";
}
