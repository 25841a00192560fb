#include "platform/log/Log.h"
#include "platform/objects/Time.h"
#include "tests/support/AuthoredFiles.h"
#include "tests/support/MenuOfTest.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

// Shows and hides its object within a fixed time, by the same rules as the game's activators.
class SlowActivator : public CustomActivator {
public:
    void Show(std::optional<float>, ActivatorCallback callback) override { Play(/*show=*/true, std::move(callback)); }
    void Hide(ActivatorCallback callback) override
    {
        if (GetObject().IsActive() && !m_hiding) Play(/*show=*/false, std::move(callback));
    }
    bool IsActive() const override { return m_active; }

private:
    void Play(bool show, ActivatorCallback callback)
    {
        StopAllSequences();
        m_active = show;
        m_hiding = !show;
        CallLater(show ? m_showSeconds : m_hideSeconds, [this, show, callback] {
            m_hiding = false;
            if (callback) callback();
            if (!show) GetObject().SetActive(false);
        });
    }

    bool m_hiding = false;
    float m_showSeconds = 0.2f;
    float m_hideSeconds = 0.1f;
    PUBLISH(SlowActivator, CustomActivator, m_showSeconds, m_hideSeconds)
};
REGISTER_COMPONENT(SlowActivator)

// R is the root. S, D and E are full views; E isn't shown again after another full view has covered it. P and Q are
// popups. T (a popup) and U (a full view) have no animation.
constexpr const char* Views = R"({"children": [
    {"name": "R", "components": [{"type": "ViewController"}, {"type": "SlowActivator"}]},
    {"name": "S", "components": [{"type": "ViewController", "m_viewName": "TournamentPrizeLadder"}, {"type": "SlowActivator"}]},
    {"name": "D", "components": [{"type": "ViewController", "targetFramerate": "High"}, {"type": "SlowActivator"}]},
    {"name": "E", "components": [{"type": "ViewController", "shouldKeepInHistory": false}, {"type": "SlowActivator"}]},
    {"name": "P", "components": [{"type": "ViewController", "isPopup": true}, {"type": "SlowActivator"}]},
    {"name": "Q", "components": [{"type": "ViewController", "isPopup": true}, {"type": "SlowActivator"}]},
    {"name": "T", "components": [{"type": "ViewController", "isPopup": true}]},
    {"name": "U", "components": [{"type": "ViewController", "useModalShade": false}]},
    {"name": "navigation", "active": false, "components": [{"type": "NavigationManager", "rootViewController": "R"}]}]})";

// Records all events: "P+" will show, "P!" shown, "P-" will hide, "P." hidden. Those in brackets are the events that
// `NavigationManager` itself raises for popups.
struct NavigationTest : testing::Test {
    AuthoredFiles files{{"templates/views.json", Views}};
    World world;
    Log::Capture log;
    SceneObject* scene;
    NavigationManager* navigation;
    std::string events;

    NavigationTest()
    {
        scene = &AuthoredFiles::Make("views");
        for (const char* name : {"R", "S", "D", "E", "P", "Q", "T", "U"}) {
            ViewController& view = View(name);
            Note(view.OnWillShow, std::string(name) + "+");
            Note(view.OnShown, std::string(name) + "!");
            Note(view.OnWillHide, std::string(name) + "-");
            Note(view.OnHidden, std::string(name) + ".");
        }
        navigation = scene->Find("navigation")->GetComponent<NavigationManager>();
        NoteModal(navigation->OnModalWillShow, '+');
        NoteModal(navigation->OnModalShown, '!');
        NoteModal(navigation->OnModalWillHide, '-');
        NoteModal(navigation->OnModalHidden, '.');
        scene->Find("navigation")->SetActive(true);
        world.Run(0.5);
        events.clear();
    }

    ViewController& View(std::string_view name) { return *scene->Find(name)->GetComponent<ViewController>(); }
    void Note(Event<>& event, std::string note)
    {
        event.Add(scene, [this, note] { events += note + " "; });
    }
    void NoteModal(Event<ViewController&>& event, char sign)
    {
        event.Add(scene,
                  [this, sign](ViewController& view) { events += "[" + view.GetObject().GetName() + sign + "] "; });
    }

    // Carries out steps such as "S P,pop": "S" pushes the view S, "pop" pops the top one. Steps that are joined by ","
    // happen in the same frame; after each group, all animations end.
    void Do(const std::string& steps)
    {
        std::istringstream words(steps);
        for (std::string word; words >> word;) {
            std::istringstream parts(word);
            for (std::string part; std::getline(parts, part, ',');)
                if (part == "pop")
                    navigation->Pop();
                else if (part.starts_with("pop:"))
                    navigation->Pop(View(part.substr(4)));
                else if (part.starts_with("to:"))
                    navigation->PopToViewController(View(part.substr(3)));
                else if (part.starts_with("root:"))
                    navigation->SetViewControllerAsRoot(View(part.substr(5)));
                else if (part == "home")
                    navigation->PopToRoot();
                else if (part == "clear")
                    navigation->ClearStackExceptRootAndCurrent();
                else
                    navigation->Push(View(part));
            world.Run(1.5);
        }
    }
    std::string Visible() const
    {
        std::string names;
        for (size_t i = 0; i < scene->GetChildCount(); ++i)
            if (scene->GetChild(i).IsActive() && scene->GetChild(i).GetComponent<ViewController>())
                names += scene->GetChild(i).GetName();
        return names;
    }
};

} // namespace

TEST_F(NavigationTest, RaisesTheEventsOfEachPushAndPopInOrder)
{
    struct Case {
        const char* before; // the steps for `Do` that come first
        const char* steps;  // the steps for `Do` whose events are checked
        std::string events;
        std::string visible;
        std::string top;
    };
    const Case cases[] = {
        // A popup hides nothing. The navigation's event that it will show comes before the view's own.
        {"", "P", "[P+] P+ P! [P!] ", "RP", "P"},
        // The covered view's animation ends before that of the new view.
        {"", "S", "R- S+ R. S! ", "S", "S"},
        {"S P", "D", "S- P- D+ S. P. [P.] D! ", "D", "D"},
        {"S P D", "pop", "D- P+ S+ D. P! [P!] S! ", "SP", "P"},
        {"S P", "pop", "P- [P-] P. [P.] ", "S", "S"},
        // E is skipped when a full view above it is popped, but not when a popup is.
        {"E D", "pop", "D- R+ D. R! ", "R", "R"},
        {"E P", "pop", "P- [P-] P. [P.] ", "E", "E"},
        // Only the top popup and one view below it are hidden.
        {"S P Q", "D", "P- Q- D+ P. [P.] Q. [Q.] D! ", "SD", "D"},
        // The second push waits until the first animation of the first push has ended.
        {"", "S,D", "R- S+ R. S- D+ S. D! ", "D", "D"},
        // A view that is being pushed isn't pushed again, and a pop during another one is dropped.
        {"", "S,S,S", "R- S+ R. S! ", "S", "S"},
        {"S", "pop,pop", "S- R+ S. R! ", "R", "R"},
        {"S P", "pop:P", "P- [P-] P. [P.] ", "S", "S"},
        {"S P Q", "pop:P", "P- [P-] P. [P.] ", "SQ", "Q"},
        {"S", "pop:D", "", "S", "S"},         // isn't on the stack
        {"S D", "pop:S", "S- S. ", "D", "D"}, // covered already, so nothing is left to animate
        // If the view S below the popup P is popped, the root below S is shown.
        {"S P", "pop:S", "S- R+ S. R! ", "RP", "P"},
        {"S P D", "to:P", "D- P+ S+ D. P! [P!] S! ", "SP", "P"},
        {"", "pop", "", "R", "R"},
        {"S P", "to:S", "P- [P-] S+ P. [P.] S! ", "S", "S"},
        {"S D", "to:R", "D- S- S. R+ D. R! ", "R", "R"},
        // Pops the top view, then all others from the root up, and pushes the root again.
        {"S P", "home", "P- [P-] R- R. S- R+ P. [P.] R! S. ", "R", "R"},
        // S is on the stack already, and becomes its lowest view. D isn't, and is pushed first.
        {"S D", "root:S", "", "D", "D"},
        {"S", "root:D", "S- D+ S. D! ", "D", "D"},
        {"", "S,root:D", "R- S+ R. S- D+ S. D! ", "D", "D"},
        {"S P D", "clear pop", "D- R+ D. R! ", "R", "R"},
        // Without an animation a popup is shown at once, and hidden when the shade has faded out.
        {"", "T", "[T+] T+ T! [T!] ", "RT", "T"},
        {"T", "pop", "T- [T-] T. [T.] ", "R", "R"},
        // A popup that is pushed again is on the stack only once.
        {"P Q P", "pop", "P- [P-] P. [P.] ", "RQ", "Q"},
        // U is hidden at once, so the second push doesn't wait.
        {"U", "D,P", "U- U. D+ [P+] P+ D! P! [P!] ", "DP", "P"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(std::string(test.before) + " | " + test.steps);
        Do("home");
        Do(test.before);
        events.clear();
        Do(test.steps);
        EXPECT_EQ(events, test.events);
        EXPECT_EQ(Visible(), test.visible);
        EXPECT_EQ(navigation->CurrentView()->GetObject().GetName(), test.top);
        EXPECT_FALSE(navigation->IsRunningViewAction());
        if (navigation->GetRootViewController() != &View("R")) Do("root:R home");
    }
}

TEST_F(NavigationTest, PushesByNameAndSetsTheFrameRateOfTheTopView)
{
    EXPECT_TRUE(navigation->IsInitialised());
    navigation->Push(ViewNames::TournamentPrizeLadder);
    world.Run(1);
    EXPECT_EQ(navigation->CurrentView(), &View("S"));
    EXPECT_EQ(Time::GetTargetFrameRate(), 30);
    Do("D");
    EXPECT_EQ(Time::GetTargetFrameRate(), 60);
    Do("P");
    EXPECT_EQ(Time::GetTargetFrameRate(), 30);
    Do("pop");
    EXPECT_EQ(Time::GetTargetFrameRate(), 60) << "the frame rate is still that of the popped view";

    navigation->Push(ViewNames::OutOfCurrencyPopup); // no view here has this name
    EXPECT_TRUE(log.Contains("Could not find the view"));
    Do("to:D to:P"); // D is the top view, and P was popped
    EXPECT_TRUE(log.Contains("Target view is already active. Doing nothing."));
    EXPECT_TRUE(log.Contains("Target view not part of the view stack. Doing nothing."));
}

TEST_F(NavigationTest, AViewThatIsShownAgainWhileItsShadeFadesStaysVisible)
{
    Do("T");
    navigation->Pop();
    world.Run(0.1);
    View("T").Push(/*animated=*/true);
    world.Run(1);
    EXPECT_EQ(Visible(), "RT");
}

// A view that is removed during its animation never reports the end of it.
TEST_F(NavigationTest, ViewsThatAreRemovedDuringTheirAnimationDontBlockOthers)
{
    const auto pushThenRemove = [&](const char* name, const std::function<void(SceneObject&)>& remove) {
        navigation->Push(View(name));
        navigation->Push(View("D")); // waits
        world.Run(0.05);
        remove(View(name).GetObject());
        world.Run(1);
        EXPECT_FALSE(navigation->IsRunningViewAction()) << name;
        EXPECT_EQ(Visible(), "D") << name;
        Do("pop home");
    };
    pushThenRemove("P", [](SceneObject& view) { view.SetActive(false); });
    pushThenRemove("Q", [](SceneObject& view) { view.Destroy(); });
    EXPECT_EQ(Visible(), "R");

    navigation->Push(View("D"));
    world.Run(1);
    View("D").GetObject().Destroy();
    navigation->Pop(); // in the same frame
    EXPECT_EQ(navigation->CurrentView(), &View("R"));
}

TEST(Navigation, AClosingPopupGetsNoTaps)
{
    MenuOfTest menu;
    menu.OpenMenusWithoutPopups();
    menu.Tap("menu/pages/home/lantern", 1); // opens the profile
    menu.Tap("profile_view/close", 0.1);
    menu.Tap("profile_view/login", 1);
    EXPECT_EQ(menu.View(), "home") << "a button of the closing profile has opened another view";
}
