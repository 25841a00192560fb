#pragma once

#include "peers/backend/Catalogue.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "services/commerce/CommerceHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "tests/collection/ChoiceOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/TournamentWins.h"

#include <string>

// Enters tournaments by touch, and claims their prizes. No matches are played: tests only set their results.
//
// Most tests use the "LAKE CUP". Its tier "wood" pays 20, 50, 80, 120 and 160 coins for one to five wins, and 800 for
// twelve. Once a year, the third win brings 5 gems, and the fifth the tile back "TileBack_Leaf".
struct TournamentOfTest : ChoiceOfTest {
    static constexpr int HomePage = 2, TournamentsPage = 4;
    static constexpr double ClaimTime = 12; // seconds until a claimed prize has been shown
    static constexpr const char* Run = "menu/pages/tournaments/tournament_run";

    static const TWUserState& State() { return UserMethods::PlayerState(); }
    static bool ShowsRun() { return Scenes::Find(Run) && Find(Run).IsActive(); }
    static std::string InRun(const std::string& path) { return std::string(Run) + "/" + path; }

    // Returns the tournament with this title in the list.
    static SceneObject& FindTournament(std::string_view title)
    {
        SceneObject& list = Find("menu/pages/tournaments/list/content");
        for (size_t i = 0; i < list.GetChildCount(); ++i)
            if (list.GetChild(i).Find("title")->GetComponent<TextMesh>()->GetText() == title) return list.GetChild(i);
        throw std::runtime_error("the list has no tournament " + std::string(title));
    }
    static std::vector<SceneObject*> EnterButtons(std::string_view tournament)
    {
        std::vector<SceneObject*> buttons;
        SceneObject& tiers = *FindTournament(tournament).Find("tiers");
        for (size_t i = 0; i < tiers.GetChildCount(); ++i)
            if (SceneObject* button = tiers.GetChild(i).Find("enter")) buttons.push_back(button);
        return buttons;
    }
    // The tiers of the "LAKE CUP": "wood", whose first entry is free, and "iron", which costs 400 coins.
    static constexpr size_t WoodTier = 0, IronTier = 1;
    // `tier` is the tier's index in the list.
    void Enter(std::string_view tournament, size_t tier = 0) { TapOn(*EnterButtons(tournament).at(tier), 1.5); }

    static void SetWins(int32_t matches) { SetTournamentWins(*LocalPeers::Current().GetBackend(), matches); }
    // These two open the menus as after a match of the run, and let time pass: by default, until the result has been
    // shown.
    void ReturnFromWonMatch(double seconds = 9) { ReturnFromMatch(/*won=*/true, seconds); }
    void ReturnFromLostMatch(double seconds = 9) { ReturnFromMatch(/*won=*/false, seconds); }

    // Claims the prize of the run.
    void Claim() { Tap(InRun("claim"), ClaimTime); }
    // Does nothing if the current number of wins brings no one-time reward.
    void CollectOneTimeReward()
    {
        if (Find(InRun("wick/bubble")).IsActive()) Tap(InRun("wick/bubble/collect"), ClaimTime);
    }

    // Also makes the game use the device's clock instead of the backend's.
    static void SetDate(std::string_view date)
    {
        Preferences::Current().Set("forceLocalTime", 1);
        Time::SetUtcNow(*ReadDate(date));
    }

private:
    void ReturnFromMatch(bool won, double seconds)
    {
        EndTournamentMatch(*LocalPeers::Current().GetBackend(), won);
        Scenes::Load("Main");
        world.Run(seconds);
    }
};
