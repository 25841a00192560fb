#include "platform/log/Log.h"
#include "platform/objects/Random.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Singleton.h"
#include "platform/objects/Time.h"

#include <gtest/gtest.h>

#include <ctime>
#include <map>

namespace {

const WorldValue<std::vector<std::string>> s_calls;

// Records in `s_calls` which of its hooks are called, and runs the function that a test has set for a hook in `m_at`.
class Witness : public Component {
public:
    std::string m_label = "?"; // until `AddWitness` has set another, which is after OnWake and OnEnable
    std::map<std::string, std::function<void(Witness&)>> m_at;

private:
    void Note(const char* what)
    {
        s_calls->push_back(m_label + " " + what);
        if (const auto found = m_at.find(what); found != m_at.end()) found->second(*this);
    }
    void OnWake() override { Note("wake"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnFocus(bool hasFocus) override { Note(hasFocus ? "focus" : "blur"); }
    void OnQuit() override { Note("quit"); }
    PUBLISH(Witness, Component, m_label)
};
REGISTER_COMPONENT(Witness)

class OnlyOne : public Singleton<OnlyOne> {
    PUBLISH(OnlyOne, Singleton<OnlyOne>)
};
REGISTER_COMPONENT(OnlyOne)

using Calls = std::vector<std::string>;
Calls TakeCalls() { return std::exchange(*s_calls, {}); }

Witness& AddWitness(SceneObject& object, const char* label)
{
    Witness& witness = object.AddComponent<Witness>();
    witness.m_label = label;
    return witness;
}

} // namespace

TEST(World, AnotherBecomesCurrentWhenTheCurrentOneEnds)
{
    auto first = std::make_unique<World>(), second = std::make_unique<World>(), third = std::make_unique<World>();
    third.reset();
    EXPECT_EQ(&World::Current(), second.get());
    first.reset();
    EXPECT_EQ(&World::Current(), second.get()) << "the end of a world that wasn't current has changed the current one";
    second.reset();
    EXPECT_FALSE(World::HasCurrent());
}

TEST(World, ComponentsThatAreCreatedWhileItQuitsNeverWake)
{
    World world;
    AddWitness(SceneObject::Create("a"), "a").m_at["destroy"] = [](Witness&) {
        AddWitness(SceneObject::Create("late"), "late");
    };
    TakeCalls();
    world.Quit();
    EXPECT_EQ(TakeCalls(), (Calls{"a quit", "a disable", "a destroy"}));
}

TEST(ComponentHooks, AreCalledInOrder)
{
    World world;
    SceneObject& object = SceneObject::Create("a");
    object.SetActive(false);
    Witness& witness = AddWitness(object, "a");
    EXPECT_EQ(TakeCalls(), Calls{}) << "a hook was called on an inactive object";

    object.SetActive(true);
    EXPECT_EQ(TakeCalls(), (Calls{"a wake", "a enable"})) << "OnStart was called before the next step";
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"a start", "a update", "a late"}));

    witness.SetEnabled(false);
    world.Step();
    witness.SetEnabled(true);
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"a disable", "a enable", "a update", "a late"}))
        << "OnStart was called again when the component was enabled again";

    witness.SetEnabled(false);
    Scenes::SetFocus(false);
    EXPECT_EQ(TakeCalls(), (Calls{"a disable", "a blur"})) << "OnFocus wasn't called for a disabled component";
    object.SetActive(false);
    Scenes::SetFocus(true);
    EXPECT_EQ(TakeCalls(), Calls{}) << "OnFocus was called for a component of an inactive object";
    object.SetActive(true);
    world.Quit();
    EXPECT_EQ(TakeCalls(), (Calls{"a quit", "a destroy"})); // no "a disable": the component is disabled already
}

// An object that starts a frame later would be drawn once before it is in place.
TEST(ComponentHooks, StartWithinTheFrameThatCreatesTheComponent)
{
    World world;
    int made = 0;
    AddWitness(SceneObject::Create("a"), "a").m_at["update"] = [&](Witness&) {
        if (made++ == 0) AddWitness(SceneObject::Create("b"), "b");
    };
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"? wake", "? enable", "a start", "a update", "? wake", "? enable", "b start",
                                  "a late", "b late"}));
}

TEST(ComponentHooks, WakeMayDisableOrDestroyTheNextComponents)
{
    World world;
    SceneObject& object = SceneObject::Create("object");
    object.SetActive(false);
    Witness& first = AddWitness(object, "a");
    AddWitness(object, "b");
    Witness& disabled = AddWitness(object, "c");
    Witness& ended = AddWitness(object, "d");
    first.m_at["wake"] = [&](Witness&) {
        disabled.SetEnabled(false);
        SceneObject::Destroy(ended);
    };
    object.SetActive(true);
    // The disabled component wakes, but isn't enabled.
    EXPECT_EQ(TakeCalls(), (Calls{"a wake", "a enable", "b wake", "b enable", "c wake"}));
}

TEST(ComponentHooks, DisableAndDestroyMayChangeTheTree)
{
    World world;
    SceneObject& object = SceneObject::Create("object");
    SceneObject& outgoing = SceneObject::Create("outgoing", &object);
    SceneObject& incoming = SceneObject::Create("incoming");
    Witness& first = AddWitness(object, "a");
    AddWitness(object, "b");
    AddWitness(outgoing, "outgoing");
    AddWitness(incoming, "incoming");
    TakeCalls();
    // The OnDisable of "a" destroys the object. Meanwhile the OnDestroy of "a" moves "outgoing" out of the object, and
    // "incoming" into it.
    first.m_at["disable"] = [](Witness& self) { self.GetObject().Destroy(); };
    first.m_at["destroy"] = [&](Witness&) {
        outgoing.SetParent(nullptr);
        incoming.SetParent(&object);
    };
    object.SetActive(false);
    // "incoming" gets an inactive parent, and so is disabled at once.
    EXPECT_EQ(TakeCalls(),
              (Calls{"a disable", "a destroy", "incoming disable", "b disable", "b destroy", "incoming destroy"}));
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"outgoing start", "outgoing update", "outgoing late"}));
}

TEST(ComponentHooks, MayDestroyOrDeactivateTheirOwnObject)
{
    World world;
    SceneObject& object = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &object);
    Witness& witness = child.AddComponent<Witness>();
    Ref<Witness> ref = witness;
    Ref<SceneObject> childRef = child;
    witness.m_at["update"] = [&](Witness& self) {
        object.Destroy();
        EXPECT_FALSE(ref);
        EXPECT_FALSE(childRef);
        EXPECT_FALSE(Ref<SceneObject>(object)) << "a new Ref refers to a destroyed object";
        EXPECT_EQ(child.GetComponent<Witness>(), nullptr);
        EXPECT_EQ(self.m_label, "?") << "the component's memory was freed during its own hook";
    };
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"? wake", "? enable", "? start", "? update", "? disable", "? destroy"}));
    EXPECT_TRUE(Scenes::Roots().empty());

    // A component that deactivates its object in OnWake is never enabled.
    SceneObject& other = SceneObject::Create("other");
    other.SetActive(false);
    other.AddComponent<Witness>().m_at["wake"] = [](Witness& self) { self.GetObject().SetActive(false); };
    other.SetActive(true);
    world.Step();
    EXPECT_EQ(TakeCalls(), (Calls{"? wake"}));
}

TEST(SceneObject, CanBeDestroyedLaterOrAtTheEndOfTheFrame)
{
    World world;
    Ref<SceneObject> atEnd = SceneObject::Create("a");
    Ref<SceneObject> later = SceneObject::Create("b");
    atEnd->DestroyAtEndOfFrame();
    later->DestroyLater(0.5f);
    EXPECT_TRUE(atEnd);
    world.Step();
    EXPECT_FALSE(atEnd);
    world.Run(0.4);
    EXPECT_TRUE(later);
    world.Run(0.15);
    EXPECT_FALSE(later);
}

TEST(Event, MayBeChangedOrDestroyedByItsSubscribers)
{
    World world;
    struct Counter : Object {
        int sum = 0;
        void Add(int number) { sum += number; }
    };
    auto event = std::make_unique<Event<int>>();
    auto a = std::make_unique<Counter>(), b = std::make_unique<Counter>(), late = std::make_unique<Counter>();
    event->Add(a.get(), &Counter::Add);
    event->Add(a.get(), [&](int) {
        b.reset();
        event->Add(late.get(), &Counter::Add);
    });
    event->Add(b.get(), &Counter::Add);
    (*event)(1);
    EXPECT_EQ(a->sum, 1);
    EXPECT_EQ(late->sum, 0) << "a subscriber was called by the call during which it was added";

    event->Remove(a.get()); // removes only lambdas
    event->Remove(a.get(), &Counter::Add);
    event->Add(late.get(), [&](int) { event.reset(); });
    event->Add(a.get(), &Counter::Add);
    (*event)(1);
    EXPECT_EQ(late->sum, 1);
    EXPECT_EQ(a->sum, 1) << "a destroyed event has gone on calling its subscribers";
}

TEST(Time, AllClocksFollowTheSteps)
{
    World world;
    const int64_t utc = Time::UtcNow();
    world.Run(4);
    EXPECT_NEAR(Time::Now(), 4, 1e-6);
    EXPECT_EQ(Time::Milliseconds(), 4000);
    EXPECT_EQ(Time::UtcNow() - utc, 4000);
}

TEST(Time, FollowsTheMachinesClockInRealTime)
{
    World world({.inRealTime = true});
    Time::SetUtcNow(0); // as if the machine had slept since 1970
    world.Step(0);
    EXPECT_NEAR(static_cast<double>(Time::UtcNow()), static_cast<double>(std::time(nullptr)) * 1000, 5000)
        << "the wall clock is off by more than 5 seconds";
}

TEST(Transform, StaysInPlaceUnderAnotherParent)
{
    World world;
    SceneObject& parent = SceneObject::Create("parent");
    parent.GetTransform().SetLocalPosition({10, 0, 0});
    parent.GetTransform().SetLocalEulerAngles({0, 0, 90});
    parent.GetTransform().SetLocalScale(2);
    SceneObject& child = SceneObject::Create("child");
    child.GetTransform().SetLocalPosition({10, 4, 0});
    // The parent's x axis points up. The child is 4 units above the parent: 2 in the parent's units.
    child.SetParent(&parent);
    const auto near = [](Vector3 a, Vector3 b) { return glm::length(a - b) < 1e-3f; };
    EXPECT_TRUE(near(child.GetTransform().GetLocalPosition(), {2, 0, 0}));
    EXPECT_TRUE(near(child.GetTransform().GetLocalEulerAngles(), {0, 0, 270}));
    EXPECT_TRUE(near(child.GetTransform().GetPosition(), {10, 4, 0}));
    parent.GetTransform().SetLocalPosition({0, 0, 0});
    EXPECT_TRUE(near(child.GetTransform().GetPosition(), {0, 4, 0}));

    for (const Vector3 angles : {Vector3(20, 130, 250), Vector3(300, 10, 5), Vector3(90, 30, 0)})
        EXPECT_TRUE(near(ToEulerAngles(FromEulerAngles(angles)), angles)) << "the angles that begin with " << angles.x;
}

TEST(Singleton, IsTheFirstActiveComponentUntilThatIsDestroyed)
{
    World world;
    EXPECT_EQ(OnlyOne::Instance(), nullptr);
    SceneObject& first = SceneObject::Create("first");
    first.SetActive(false);
    first.AddComponent<OnlyOne>();
    EXPECT_EQ(OnlyOne::Instance(), nullptr) << "a component that has never woken was found";

    OnlyOne& second = SceneObject::Create("second").AddComponent<OnlyOne>();
    first.SetActive(true);
    EXPECT_EQ(OnlyOne::Instance(), &second);
    second.GetObject().SetActive(false);
    EXPECT_EQ(OnlyOne::Instance(), &second) << "the singleton changed when its object was deactivated";

    {
        World other;
        EXPECT_EQ(OnlyOne::Instance(), nullptr) << "a world has the singleton of another";
    }
    second.GetObject().Destroy();
    EXPECT_EQ(OnlyOne::Instance(), first.GetComponent<OnlyOne>());
}

TEST(Random, GivesTheSameNumbersForTheSameSeed)
{
    World world;
    Random::Seed(7);
    std::vector<int32_t> numbers;
    for (int i = 0; i < 5; ++i)
        numbers.push_back(Random::Range(0, 100));
    World other({.randomSeed = 7});
    for (const int32_t number : numbers)
        EXPECT_EQ(Random::Range(0, 100), number);
    EXPECT_EQ(numbers, (std::vector<int32_t>{29, 97, 40, 88, 14}))
        << "boosters would differ between two devices with different versions of the game";
    EXPECT_EQ(Random::Range(5, 5), 5);
}
