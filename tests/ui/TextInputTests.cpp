/*
 * Types into the game's own text field through a simulated keyboard and checks its text, label,
 * caret, events and visible parts. The fixture reads the real template, places two fields and a
 * send button below each other, and writes the first field's events into one string, so that a
 * test can compare their order as well as their number. Tap selects a field or button by its
 * height on the screen. After that, the keyboard's text goes to the selected field, and the
 * helpers read what a player would see.
 */
#include "platform/drawing/Camera.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Operations.h"
#include "platform/objects/World.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/InputCamera.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "tests/support/AuthoredFiles.h"
#include "ui/input/TextInputTW.h"

namespace {

class ListenerOfTest : public Component {
public:
    void CountCall() { ++calls; }
    int calls = 0;
    // Makes the method callable by its name, which the first field has as a plain string in its
    // template.
    OPERATIONS(Component, CountCall)
    PUBLISH(ListenerOfTest, Component)
};
REGISTER_COMPONENT(ListenerOfTest)

constexpr float LabelStart = -230 + 3; // the field's left edge, and the caret's gap

// Two text fields of the game: the first at y = 0, the second, for a password, at -200. The send button is at -400.
// In `set`, ".." stands before the names of the text field's own members.
struct TextInputTest : testing::Test {
    // The fields are copies of the game's template with a few members set, so a change to that
    // template can change the results here.
    AuthoredFiles files{
        {"clips/caret.json", "{}"}, // replaces the clip that the game's text field plays
        {"templates/text_field.json", TemplateText("text_field")},
        {"templates/fields.json",
         R"({"children": [
            {"template": "text_field", "name": "first", "set": {"..sendBtn": "send", "..emptyDisplayText": "Write",
             "..m_sendMessageTarget": "send", "..SendMessageOnTextChangeMethodName": "CountCall"}},
            {"template": "text_field", "name": "second", "position": [0, -200], "set": {"..isPasswordField": true,
             "..passwordChar": ""}},
            {"name": "send", "position": [0, -400], "components": [{"type": "BoxCollider"}, {"type": "ClickableItem"},
             {"type": "ListenerOfTest"}]}]})"},
    };
    World world;
    Ref<SceneObject> fields;
    Ref<TextInputTW> field;
    std::string events;

    static std::string TemplateText(const std::string& name)
    {
        // The path is relative to the working directory. A file that can't be opened gives an
        // empty string, not an error.
        std::ifstream file("assets/templates/ui/" + name + ".json");
        return {std::istreambuf_iterator<char>(file), {}};
    }
    TextInputTest()
    {
        SceneObject& camera = SceneObject::Create("camera");
        camera.AddComponent<Camera>();
        camera.AddComponent<InputCamera>();
        fields = AuthoredFiles::Make("fields");
        field = Field("first");
        // Only the first field has handlers, so nothing the second field does appears in `events`.
        field->OnTextChange.Add(field.Get(), [this](TextInputTW&) { events += "change "; });
        field->OnTextFinishedEditing.Add(field.Get(), [this](TextInputTW&) { events += "finished "; });
        field->OnSendButtonPressed.Add(field.Get(), [this] { events += "send "; });
        world.Step();
    }
    TextInputTW* Field(const char* name) const { return fields->Find(name)->GetComponent<TextInputTW>(); }
    void Tap(float y)
    {
        Touch::Tap(0, y);
        world.Run(0.1);
    }
    bool Shows(const char* part) const
    {
        const SceneObject& object = *field->GetObject().Find(part);
        const Renderer* renderer = object.GetComponent<Renderer>();
        // A part can be hidden in two ways: its object is inactive, or its renderer is disabled.
        // One without a renderer counts as shown while it is active.
        return object.IsActive() && (!renderer || renderer->IsEnabled());
    }
    std::string Label(const TextInputTW& input) const { return input.GetInputLabel().GetText(); }
    float CursorX() const { return field->GetObject().Find("cursor")->GetTransform().GetLocalPosition().x; }
};

} // namespace

TEST_F(TextInputTest, GetsTypedTextWhileItIsSelected)
{
    EXPECT_TRUE(Shows("placeholder") && Shows("rest"));
    EXPECT_EQ(field->GetObject().Find("placeholder")->GetComponent<TextMesh>()->GetText(), "Write");
    Keyboard::Type("x");
    EXPECT_EQ(field->GetText(), "") << "the field gets text before it is selected";

    Tap(0);
    EXPECT_TRUE(field->IsFocus() && Shows("cursor") && Shows("active"));
    EXPECT_FALSE(Shows("placeholder") || Shows("rest"));
    Keyboard::Type("Grüß");
    // The last letter takes two bytes in UTF-8, and one key press has to remove both.
    Keyboard::Press(EditKey::Backspace);
    EXPECT_EQ(field->GetText(), "Grü");
    // Typing four letters at once is a single change, and the backspace is the second. The
    // listener gets one call for each as well.
    EXPECT_EQ(events, "change change ");
    EXPECT_EQ(fields->Find("send")->GetComponent<ListenerOfTest>()->calls, 2);

    Tap(-400); // the send button
    // The button lies outside the field, so the tap also ends the editing, but the send event has
    // to come first.
    EXPECT_EQ(events, "change change send finished ");
    // The placeholder stays hidden after the editing, because the field isn't empty. It comes back
    // only when the text is cleared.
    EXPECT_FALSE(Keyboard::IsOpen() || Shows("cursor") || Shows("placeholder"));
    field->SetText("");
    EXPECT_TRUE(Shows("placeholder"));
}

TEST_F(TextInputTest, IsDeselectedByAPressElsewhereAndByKeys)
{
    struct Case {
        std::function<void()> deselect;
        bool opensSecond; // the second field has the keyboard then
    };
    const Case cases[] = {{[&] { Tap(300); }, false}, // beside the fields
                          {[&] { Tap(-200); }, true}, // the second field
                          {[&] { Field("second")->SetFocus(); }, true},
                          {[&] { Keyboard::Press(EditKey::Done); }, false},
                          {[&] {
                               Touch::PressBack();
                               world.Step();
                           },
                           false},
                          {[&] { field->SetFocus(false); }, false}};
    for (const Case& test : cases) {
        // The case before may have left the keyboard with the second field. Without this, its
        // effects would reach into the next case.
        Field("second")->SetFocus(false);
        Tap(0);
        Tap(0); // a second tap doesn't deselect the field
        EXPECT_TRUE(field->IsFocus());
        // Forgets what the preparation raised, so that exactly one "finished" can come from the
        // step under test.
        events.clear();
        test.deselect();
        EXPECT_EQ(events, "finished ") << "case " << &test - cases;
        EXPECT_FALSE(field->IsFocus());
        EXPECT_EQ(Keyboard::IsOpen(), test.opensSecond) << "case " << &test - cases;
    }
}

TEST_F(TextInputTest, CutsLongTextsAndShowsThePartAroundTheCaret)
{
    Tap(0);
    // The first letters take two bytes each in UTF-8, so the text is longer in bytes than in
    // characters, and the limit of 30 has to count characters.
    Keyboard::Type("ääääääääääWWWWWWWWWWWWWWWWWWWWX"); // 31 letters
    EXPECT_EQ(CountCharacters(field->GetText()), 30u);
    EXPECT_EQ(Keyboard::GetText(), field->GetText()) << "the keyboard still has the letters that were cut off";
    const std::string label = Label(*field);
    EXPECT_LT(label.size(), field->GetText().size());
    // The caret is behind the last letter, so the label shows the end of the text, as much as fits
    // into 460 units.
    EXPECT_TRUE(field->GetText().ends_with(label));
    EXPECT_LE(field->GetInputLabel().GetEstimatedBounds().Width(), 460);

    Keyboard::Press(EditKey::Home);
    // The label and the caret follow a moved caret in the next frame.
    world.Step();
    EXPECT_TRUE(field->GetText().starts_with(Label(*field))) << "the label doesn't show the text at the caret";
    EXPECT_NEAR(CursorX(), LabelStart, 0.1);
    // Without focus, the label goes back to the end of the text, although the caret was last at
    // its start.
    field->SetFocus(false);
    EXPECT_EQ(Label(*field), label);
}

TEST_F(TextInputTest, AlignsItsTextAndCaret)
{
    constexpr float length = 460;
    Tap(0);
    Keyboard::Type("ab");
    const float width = field->GetInputLabel().GetEstimatedBounds().Width();
    field->SetAlignment(Anchor::MiddleRight);
    // The caret stays behind the text, whose right end is now the end of the line, at -227 + 460 =
    // 233.
    EXPECT_NEAR(CursorX(), LabelStart + length, 0.1);
    field->SetAlignment(Anchor::MiddleCenter);
    // Centred text begins (length - width) / 2 from the left and ends its own width later, which
    // is (length + width) / 2.
    EXPECT_NEAR(CursorX(), LabelStart + (length + width) / 2, 0.1);
    field->SetAlignment(Anchor::MiddleLeft);
    EXPECT_NEAR(CursorX(), LabelStart + width, 0.1);
}

TEST_F(TextInputTest, ShowsTheCaretAfterSpacesAndOnTheSecondLine)
{
    Tap(0);
    Keyboard::Type("ab");
    const float behindWord = CursorX();
    EXPECT_NEAR(behindWord, LabelStart + field->GetInputLabel().GetEstimatedBounds().Width(), 0.1);
    Keyboard::Type("  ");
    const float behindSpaces = CursorX();
    // Spaces at the end have to move the caret too, though no letter follows them.
    EXPECT_GT(behindSpaces, behindWord + 5);
    Keyboard::Press(EditKey::Left);
    world.Step();
    // One step to the left passes one of two equally wide spaces, so the caret stands in the
    // middle.
    EXPECT_NEAR(CursorX(), (behindWord + behindSpaces) / 2, 0.1); // between the two spaces

    field->GetInputLabel().SetWrapWidth(200);
    // Setting the text puts the caret at its end, which is on the second line, so the width of the
    // last line gives its x.
    field->SetText("some words on two lines");
    const Transform& cursor = field->GetObject().Find("cursor")->GetTransform();
    EXPECT_EQ(field->GetInputLabel().GetLineCount(), 2);
    EXPECT_NEAR(CursorX(), LabelStart + field->GetInputLabel().GetLastLineWidth(), 0.1);
    constexpr float FontSize = 34, LineHeight = 1.2f * FontSize;
    // The two lines are centred on y = 0. Each is 1.2 * 34 = 40.8 high, so the middle of the
    // second is at -20.4.
    EXPECT_NEAR(cursor.GetLocalPosition().y, -LineHeight / 2, 0.1) << "the caret isn't on the second line";
}

TEST_F(TextInputTest, PasswordsAreMasked)
{
    TextInputTW& password = *Field("second");
    password.SetText("åäö1");
    // One star for each character, not for each byte: the first three letters take two bytes each
    // in UTF-8.
    EXPECT_EQ(Label(password), "****"); // also stands for an empty `passwordChar`
    EXPECT_EQ(password.GetText(), "åäö1");
}

TEST_F(TextInputTest, MeasuresTheOnScreenKeyboard)
{
    Tap(0);
    world.Run(1);
    EXPECT_FALSE(field->RecievedTochKeyboardSize()) << "a real keyboard was measured";
    // The height is set while the field is selected, so it has to notice the keyboard without
    // being tapped again.
    Keyboard::SetHeight(80); // so low that it is still sliding in: the next time, it is measured again
    world.Run(0.1);
    EXPECT_EQ(field->GetKeyboardHeight(), 80);
    field->SetFocus(false);
    Keyboard::SetHeight(500);
    Tap(0);
    world.Run(1);
    // Selecting the field again replaces the 80 from before by the new height.
    EXPECT_EQ(field->GetKeyboardHeight(), 500);
    EXPECT_TRUE(field->RecievedTochKeyboardSize());
}

TEST_F(TextInputTest, IsDeselectedAfterItWasHidden)
{
    Tap(0);
    field->GetObject().SetActive(false);
    // Hiding the field has to close the keyboard at once, as no frame passes before this check.
    EXPECT_FALSE(Keyboard::IsOpen());
    field->GetObject().SetActive(true);
    EXPECT_TRUE(Shows("placeholder") && Shows("rest"));
    EXPECT_FALSE(Shows("cursor") || Shows("active"));
    EXPECT_EQ(events, "") << "hiding the field has raised an event, as if the player had finished";
    // The field has to work again after it was hidden, so it must not keep a state that makes it
    // believe it is still selected.
    field->SetFocus();
    Keyboard::Type("again");
    EXPECT_EQ(field->GetText(), "again");
}
