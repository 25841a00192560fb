/*
 * Plays a whole match between two simulated devices that share one backend. In its turn, a client
 * activates at most one booster card, waits until no booster is running and then plays a word.
 * Once the match is over, the turns, the hands and the order in which the cards ran must be the
 * same on both devices.
 */
#include "boosters/BoosterCard.h"
#include "boosters/BoosterCardManager.h"
#include "boosters/BoosterExecutor.h"
#include "boosters/ExecutableBooster.h"
#include "platform/log/Log.h"
#include "tests/matchscreen/MatchClient.h"

#include <gtest/gtest.h>

namespace {

// Plays a card in each of its turns, then a word.
class BoosterClient : public MatchClient {
public:
    explicit BoosterClient(const std::string& name, std::string boosters, std::shared_ptr<Backend> joined = nullptr)
        : MatchClient(name, std::move(joined)), m_boosters(std::move(boosters))
    {
        onOwnTurn = [this] { flow->StartSequence([this] { return PlayTurn(); }); };
        Do([this] {
            OstrelRTP::RtpHost::Instance()->StartNewMatchingLifecycle({{"language", "en"}, {"boosters", m_boosters}});
        });
    }

    // Of the hands that both devices show.
    std::string DescribeCards() const
    {
        std::string text;
        // Goes by player 1 and 2, not by local player and opponent, so that both devices list the
        // hands in the same order.
        for (const int64_t player : {flow->GetGameState().player1Id, flow->GetGameState().player2Id}) {
            const BoosterCardManager& cards = *flow->GetGamePlayerWithId(player)->GetBoosterCardManager();
            for (const auto& record : cards.GetHandOfExecutableBoosters())
                text += std::to_string(record->m_id) + record->m_boosterName + (record->m_activated ? "! " : " ");
            for (const int32_t id : cards.GetBoosterExecutionOrder())
                text += std::to_string(id);
            text += "\n";
        }
        return text;
    }

private:
    Sequence PlayTurn()
    {
        const BoosterExecutor& executor = *flow->GetBoosterExecutor();
        for (const Ref<BoosterCard>& card : flow->GetLocalPlayer().GetBoosterCardManager()->GetNotActivatedBoosters()) {
            if (card->IsLocked() || !executor.CanBoosterBeExecuted(card->GetExecutableBooster())) continue;
            card->SetBoosterAsActivated();
            card->BoosterActivated(*card);
            break;
        }
        // Without this pause, the next wait would end at once if the booster hasn't begun to run
        // yet.
        co_await Seconds(1);
        co_await Until([&executor] { return !executor.IsBoosterExecuting(); });
        PlayWord();
    }

    std::string m_boosters;
};

} // namespace

TEST(BoosterMatch, CardsDoTheSameOnBothDevices)
{
    Log::Capture log;
    BoosterClient ann("ann", "lucky_dice,wild_card,harvest");
    BoosterClient bob("bob", "whirlpool,raven,new_hand", ann.backend);
    // Steps both devices by the same time in turn; a limit of 30 seconds allows about 600 steps
    // for each. The condition is checked again at the end, so that success in the last step
    // counts.
    const auto runUntil = [&](const std::function<bool()>& condition, double limit) {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit && !condition(); time += Frame) {
            ann.Step(Frame);
            bob.Step(Frame);
        }
        return condition();
    };
    ASSERT_TRUE(
        runUntil([&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; }, 30));
    ann.EnterMatch();
    bob.EnterMatch();
    ASSERT_TRUE(runUntil([&] { return ann.isOver && bob.isOver; }, 400));
    EXPECT_EQ(ann.turns, bob.turns);
    EXPECT_EQ(ann.DescribeCards(), bob.DescribeCards());
    for (const char* played : {"0lucky_dice! 1wild_card! 2harvest! ", "0whirlpool! 1raven! 2new_hand! 012"})
        EXPECT_NE(ann.DescribeCards().find(played), std::string::npos) << ann.DescribeCards();
    // The final states could be equal even if the devices had differed for a while, so the log of
    // the whole match is searched, too.
    for (const char* repair : {"There is ", "Hand included", "Tile was", "Score did", "bonuses are", "out of sync"})
        EXPECT_FALSE(log.Contains(repair)) << repair;
}
