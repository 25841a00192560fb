/*
 * Plays one match between two simulated devices that share a backend, and saves pictures of one
 * device shortly after entering, with a word laid out, and after the end. Time passes only when
 * the test steps both devices, so waiting for an event and letting seconds go by use the same
 * loop. The test's turn callback holds a word back for the middle picture, and the test itself
 * must then submit it.
 */
#include "platform/drawing/Screen.h"
#include "platform/log/Log.h"
#include "tests/support/MatchClient.h"

#include <gtest/gtest.h>

namespace {

constexpr double Frame = 1.0 / 20;

// Saves pictures of a match between two people on screens of several shapes.
class MatchPictures : public testing::Test {
protected:
    MatchPictures()
    {
        Introduce(runa, "Runa", 1250);
        Introduce(quill, "Bartholomew Quill", 640);
    }
    // Sets name and trophies twice, in the backend's records and in the device's own copy. The
    // user is read first so that the other fields are kept.
    static void Introduce(MatchClient& player, const std::string& name, int32_t trophies)
    {
        Players& players = player.backend->GetPlayers();
        TarnwickUser user = *players.ReadPublic(player.id);
        user.userNameForTag = name;
        players.Update(player.id, user);
        players.WriteDocument(player.id, "public_client_read_write_type",
                              R"({"trophies":)" + std::to_string(trophies) + "}");
        player.Do([&] {
            UserMethods::Player()->userNameForTag = name;
            UserMethods::PublicPlayerState().trophies = trophies;
        });
    }
    // The limit counts simulated seconds. The condition is evaluated again after the loop, so it
    // must bear repeated calls.
    bool RunUntil(const std::function<bool()>& condition, double limit = 300)
    {
        for (double time = 0; time < limit && !condition(); time += Frame)
            for (MatchClient* player : {&runa, &quill})
                player->Step(Frame);
        return condition();
    }
    void Run(double seconds)
    {
        RunUntil([] { return false; }, seconds);
    }
    // Saves what Runa's device shows, on screens of four shapes.
    void Save(const std::string& name)
    {
        const std::pair<const char*, Vector2> shapes[] = {
            {"_9x20", {720, 1600}}, {"_4x3", {1024, 768}}, {"_16x9", {1280, 720}}, {"_9x16", {750, 1334}}};
        for (const auto& [suffix, size] : shapes) {
            runa.Do([&] { Screen::SetSize(size); });
            // Two frames pass at the new size before the picture is taken.
            Run(0.1);
            runa.Do([&] { EXPECT_TRUE(std::filesystem::exists(Screen::Save(name + suffix))); });
        }
    }

    Log::Capture log;
    // Must be declared before quill, whose constructor takes this backend.
    MatchClient runa{"runa"};
    MatchClient quill{"quill", runa.backend};
};

} // namespace

TEST_F(MatchPictures, AreSavedOfAWholeMatch)
{
    for (MatchClient* player : {&runa, &quill})
        player->FindOpponent("freeze_time,first_aid,meteor");
    ASSERT_TRUE(RunUntil([&] { return runa.GetProcess() == "ConnectedToRoom"; }, 30));
    runa.Do([] { Screen::DrawOffscreen(); });
    runa.EnterMatch();
    quill.EnterMatch();
    Run(2.7);
    Save("match_versus");

    // In runa's turn that is the seventh or eighth of the match, a word lies on the board but isn't submitted.
    bool isLaid = false;
    // Turns count from 0: with even turns runa plays 0, 2 and 4 and lays in 6; with odd ones she
    // lays in 7.
    runa.onOwnTurn = [&] {
        if (runa.begunTurns.back() < 6) return runa.PlayWord();
        if (runa.begunTurns.back() < 8) return runa.LayWord([&] { isLaid = true; });
        runa.PlayWord();
    };
    ASSERT_TRUE(RunUntil([&] { return isLaid; }));
    Run(3);
    Save("match");
    runa.Do([&] { runa.flow->SubmitLocalPlayer(runa.id, /*timeRanOut=*/false); });
    ASSERT_TRUE(RunUntil([&] { return runa.isOver; }));
    Run(8);
    Save("match_result");
}
