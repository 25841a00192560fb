/*
 * Lets a test find a tournament in the list by its title, enter one of its tiers by touch, and
 * hand match results to the run. The results go to the local backend, and loading the scene "Main"
 * again then brings the player back to the menus. The list is read from the scene, so its page has
 * to exist before a cup is looked up.
 */
#pragma once

#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "services/commerce/CommerceHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "tests/collection/ChoiceOfTest.h"
#include "tests/support/NetworkOfTest.h"
#include "tests/support/TournamentWins.h"

#include <string>

// Tournaments, by touch. Matches are played elsewhere: only their results come in.
struct CupOfTest : ChoiceOfTest {
    static constexpr const char* Run = "menu/pages/tournaments/tournament_run";

    static const TWUserState& State() { return UserMethods::PlayerState(); }
    // `Scenes::Find` is asked first, so a run that isn't in the scene counts as not shown.
    static bool ShowsRun() { return Scenes::Find(Run) && Find(Run).IsActive(); }
    static std::string InRun(const std::string& path) { return std::string(Run) + "/" + path; }

    // By the tournament's title in the list.
    static SceneObject& Cup(std::string_view title)
    {
        SceneObject& list = Find("menu/pages/tournaments/list/content");
        for (size_t i = 0; i < list.GetChildCount(); ++i)
            if (list.GetChild(i).Find("title")->GetComponent<TextMesh>()->GetText() == title) return list.GetChild(i);
        throw std::runtime_error("there is no " + std::string(title));
    }
    static std::vector<SceneObject*> EnterButtons(std::string_view cup)
    {
        // Tiers without a button are left out, so an index counts buttons, not tiers: if only the
        // second tier has one, its index is 0.
        std::vector<SceneObject*> buttons;
        SceneObject& tiers = *Cup(cup).Find("tiers");
        for (size_t i = 0; i < tiers.GetChildCount(); ++i)
            if (SceneObject* button = tiers.GetChild(i).Find("enter")) buttons.push_back(button);
        return buttons;
    }
    // Throws `std::out_of_range` if the cup has no such button, which tests can expect of a closed
    // tournament.
    void Enter(std::string_view cup, size_t tier) { TapOn(*EnterButtons(cup).at(tier), 1.5); }

    static void Win(int32_t matches) { HaveWon(*LocalPeers::Current().GetBackend(), matches); }
    void ReturnFromMatch(bool won, double seconds = 9)
    {
        // The result has to be in before the menus load, as they show the run anew.
        EndTournamentMatch(*LocalPeers::Current().GetBackend(), won);
        Scenes::Load("Main");
        world.Run(seconds);
    }
    // Takes what this number of wins brings once a year, if there is anything.
    void Collect()
    {
        if (Find(InRun("wick/bubble")).IsActive()) Tap(InRun("wick/bubble/collect"), 12);
    }
};
