/*
 * Puts widgets on a canvas, from templates or short pieces of JSON, sends them touches, keys and
 * typed text, and compares their state and what their events report with what is expected. After
 * input the loop runs for a moment before a test looks at the result. Setters with Silently in
 * their name prepare a state without telling listeners. The content folder is set for the whole
 * program, whereas each test makes widgets of its own.
 */
#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/device/clipboard.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/ui_engine/canvas_fixture.h"

#include <cmath>

// All tests of this program have widgets, a theme and settings of their own, below "content": the game may change its
// own at any time.
class OwnContent : public testing::Environment
{
    void SetUp() override { Content::SetFolder(SOURCE_FOLDER "/tests/ui_engine/content"); }
};

// Registered while statics are set up, before main can start the tests. GoogleTest owns the object
// from here on and deletes it, so nothing else may.
static testing::Environment* const ownContent = testing::AddGlobalTestEnvironment(new OwnContent);

class WidgetTest : public CanvasTest
{
protected:
    SceneObject& Use(const char* name) { return Instantiate(std::string("widgets/") + name, &canvas->GetObject()); }

    void Tap(const SceneObject& object)
    {
        Pointer::Tap(object);
        loop.Run(0.1);
    }

    // Plays keys one after the other. Shift and Ctrl go down and stay down for the next other key
    // alone: "Ctrl A Ctrl X" holds Left Ctrl with A, lets go of both, then holds it again with X.
    // Without the second Ctrl, X would be an ordinary key.
    void Press(std::string_view keys)
    {
        for (std::string_view key : Split(keys, ' '))
        {
            if (key == "Shift" || key == "Ctrl")
            {
                Input::KeyDown("Left " + std::string(key));
                continue;
            }
            Input::KeyDown(key);
            loop.Run(0.02);
            Input::ReleaseAll();
        }
    }
};

class Till : public Component
{
public:
    static void Describe(Class<Till>& c);
    void Open() { throw Error("it is locked"); }
};

DESCRIBE(Till)
{
    c.Extends<Component>();
    c.Operation("Open", &Till::Open);
}

// Two listeners throw in one click, the one named in JSON and the one added in code. Both messages
// have to be in the log, so the first error must neither leave Click nor keep the second listener
// from its turn.
TEST_F(WidgetTest, AnErrorBehindAButtonNamesTheButton)
{
    Log::Capture log;
    SceneObject& button = Add(R"({"use": "widgets/button", "Till": {}, "Button": {"click": "Open"}})");
    button.Need<Button>().clicked.Add([] { throw Error("nobody is here"); });
    button.Need<Button>().Click();
    const std::string where = "Unhandled error in a click of '" + button.Path() + "': ";
    EXPECT_TRUE(log.Has(Severity::Error, where + "it is locked"));
    EXPECT_TRUE(log.Has(Severity::Error, where + "nobody is here"));
}

TEST_F(WidgetTest, OneThatUsesAnotherOffersTheSame)
{
    const int before = Templates::Problems();
    SceneObject& button = Add(R"({"use": "widgets/price_button", "label": "BUY", "price": "5"})");
    EXPECT_EQ(button.FindChild("Text")->Need<Label>().Text(), "BUY");
    EXPECT_EQ(button.FindChild("Price/Amount")->Need<Label>().Text(), "5");
    EXPECT_EQ(Templates::Problems(), before);
}

TEST_F(WidgetTest, SlidersFollowAFingerAndKeepToTheirRange)
{
    Slider& slider = Use("slider").Need<Slider>();
    std::vector<float> heard;
    slider.changed.Add(Callback<void(float)>([&](float value) { heard.push_back(value); }));
    slider.max = 10;
    slider.wholeNumbers = true;
    // Clamping comes before the comparison with the old value: 25 becomes 10 and is reported, 11
    // becomes 10 as well and is not.
    slider.Set(25);
    slider.Set(11); // no change
    // Ordinary comparisons with NaN are false, so plain clamping could let it through. The slider
    // makes 0 of it.
    slider.SetSilently(std::nanf(""));
    EXPECT_EQ(heard, std::vector<float>{10});
    EXPECT_EQ(slider.Value(), 0);
    heard.clear();

    Area track = Rect::Of(slider.GetObject())->ScreenArea();
    Input::TouchDown(0, track.Middle());
    loop.Run(0.1);
    EXPECT_EQ(slider.Value(), 5);
    Input::TouchMove(0, track.Middle() + glm::vec2(0, 400)); // it is still this finger's
    loop.Run(0.1);
    Input::TouchMove(0, track.high + 50.0f);
    loop.Run(0.1);
    EXPECT_EQ(heard, (std::vector<float>{5, 10}));
    Input::ReleaseAll();
}

TEST_F(WidgetTest, OfSiblingsOneIsOn)
{
    SceneObject& row = Add(R"({"RowLayout": {}, "children": {
        "a": {"use": "widgets/tab", "on": true}, "b": {"use": "widgets/tab"}, "c": {"use": "widgets/tab"}}})");
    // Strings together the names of all toggles that are on, so one comparison finds both
    // mistakes: two at once would give "ab", none at all an empty text.
    auto on = [&]
    {
        std::string names;
        for (Toggle* toggle : row.FindAll<Toggle>())
            names += toggle->IsOn() ? toggle->GetObject().name : "";
        return names;
    };
    loop.Step(0);
    EXPECT_EQ(on(), "a");
    Tap(*row.FindChild("b"));
    EXPECT_EQ(on(), "b");
    Tap(*row.FindChild("b"));
    EXPECT_EQ(on(), "b");
    EXPECT_EQ(row.FindChild("b")->Need<Image>().PictureName(), "tab_on");
}

TEST_F(WidgetTest, FieldsTakeWhatFitsTheirKind)
{
    InputField& field = Use("input_field").Need<InputField>();
    Tap(field.GetObject());
    struct Case
    {
        InputKind kind;
        const char* typed;
        const char* text;
        const char* shown;
    };
    // The line break is dropped, while the tag stays plain text. A whole number loses the point
    // and the letter, so -12.5a becomes -125; a number loses just the letter. A password gets one
    // dot for each character and not for each byte: ä takes two bytes in UTF-8, yet päss has four
    // dots.
    for (const Case& c : std::initializer_list<Case>{
             {InputKind::Text, "Vera\nLanza <b>", "VeraLanza <b>", "VeraLanza <b>"},
             {InputKind::Email, "Vera <véra@x.example>", "Vera <véra@x.example>", "Vera <véra@x.example>"},
             {InputKind::WholeNumber, "-12.5a", "-125", "-125"},
             {InputKind::Number, "-12.5a", "-12.5", "-12.5"},
             {InputKind::Password, "päss", "päss", "••••"}})
    {
        field.kind = c.kind;
        // Empties the field between cases but leaves it selected, so the one tap above is enough
        // for all of them.
        field.SetTextSilently("");
        Input::Type(c.typed);
        loop.Run(0.02);
        EXPECT_EQ(field.Text(), c.text);
        EXPECT_EQ(field.label->Text(), c.shown);
    }
}

TEST_F(WidgetTest, FieldsCopyAndPaste)
{
    InputField& field = Use("input_field").Need<InputField>();
    Tap(field.GetObject());
    field.SetTextSilently("vera");
    Press("Ctrl A Ctrl X");
    EXPECT_EQ(field.Text(), "");
    Press("Ctrl V");
    EXPECT_EQ(field.Text(), "vera");

    // Neither kind gives its text away: cutting leaves the field as it is, and the clipboard keeps
    // the "vera" from the steps above. NewPassword has to come last, because the check behind the
    // loop needs a field of this kind.
    for (const InputKind kind : {InputKind::Password, InputKind::NewPassword})
    {
        field.kind = kind;
        field.SetTextSilently("secret");
        EXPECT_EQ(field.label->Text(), kind == InputKind::NewPassword ? "secret" : "••••••");
        Press("Ctrl A Ctrl X");
        EXPECT_EQ(field.Text(), "secret");
        EXPECT_EQ(Clipboard::Text(), "vera") << "a password can't be copied";
    }
    Pointer::Select(nullptr);
    EXPECT_EQ(field.label->Text(), "••••••") << "he has written it";
    // The field has lost the selection and needs a new tap. Pasting into a password is allowed,
    // and drops the line break as typing does.
    Tap(field.GetObject());
    Clipboard::SetText("from elsewhere\n");
    Press("Ctrl A Ctrl V");
    EXPECT_EQ(field.Text(), "from elsewhere");
}

TEST_F(WidgetTest, KeysEditAField)
{
    InputField& field = Use("input_field").Need<InputField>();
    field.maxLength = 8;
    Tap(field.GetObject());
    EXPECT_EQ(field.GetObject().Need<Image>().statePicture, "input_field_active");
    struct Case
    {
        const char* keys;
        const char* typed;
        const char* text;
    };
    // In the third case, two steps left put the caret behind the d, Shift and Left select that
    // letter, and the dash takes its place: abc-ef. In the last one, only two of the six digits
    // fit into a length of 8.
    for (const Case& c : std::initializer_list<Case>{{"Backspace", "", "abcde"},
                                                     {"Home Delete", "x", "xbcdef"},
                                                     {"Left Left Shift Left", "-", "abc-ef"},
                                                     {"Left Left Shift Home", "", "abcdef"},
                                                     {"Home Shift End", "new", "new"},
                                                     {"Ctrl A Backspace", "", ""},
                                                     {"End", "123456", "abcdef12"}})
    {
        // Also puts the caret at the end again, wherever the last case left it; Backspace and Left
        // count on that.
        field.SetTextSilently("abcdef");
        Press(c.keys);
        Input::Type(c.typed);
        loop.Run(0.02);
        EXPECT_EQ(field.Text(), c.text) << c.keys;
    }
    // The face counts as two of the eight places and just one is free, so it is refused whole. Of
    // the composed 89 the 8 fits and the 9 is dropped.
    field.SetTextSilently("1234567");
    Input::Type("😀");
    loop.Run(0.02);
    EXPECT_EQ(field.Text(), "1234567") << "half a face is none";
    Input::Compose("89");
    loop.Run(0.02);
    EXPECT_EQ(field.Text(), "12345678");
    field.SetTextSilently("a😀");
    Press("Backspace");
    EXPECT_EQ(field.Text(), "a");

    field.SetTextSilently("😀a");
    // Caret(1) lies between the two halves of the face. The caret may not stay there, so the b
    // lands behind the face. The tap needs screen coordinates, hence the conversion from the
    // label's own.
    Pointer::Tap(*field.label->GetRect().LocalToScreen({field.label->Caret(1).x, 0}));
    Input::Type("b");
    loop.Run(0.02);
    EXPECT_EQ(field.Text(), "😀ba") << "a click on the middle of a face";
    field.SetTextSilently("a");

    std::string ended;
    field.ended.Add(Callback<void(const std::string&)>([&](const std::string& text) { ended = text; }));
    // Return reports the text and ends the editing: the b typed after it goes nowhere.
    Press("Return");
    EXPECT_EQ(ended, "a");
    Input::Type("b");
    loop.Run(0.02);
    EXPECT_EQ(field.Text(), "a");
}

TEST_F(WidgetTest, ADropdownOpensAndCloses)
{
    Dropdown& dropdown = Use("dropdown").Need<Dropdown>();
    dropdown.options = {{"one", ""}, {"two", ""}, {"three", ""}};
    dropdown.SetSilently(7);
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(dropdown.label->Text(), "three");
    int heard = -1;
    dropdown.changed.Add(Callback<void(int)>([&](int index) { heard = index; }));
    Tap(dropdown.GetObject());
    ASSERT_TRUE(dropdown.list->IsActive());
    // The entries are children of one parent in the order of the options, so child 1 is "two".
    Tap(*dropdown.item->GetObject().Parent()->Children()[1]);
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(dropdown.list->IsActive());
    Tap(dropdown.GetObject());
    Pointer::Tap(glm::vec2(5, 5));
    loop.Run(0.1);
    EXPECT_FALSE(dropdown.list->IsActive());

    // A long list opens where the chosen entry is.
    dropdown.options.resize(30, {"more", ""});
    dropdown.SetSilently(29);
    Tap(dropdown.GetObject());
    Tap(*dropdown.item->GetObject().Parent()->Children()[28]);
    EXPECT_EQ(heard, 28);

    // It stays on the screen.
    for (const char* json : {R"({"use": "widgets/dropdown", "rect": {"at": "bottom"}})",
                             R"({"use": "widgets/dropdown", "rect": {"at": "top"}})"})
    {
        Dropdown& other = Add(json).Need<Dropdown>();
        Tap(other.GetObject());
        Area seen = Rect::Of(*other.list)->ScreenArea();
        EXPECT_GE(seen.low.y, 0) << json;
        EXPECT_LE(seen.high.y, 500) << json;
        other.GetObject().DestroyNow();
    }
}

TEST_F(WidgetTest, FillsAreClampedAndSurviveWhatIsNoNumber)
{
    Image& image = Add(R"({"Image": {}})").Need<Image>();
    // Infinity is clamped to 1 like a large number. NaN has no nearer end and becomes 0.
    for (auto [set, fill] : std::initializer_list<std::pair<float, float>>{
             {0.5f, 0.5f}, {-1, 0}, {7, 1}, {std::nanf(""), 0}, {INFINITY, 1}})
    {
        image.SetFill(set);
        EXPECT_EQ(image.Fill(), fill);
    }
}

TEST_F(WidgetTest, EffectsWriteIntoLetters)
{
    Label& label = Add(R"({"Label": {"text": "a b"}})").Need<Label>();
    // The third character, as the space has an entry too. It is a copy, whose corners still tell
    // the first place after the vertex has moved.
    const TextCharacter last = label.Info().characters[2];
    label.Meshes()[last.mesh].positions[last.firstVertex].x = 77;
    loop.Step(0);
    EXPECT_EQ(label.Meshes()[last.mesh].positions[last.firstVertex].x, 77);
    label.color = {1, 0, 0, 1}; // moves nothing
    EXPECT_EQ(label.Meshes()[last.mesh].positions[last.firstVertex].x, 77);
    label.ResetMeshes();
    EXPECT_EQ(label.Meshes()[last.mesh].positions[last.firstVertex].x, last.corners[0].x);
}

TEST_F(WidgetTest, PressedButtonsGiveWayAndComeBack)
{
    SceneObject& button = Use("button");
    Input::TouchDown(0, Rect::Of(button)->ScreenArea().Middle());
    loop.Run(0.2);
    // Only bounds are checked while the button is held. After the release, scale and tint must be
    // back at exactly 1, with no remainder of the movement.
    EXPECT_LT(button.Local().scale.x, 0.98f);
    EXPECT_LT(button.Need<Image>().stateTint.r, 1);
    Input::ReleaseAll();
    loop.Run(0.3);
    EXPECT_EQ(button.Local().scale.x, 1);
    EXPECT_EQ(button.Need<Image>().stateTint.r, 1);
    button.Need<Button>().SetInteractable(false);
    EXPECT_EQ(button.Need<Image>().statePicture, "button_disabled");
}

TEST_F(WidgetTest, LettersHaveTheLabelsColorOrTheirOwn)
{
    // Capitals turn ß into SS, so two characters of the text become three letters, and both S take
    // the label's color.
    Label& label = Add(R"({"Label": {"color": "#00FF00", "capitals": true, "text": "ß<color=#FF0000FF>b</color>"}})")
                       .Need<Label>();
    auto colors = [&]
    {
        std::string all;
        for (const TextCharacter& letter : label.Info().characters)
        {
            glm::u8vec4 color = label.Meshes()[letter.mesh].colors[letter.firstVertex];
            all += char(letter.code) + Format(" {0} {1} {2}, ", color.r, color.g, color.b);
        }
        return all;
    };
    EXPECT_EQ(colors(), "S 0 255 0, S 0 255 0, B 255 0 0, ");
    label.color = {0, 0, 1, 0.5f};
    EXPECT_EQ(colors(), "S 0 0 255, S 0 0 255, B 255 0 0, ");
}
