/*
 * Plays whole matches between two clients that share a backend, and checks that both end with the
 * same cards and that neither had to correct itself. Each client plays by itself: its turn starts
 * a sequence that plays a card, waits for the effect and then plays a word. The helper steps both
 * clients in turn until their matches are over, and then compares their descriptions of the hands.
 * The last test instead ends a match against a bot while a card is still at work, and counts
 * sounds.
 */
#include "boosters/BoosterExecutor.h"
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "match/state/ExecutableBooster.h"
#include "platform/log/Log.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchClient.h"

#include <gtest/gtest.h>

namespace {

// Plays a card in each of its turns, then a word.
class BoosterClient : public MatchClient {
public:
    explicit BoosterClient(const std::string& name, std::string boosters,
                           std::shared_ptr<Backend> sharedBackend = nullptr)
        : MatchClient(name, std::move(sharedBackend)), m_boosters(std::move(boosters))
    {
        // The callback keeps the address of this client, so the client must stay where it was
        // built. It is set before the search for a match starts, so that the first turn already
        // finds it.
        onOwnTurn = [this] { flow->StartSequence([this] { return PlayTurn(); }); };
        Do([this] {
            OstrelRTP::RtpHost::Instance()->StartNewMatchingLifecycle({{"language", "en"}, {"boosters", m_boosters}});
        });
    }

    // Describes both hands as this device knows them: the cards, then the ids of the played ones in order.
    std::string DescribeCards() const
    {
        std::string text;
        // Goes by the ids in the state and not by local player and opponent, so that both devices
        // list the hands in the same order.
        for (const int64_t player : {flow->GetGameState().player1Id, flow->GetGameState().player2Id}) {
            const BoosterCardManager& cards = BoosterCardManager::Of(*flow->GetGamePlayerWithId(player));
            // A hand with all cards played, the first one twice, gives "0lucky_dice! 1encore!
            // 2harvest! 0102".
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
        const BoosterExecutor& executor = BoosterExecutor::Of(*flow);
        // Takes the first card that can be played, and at most one each turn. With
        // "lucky_dice,encore,harvest" that is card 0, then card 1, which makes card 0 playable
        // again, then card 0 once more and at last card 2: "0102".
        for (const Ref<BoosterCard>& card : BoosterCardManager::Of(flow->GetLocalPlayer()).GetNotActivatedBoosters()) {
            if (card->IsLocked() || !executor.CanBoosterBeExecuted(card->GetExecutableBooster())) continue;
            card->SetBoosterAsActivated();
            card->BoosterActivated(*card); // as if the card was dropped on the board
            break;
        }
        co_await Seconds(1);
        // The word has to wait for the card's effect. If no card could be played, this is true at
        // once and the word follows all the same.
        co_await Until([&executor] { return !executor.IsBoosterExecuting(); });
        PlayWord();
    }

    std::string m_boosters;
};

// Plays a whole match. `playedByAnn` and `playedByBob` are the ids of their played cards, in order.
void ExpectTheSameOnBothDevices(const std::string& boostersOfAnn, const std::string& boostersOfBob,
                                std::string_view playedByAnn, std::string_view playedByBob)
{
    Log::Capture log;
    BoosterClient ann("ann", boostersOfAnn);
    BoosterClient bob("bob", boostersOfBob, ann.backend);
    // Steps both devices by a twentieth of a second in turn, so neither gets more than a frame
    // ahead. The limit counts simulated seconds: 30 allows about 600 steps for each. The condition
    // is asked again at the end, which tells success from a timeout.
    const auto runUntil = [&](const std::function<bool()>& condition, double limit) {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit && !condition(); time += Frame) {
            ann.Step(Frame);
            bob.Step(Frame);
        }
        return condition();
    };
    const auto isInRoom = [](BoosterClient& client) { return client.GetProcess() == "ConnectedToRoom"; };
    ASSERT_TRUE(runUntil([&] { return isInRoom(ann) && isInRoom(bob); }, 30));
    ann.EnterMatch();
    bob.EnterMatch();
    ASSERT_TRUE(runUntil([&] { return ann.isOver && bob.isOver; }, 1000));

    EXPECT_EQ(ann.turns, bob.turns);
    const std::string cards = ann.DescribeCards();
    EXPECT_EQ(cards, bob.DescribeCards());
    // The space and the line break enclose the ids, so "0102" isn't found within a longer order
    // such as "01020". Without played cards, the line must end right after the last card.
    EXPECT_NE(cards.find(" " + std::string(playedByAnn) + "\n"), std::string::npos) << cards;
    EXPECT_NE(cards.find(" " + std::string(playedByBob) + "\n"), std::string::npos) << cards;
    // A device logs one of these texts when it corrects its match after a turn.
    for (const char* repair : {"There is ", "Hand included", "Tile was", "Score did", "bonuses are", "out of sync"})
        EXPECT_FALSE(log.Contains(repair)) << "a device has corrected its match: " << repair;
}

} // namespace

TEST(BoosterMatch, CardsDoTheSameOnBothDevices)
{
    // Card 0 is played twice: "encore" makes it playable again, and "mirror" copies that.
    ExpectTheSameOnBothDevices("lucky_dice,encore,harvest", "whirlpool,mirror,new_hand", /*playedByAnn=*/"0102",
                               /*playedByBob=*/"0102");
}

TEST(BoosterMatch, CardsWhoseTargetsAreNeverChosenStayPlayable)
{
    ExpectTheSameOnBothDevices("spark,tide,twin", "first_aid,cold_snap,ember", /*playedByAnn=*/"", /*playedByBob=*/"");
}

TEST(BoosterMatch, CardsAreSilentOnceTheResultIsShown)
{
    const Log::Capture log;
    MatchClient client("ann");
    bool isOwnTurn = false;
    client.onOwnTurn = [&] { isOwnTurn = true; };
    client.EnterMatch(); // against a bot, as the client hasn't searched for an opponent
    const auto run = [&](double seconds) {
        for (double time = 0; time < seconds; time += 0.05)
            client.Step(0.05);
    };
    const auto countSounds = [&] {
        int count = 0;
        client.Do([&] {
            for (const char* sound : {"BOOSTER_THUNDER", "TILE_LAND", "BOOSTER_ACTIVATE"})
                count += Audio::CountPosted(sound);
        });
        return count;
    };
    for (int second = 0; second < 100 && !isOwnTurn; ++second)
        run(1);
    ASSERT_TRUE(isOwnTurn);
    // Sounds from the turns so far are counted too, so only the difference to this number matters.
    const int before = countSounds();
    client.Do([&] {
        const auto muse = std::make_shared<ExecutableBooster>();
        muse->m_boosterName = "muse";
        BoosterExecutor::Of(*client.flow)
            .ExecuteBooster(muse, BoosterEventType::OnActivete, /*executedByLocalPlayer=*/true,
                            /*executedByBot=*/false);
        BoosterCardManager::Of(client.flow->GetOpponentPlayer())
            .CreateBooster(muse->GetBooster())
            .RevealCard(); // the card burns two seconds later
    });
    run(1);
    EXPECT_EQ(countSounds(), before + 1) << "only the thunder of \"muse\" must have been heard";
    client.Do([&] {
        client.flow->GetGameState().SendPlayerResignedState();
        client.flow->GameOver();
    });
    // The card was revealed a second before the result, so its burning would fall about one second
    // into this wait.
    run(5);
    EXPECT_EQ(countSounds(), before + 1) << "a card was heard after the end of the match";
}
