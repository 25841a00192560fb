#pragma once

#include "match/players/PlayerInfoDisplay.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Template.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"
#include "services/player/TarnwickUser.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

// A match with everything around the board, such as the players' portraits and the buttons. It has cameras, so that it
// can be drawn and touched.
class HudOfTest : public MatchOfTest {
public:
    explicit HudOfTest(const std::vector<std::string>& words = {}) : MatchOfTest(words)
    {
        for (const char* name : {"match_scenery", "menu_cameras", "gallery_systems"}) // the last one has the languages
            SceneObject::Instantiate(name);
        SceneObject::Instantiate("match_popups", &table).SetName("popups");
        player.GetUser()->username = "Runa";
        opponent.GetUser()->username = "Bartholomew Quill";
        world.Step();
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
    }

    // Ends the previous turn first. The player on this device has the turns with an even index.
    void BeginTurn(int index)
    {
        if (index > 0) {
            player.StartSequence(flow.GetCurrentTurn()->GetPlayer()->LockInSubmission());
            flow.OnTurnEnd(*flow.GetCurrentTurn());
        }
        (index % 2 == 0 ? static_cast<GamePlayer&>(player) : opponent).SetTurnStart(index);
        MatchOfTest::BeginTurn(index);
        world.Run(0.5);
    }
    void ShowPortraits()
    {
        for (auto* panel : table.GetComponentsInChildren<PlayerInfoDisplay>())
            panel->ShowProfilePicture();
        world.Run(2);
    }
    void Tap(float x, float y)
    {
        Touch::Tap(x, y);
        world.Run(0.1);
    }

    // Finds the component in the object at the path, or below that object. Without a path, searches the whole match.
    template <class T>
    T& Find(std::string_view path = "") const
    {
        SceneObject* object = path.empty() ? &table : table.Find(path);
        return *object->GetComponentInChildren<T>(IncludeInactive);
    }
    // Returns the text that the player sees at the path: "" while it is hidden.
    std::string TextAt(std::string_view path) const
    {
        const TextMesh& text = Find<TextMesh>(path);
        return text.IsActiveAndEnabled() ? text.GetText() : "";
    }
};
