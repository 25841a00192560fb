/*
 * Writes small JSON templates and scenes to disk, builds objects from them, and checks what comes
 * out: where references point, which values win, which layers are inherited, when a scene replaces
 * another, and which faults are reported. `Body`, `Face` and `Smile` give the templates fields of
 * several kinds to fill. `TemplateTest` points `Resources` at a folder of its own, so a test must
 * write its files before it asks for them by name.
 */
#include "platform/files/Resources.h"
#include "platform/log/Log.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/text/Guid.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

class Face;

// Puts a reference inside a struct inside a list, so that copying has to find references below the
// top level of a component too.
struct Part {
    std::string name;
    Ref<Face> face;
    FIELDS(Part, name, face)
};

class Body : public Component {
public:
    // JSON gives an object's path here, and the reference ends up at the `Face` component of that
    // object.
    Ref<Face> m_face;
    Ref<SceneObject> m_outside;
    std::vector<Ref<SceneObject>> m_objects;
    std::vector<Part> m_parts;
    Color m_color;
    int m_count = 1;
    PUBLISH(Body, Component, m_face, m_outside, m_objects, m_parts, m_color, m_count)
};
REGISTER_COMPONENT(Body)

class Face : public Component {
public:
    std::string m_text;
    PUBLISH(Face, Component, m_text)
};
REGISTER_COMPONENT(Face)

class Smile : public Face {
    int m_width = 1;
    PUBLISH(Smile, Face, m_width)
};
REGISTER_COMPONENT(Smile)

// Reads templates and scenes from a temporary folder, into which a test writes them.
struct TemplateTest : testing::Test {
    // Is read before the constructor's body changes the folder, so the destructor can put it back
    // for the tests that follow.
    std::filesystem::path originalFolder = Resources::Folder();
    std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();

    TemplateTest() { Resources::SetFolder(folder); }
    ~TemplateTest() override
    {
        Resources::SetFolder(originalFolder);
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& path, const std::string& text)
    {
        // A file stream doesn't create missing folders. The temporary stream below closes at the
        // end of its statement, so the file is complete when `Write` returns.
        std::filesystem::create_directories((folder / path).parent_path());
        std::ofstream(folder / path) << text;
    }
};

} // namespace

TEST_F(TemplateTest, CopiesReferToTheirOwnParts)
{
    Write("templates/tile.json", R"({"position": [3, 4], "rotation": 90, "components": [
        {"type": "Body", "m_face": "turn/face", "m_parts": [{"name": "a", "face": "turn/face"}], "m_color": "FF0000"}],
        "children": [{"name": "turn", "children": [{"name": "face", "components": [{"type": "Smile", "m_text": "Q", "m_width": 2}]}]}]})");
    // A name in "set" is PATH.FIELD, or PATH:COMPONENT.FIELD, which is needed if several components have the field. The
    // root's path is ".", so ".:Body.m_count" is a field of the root's `Body`.
    Write("templates/row/pair.json", R"({"children": [
        {"template": "tile", "name": "one", "set": {"turn/face.m_text": "R", "turn.position": [1, 1], ".:Body.m_count": 7}},
        {"template": "tile", "name": "two"}]})");
    World world;
    SceneObject& pair = SceneObject::Instantiate("pair");
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});

    const Body& one = *pair.Find("one")->GetComponent<Body>();
    Face* face = pair.Find("one/turn/face")->GetComponent<Face>();
    // "turn/face" counts from the root of the tile, so in "one" it must lead to the face of "one",
    // not to that of "two" or of the template.
    EXPECT_EQ(one.m_face.Get(), face);
    EXPECT_EQ(one.m_parts.at(0).face.Get(), face);
    EXPECT_EQ(one.m_color, Color::Hex(0xFF0000));
    EXPECT_EQ(one.m_count, 7);
    EXPECT_EQ(face->m_text, "R");
    // "two" has no "set" and keeps the template's "Q", so the "R" for "one" hasn't changed the
    // shared template.
    EXPECT_EQ(pair.Find("two")->GetComponent<Body>()->m_face->m_text, "Q");

    face->m_text = "changed";
    // Copies the living object with its present values: the text is "changed", not the "R" or "Q"
    // of the files. The reference inside it moves to the clone's own face.
    SceneObject& clone = SceneObject::Instantiate(*pair.Find("one"), Vector3(5, 5, 5));
    EXPECT_EQ(clone.GetComponent<Body>()->m_face->m_text, "changed");
    EXPECT_NE(clone.GetComponent<Body>()->m_face.Get(), face);
    EXPECT_EQ(clone.GetTransform().GetPosition(), Vector3(5, 5, 5));
}

TEST_F(TemplateTest, ChildrenInheritTheLayerOfTheirParent)
{
    Write("templates/button.json", R"({"children": [{"name": "label"}, {"name": "light", "layer": "Glow"}]})");
    // The layer passes into the nested template: "label" names none and gets "Popup" from two
    // levels up, while "light" keeps its own.
    Write("templates/popup.json", R"({"layer": "Popup", "children": [{"template": "button", "name": "ok"}]})");
    World world;
    const SceneObject& popup = SceneObject::Instantiate("popup");
    EXPECT_EQ(popup.Find("ok/label")->GetLayer(), "Popup");
    EXPECT_EQ(popup.Find("ok/light")->GetLayer(), "Glow");
}

TEST_F(TemplateTest, ScenesAreBuiltWholeBeforeTheyReplaceTheCurrentOne)
{
    // A path that begins with "/" begins at the top of the scene.
    Write("templates/first.json", R"({"components": [{"type": "Body", "m_outside": "/second/inner"}]})");
    Write("templates/second.json", R"({"tag": "T", "children": [{"name": "inner"}]})");
    // "first" comes before "second" but refers into it, so its path can be resolved only once both
    // templates of the scene are built.
    Write("scenes/Main.json", R"({"templates": ["first", "second"]})");
    Write("scenes/Other.json", R"({"templates": ["second"]})");
    Write("scenes/Last.json", R"({"templates": ["second"]})");
    World world;
    Ref<SceneObject> kept = SceneObject::Create("kept");
    kept->KeepAcrossScenes();
    Scenes::Load("Main");
    EXPECT_EQ(Scenes::GetCurrent(), "") << "the scene has changed before the end of the frame";
    world.Step();
    EXPECT_EQ(Scenes::GetCurrent(), "Main");
    ASSERT_EQ(Scenes::Roots().size(), 3u) << "expects the kept object and the two of the scene";
    EXPECT_EQ(Scenes::FindComponent<Body>()->m_outside.Get(), Scenes::FindWithTag("T")->Find("inner"));

    const auto held = Scenes::LoadInBackground("Other", Scenes::HoldActivation);
    world.Run(0.1);
    EXPECT_TRUE(held->IsLoaded());
    EXPECT_EQ(Scenes::GetCurrent(), "Main") << "a held scene was shown before `Activate`";
    // Asking for another scene drops the one that is held, even though that has finished loading.
    Scenes::LoadInBackground("Last");
    EXPECT_TRUE(held->IsDropped());
    held->Activate(); // has no effect any more
    world.Run(0.1);
    EXPECT_EQ(Scenes::GetCurrent(), "Last");
    EXPECT_EQ(Scenes::Roots().size(), 2u);
    EXPECT_TRUE(kept);
}

TEST_F(TemplateTest, ReferencesIntoTheSceneCanBeMixedWithOthers)
{
    Write("templates/hand.json", R"({"children": [{"name": "slot"}], "components": [
        {"type": "Body", "m_objects": ["/board", "slot", "."], "m_outside": "/board"}]})");
    // "..m_outside" is the field m_outside of the nested template's root, whose path is ".".
    Write("templates/board.json", R"({"children": [
        {"template": "hand", "name": "hand", "set": {"..m_outside": "hand/slot"}}]})");
    World world;
    SceneObject& board = SceneObject::Instantiate("board");
    const SceneObject& hand = *board.Find("hand");
    const Body& body = *hand.GetComponent<Body>();
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
    // The list keeps the order of the JSON: the root of the board, the hand's child, and the hand
    // itself for ".".
    EXPECT_EQ(body.m_objects, (std::vector<Ref<SceneObject>>{board, hand.Find("slot"), *board.Find("hand")}));
    // "hand/slot" is written in board.json and so counts from the board; it wins over the "/board"
    // that hand.json gives.
    EXPECT_EQ(body.m_outside.Get(), hand.Find("slot")) << "the nested template's value has replaced the outer one's";
}

TEST_F(TemplateTest, ErrorsNameTheFileThePathAndTheCause)
{
    // "m_cuont" and "Bdoy" are misspelt on purpose.
    Write("templates/bad.json", R"({"components": [{"type": "Body", "m_face": "nowhere", "m_cuont": 1, "m_count": "x"}],
        "children": [{"name": "a", "components": [{"type": "Bdoy"}]}, {"name": "a"}, {"template": "gone"},
                     {"template": "bad"}, {"name": "b", "active": "no", "children": {}}], "set": {}})");
    // Ends in the middle of a list, so it can't be parsed and yields a single fault.
    Write("templates/cut.json", R"({"components": [)");
    World world;
    Log::Capture log;
    // One call must gather all ten faults of the file instead of stopping at the first.
    Template::Get("bad");
    Template::Get("cut");
    const std::vector<const char*> faults = {"templates/bad.json: components[0].m_face: there is no object \"nowhere\"",
                                             "components[0].m_cuont: Body publishes no m_cuont",
                                             "components[0].m_count: ",
                                             "children[0].components[0]: there is no component class \"Bdoy\"",
                                             "children[1]: a sibling",
                                             "children[2].template: there is no template gone",
                                             "children[3].template: bad would contain itself",
                                             "children[4].active: ",
                                             "children[4].children: ",
                                             "set: ",
                                             "templates/cut.json: "};
    for (const char* fault : faults)
        EXPECT_TRUE(log.Contains(fault)) << fault;
    // With each expected fault found above, an equal number leaves no room for further ones, such
    // as a fault reported twice.
    EXPECT_EQ(Template::Faults().size(), faults.size());
}
