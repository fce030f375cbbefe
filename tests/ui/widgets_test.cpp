/*
 * Makes widgets from their templates and drives them as a player would, through taps, typing and
 * passing time, then reads back labels, active states and places. Other tests build components
 * directly from JSON or add them to world objects: lists, tabs, counting amounts, markers, model
 * surfaces and the fitter for the safe area. A step of 0 seconds lets them react without moving
 * time on. Language, screen size and event listeners outlast a test, so the tests that change them
 * set them anew at their end.
 */
#include "engine/core/content.h"
#include "engine/device/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "engine/sound/sound.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/framework/events/event_manager.h"
#include "game/ui/motion/shader_data.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/panels/safe_region_fitter.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/widgets/button_tabs.h"
#include "game/ui/widgets/pooled_scroll_rect.h"
#include "game/ui/widgets/ui_button_audio_trigger.h"
#include "game/ui/widgets/world_space_to_screen_space.h"
#include "tests/draw/canvas_painter_fixture.h"

#include <map>

// The widgets that screens are assembled from.
class GameWidgetTest : public CanvasTest
{
protected:
    SceneObject& Use(const std::string& name) { return Instantiate("widgets/" + name, &canvas->GetObject()); }
};

TEST_F(GameWidgetTest, AllCanBeUsed)
{
    // Problems is a running count that may not start at 0, so only its growth matters.
    const int before = Templates::Problems();
    for (const std::string& path : Content::List("templates/widgets", ".json"))
    {
        std::string name = path.substr(path.rfind('/') + 1);
        SceneObject& widget = Use(name.substr(0, name.size() - 5));
        loop.Step(0);
        // A widget without a width would be there but couldn't be seen or pressed.
        EXPECT_GT(Rect::Of(widget)->Size().x, 0) << path;
        widget.DestroyNow();
    }
    EXPECT_EQ(Templates::Problems(), before);
}

TEST_F(GameWidgetTest, ControlsAnswerFingersAndKeys)
{
    auto tap = [&](const SceneObject& object)
    {
        loop.Run(0.5); // else it would be a double click
        Pointer::Tap(object);
        loop.Run(0.1);
    };
    // "label" and "price" are parameters of the template, which carries them to the labels inside.
    SceneObject& price = Add(R"({"use": "widgets/price_button", "label": "BUY", "price": "5"})");
    EXPECT_EQ(price.FindChild("Text")->Need<Label>().Text(), "BUY");
    EXPECT_EQ(price.FindChild("Price/Amount")->Need<Label>().Text(), "5");
    price.DestroyNow();

    Slider& slider = Use("slider").Need<Slider>();
    const Rect& knob = *Rect::Of(*slider.GetObject().FindChild("Track/Way/Knob"));
    const float left = knob.ScreenArea().low.x;
    // Two pixels inside the upper right corner, so the tap still hits the slider and lies at the
    // end of its way.
    Pointer::Tap(Rect::Of(slider.GetObject())->ScreenArea().high - 2.0f);
    loop.Run(0.1);
    EXPECT_EQ(slider.Value(), 1);
    EXPECT_GT(knob.ScreenArea().low.x, left + 100);
    slider.GetObject().DestroyNow();

    InputField& field = Use("input_field").Need<InputField>();
    // Typing reaches the field only after a tap has chosen it.
    tap(field.GetObject());
    Input::Type("Vera");
    loop.Run(0.1);
    EXPECT_EQ(field.GetObject().FindChild("Line/Text")->Need<Label>().Text(), "Vera");
    EXPECT_EQ(field.GetObject().Need<Image>().statePicture, "input_field_active");
    field.GetObject().DestroyNow();

    Dropdown& dropdown = Use("dropdown").Need<Dropdown>();
    dropdown.options.resize(30, {"more", ""});
    dropdown.options[28].text = "chosen";
    // The last of 30 options is set without telling anybody, so that the list opens at its end and
    // row 28 is in view for the tap.
    dropdown.SetSilently(29);
    tap(dropdown.GetObject());
    tap(*dropdown.item->GetObject().Parent()->Children()[28]); // the list opens where the last choice is
    EXPECT_EQ(dropdown.GetObject().FindChild("Text")->Need<Label>().Text(), "chosen");
    EXPECT_FALSE(dropdown.list->IsActive());
}

TEST_F(GameWidgetTest, AnExplanationGoesWithTheNextTapWhichPressesNothingBelowIt)
{
    SceneObject& screen = Add(R"({"children": {
        "Buy": {"use": "widgets/button", "rect": {"at": "center"}},
        "Elsewhere": {"use": "widgets/button", "rect": {"at": "bottom left"}},
        "Tip": {"use": "widgets/tooltip", "active": false, "rect": {"at": "center"}, "text": "What a level brings"}}})");
    // Tip and Buy share the centre, so a tap on Buy meets the open tip first. Elsewhere lies apart
    // from both.
    SceneObject& buy = *screen.FindChild("Buy");
    SceneObject& tip = *screen.FindChild("Tip");
    SceneObject& elsewhere = *screen.FindChild("Elsewhere");
    std::string pressed;
    buy.Need<Button>().clicked.Add([&] { pressed += "buy "; });
    // Returns what the tap pressed and empties the record, so each tap is judged by itself.
    auto tap = [&](const SceneObject& object)
    {
        Pointer::Tap(object);
        loop.Run(1);
        return std::exchange(pressed, "");
    };
    elsewhere.Need<Button>().clicked.Add([&] { tip.SetActive(true); });
    tap(elsewhere);
    EXPECT_TRUE(tip.IsActive()) << "the tap that opens it doesn't close it";
    // The first tap only closes the tip. The same tap once more, with the tip gone, reaches the
    // button.
    EXPECT_EQ(tap(buy), "");
    EXPECT_FALSE(tip.IsActive());
    EXPECT_EQ(tap(buy), "buy ");

    tip.SetActive(true);
    loop.Run(0.1);
    // This is the corner where Elsewhere lies. A tap that went through to it would open the tip
    // again.
    Pointer::Tap(glm::vec2(5, 5));
    loop.Run(0.1);
    EXPECT_FALSE(tip.IsActive());
}

TEST_F(GameWidgetTest, LongListsKeepOnlyTheRowsThatAreSeen)
{
    // 500 in height and 100 for each row make five rows that fit, and a sixth for when the top one
    // is cut.
    SceneObject& widget = Add(R"({"use": "widgets/pooled_list", "rect": {"size": [412, 500]},
                                  "row": "template:widgets/text", "rowSize": 100})");
    PooledScrollRect& list = *widget.FindInChildren<PooledScrollRect>();
    ScrollView& view = *widget.FindInChildren<ScrollView>();
    std::vector<int> setUp;
    // The list calls this when it gives a row a new placement, and setUp records which placements
    // were asked for.
    auto show = [&](SceneObject& row, int placement)
    {
        row.Need<Label>().SetText(ToText(placement));
        setUp.push_back(placement);
    };
    auto seen = [&]
    {
        loop.Step(0);
        // Rows hang downwards with negative offsets, so the sign is turned to sort them from top
        // to bottom. The row at 300 must then say "3".
        std::map<float, std::string> texts; // by the place where they stand
        for (const Ref<SceneObject>& row : view.content->GetObject().Children())
            texts[-Rect::Of(*row)->Offset().y] = row->Need<Label>().Text();
        std::string rows;
        for (const auto& [place, text] : texts)
        {
            rows += text + " ";
            EXPECT_EQ(ToText(place / 100), text);
        }
        return rows;
    };

    list.Init(20, show);
    EXPECT_EQ(seen(), "0 1 2 3 4 5 ");
    const Label& second = view.content->GetObject().FindChild("text_02")->Need<Label>();
    EXPECT_EQ(second.Text(), "1");
    // 1 is the top and 0 the bottom. 20 rows are 2000 high, of which 500 are seen, so 0.5 begins
    // at 750 and shows rows 7 to 12.
    view.SetNormalizedPosition({0, 0.5f});
    EXPECT_EQ(seen(), "7 8 9 10 11 12 ");
    setUp.clear();
    // 0.56 * 1500 = 840 lies below row 7, so its object moves to the other end and becomes row 13.
    view.SetNormalizedPosition({0, 0.44f});
    EXPECT_EQ(seen(), "8 9 10 11 12 13 ");
    EXPECT_EQ(setUp, std::vector<int>{13}); // the others stay as they are
    // The same object that first showed 1, so rows are used again and not made anew.
    EXPECT_EQ(second.Text(), "13");
    view.SetNormalizedPosition({0, 0});
    // Five rows would fill the view at the very end. The sixth is taken from above, as there is
    // none below 19.
    EXPECT_EQ(seen(), "14 15 16 17 18 19 ");

    // A second Init starts again from the top, and rows beyond the new count no longer stand in
    // the content.
    list.Init(3, show);
    EXPECT_EQ(seen(), "0 1 2 ");
    list.Init(0, show);
    EXPECT_EQ(seen(), "");
}

TEST_F(GameWidgetTest, TabsOpenTheirPages)
{
    // defaultSelected counts from 0, so 1 is the second tab and PageB opens without a tap.
    SceneObject& screen = Add(R"({
        "ButtonTabs": {"defaultSelected": 1, "toggleElements": [{"tab": "Tabs/A", "body": "PageA"}, {"tab": "Tabs/B", "body": "PageB"}]},
        "children": {
            "Tabs": {"use": "widgets/tabs", "children": {"A": {"use": "widgets/tab"}, "B": {"use": "widgets/tab"}}},
            "PageA": {}, "PageB": {}}})");
    auto open = [&]
    {
        loop.Run(0.1);
        return std::string(screen.FindChild("PageA")->IsActive() ? "A" : "") +
               (screen.FindChild("PageB")->IsActive() ? "B" : "");
    };
    ButtonTabs& tabs = screen.Need<ButtonTabs>();
    EXPECT_EQ(open(), "B");
    Pointer::Tap(*screen.FindChild("Tabs/A"));
    EXPECT_EQ(open(), "A");
    // There is no tab 7. All pages close, and none stays open from before.
    tabs.ButtonEvent_SetButtonAsActive(7);
    EXPECT_EQ(open(), "");
    tabs.SetDefaultButtonActive();
    EXPECT_EQ(open(), "B");
    // With true, the default tab that is already open is closed.
    tabs.SetDefaultButtonActive(true);
    EXPECT_EQ(open(), "");
}

TEST_F(GameWidgetTest, AmountsCountUpAndEndExactly)
{
    UI_LerpText& amount = Add(R"({"Label": {}, "UI_LerpText": {"lerpTime": 2}})").Need<UI_LerpText>();
    const Label& label = amount.GetObject().Need<Label>();
    int complete = 0;
    auto count = [&] { ++complete; };
    amount.Set(200, count);
    loop.Run(1);
    // Half of the 2 seconds have passed, so the amount is about halfway from 0 to 200.
    EXPECT_NEAR(amount.CurrentValue(), 100, 4);
    loop.Run(1.1);
    EXPECT_EQ(label.Text(), "200");
    EXPECT_EQ(complete, 1);

    amount.Set(50, count); // down at once
    EXPECT_EQ(label.Text(), "50");
    // The third argument lets an amount count down as well: from 50 to 0 it is near 25 after 1 of
    // 2 seconds.
    amount.Set(0, count, true);
    loop.Run(1);
    EXPECT_NEAR(amount.CurrentValue(), 25, 2);
    // Hiding the object cuts the counting short, and the label must show the final amount at once.
    amount.GetObject().SetActive(false);
    EXPECT_EQ(label.Text(), "0");
    // Neither the jump to 50 nor the count that was cut short has called back.
    EXPECT_EQ(complete, 1);
}

TEST_F(GameWidgetTest, ButtonsAreHeard)
{
    EventManager::Init();
    SceneObject& button = Add(R"({"use": "widgets/button", "UI_Button_AudioTrigger": {"uISoundType": "UI_Purchase"}})");
    std::vector<UISoundType> heard;
    EventManager::Listen<UISoundType>([&](const UISoundType& sound) { heard.push_back(sound); });
    button.Need<Button>().Click();
    EXPECT_EQ(heard, std::vector{UISoundType::UI_Purchase});
    // Out of the way, so that the tap below meets the tab alone.
    button.SetActive(false);
    Pointer::Tap(Add(R"({"use": "widgets/tab"})"));
    loop.Run(0.1);
    EXPECT_EQ(heard, (std::vector{UISoundType::UI_Purchase, UISoundType::UI_In}));

    Sound::Capture sounds;
    // The click names a method and its argument, so PlayAudio is called with "UI_In".
    SceneObject& bell = Add(R"({"BasicAudioPlay": {}, "Button": {"click": ["PlayAudio", "UI_In"]}})");
    bell.Need<Button>().Click();
    // A name of nothing but blanks plays no sound and isn't recorded.
    bell.Need<BasicAudioPlay>().PlayAudio(" ");
    EXPECT_EQ(sounds.Played(), std::vector<std::string>{"UI_In"});
    // The listener above holds a reference to heard, which ends with this test.
    EventManager::Init();
}

TEST_F(GameWidgetTest, AllThatRefuseATapShakeAndStandAsBefore)
{
    Add(R"({ "RefusalShake": {} })");
    const std::vector<SceneObject*> refusing = {&Use("button"), &Use("close_button")};
    const glm::quat tilted = glm::angleAxis(0.5f, glm::vec3(0, 0, 1));
    // One control is tilted from the start, so the shake must lead back to the control's own
    // rotation and not simply to none.
    refusing[1]->SetLocalRotation(tilted);
    auto rotations = [&] { return std::pair(refusing[0]->Local().rotation, refusing[1]->Local().rotation); };
    const auto before = rotations();
    // The second refusal comes while the first shake still runs. If it took the shaken angle for
    // the place of rest, the control would stay crooked.
    for (int quickTap = 0; quickTap < 2; ++quickTap)
    {
        for (SceneObject* control : refusing)
            Pointer::Refuse(*control);
        loop.Run(0.05);
        EXPECT_NE(rotations().first, before.first);
        EXPECT_NE(rotations().second, before.second);
    }
    loop.Run(0.5);
    EXPECT_EQ(rotations(), before);
}

TEST_F(GameWidgetTest, MarkersStayOverWhatTheyFollow)
{
    SceneObject& eye = world.NewObject("Camera");
    eye.tag = "MainCamera";
    Camera& camera = eye.Add<Camera>();
    camera.orthographic = true;
    // The view is 10 units high on 500 pixels.
    camera.size = 5; // 100 pixels are 2 units
    eye.SetPosition({0, 0, -10});
    SceneObject& car = world.NewObject("Car");
    SceneObject& marker = Add(R"({"rect": {"size": [10, 10]}, "WorldSpaceToScreenSpace": {}})");
    marker.Need<WorldSpaceToScreenSpace>().parent = &car;
    // The second place must be seen at 500 + 2 * 50 = 600 and 250 + 1 * 50 = 300. Its depth of 3
    // changes nothing, as the camera is orthographic.
    for (glm::vec3 place : {glm::vec3(0), glm::vec3(2, 1, 3)})
    {
        car.SetPosition(place);
        loop.Step(0);
        glm::vec2 seen = Rect::Of(marker)->ScreenArea().Middle();
        EXPECT_NEAR(seen.x, 500 + place.x * 50, 0.1f);
        EXPECT_NEAR(seen.y, 250 + place.y * 50, 0.1f);
    }
}

TEST_F(GameWidgetTest, StatesOfModelsAreSetByName)
{
    Model& model = world.NewObject("House").Add<Model>();
    StateShader state;
    state.Target = &model;
    // The last property is unknown to the model, and the two before it must be set all the same.
    state.Properties = {{.Property = "_Color", .ColorValue = {1, 0, 0, 1}},
                        {.Property = "_GP1EmissiveStrength01", .FloatValue = 0.25f},
                        {.Property = "_Nothing", .FloatValue = 5}};
    state.RefreshShader();
    EXPECT_EQ(glm::vec3(model.color), glm::vec3(1, 0, 0));
    EXPECT_EQ(model.glow, 0.25f);
    // Asking for the value of an unknown property gives nothing back, even with a model to ask.
    state.Properties[2].TargetMesh = &model;
    EXPECT_FALSE(state.Properties[2].CurrentValue());
}

TEST_F(GameWidgetTest, SurfacesAreAnimated)
{
    Model& model = world.NewObject("House").Add<Model>();
    model.color = {0, 0, 1, 1};
    // The first curve rises from 0 to 1 within 1 second. The other starts only at 0.5 with 3 and
    // ends at 1 with 4.
    const Curve second({{0, 0}, {1, 1}}), late({{0.5f, 3}, {1, 4}});
    // Without showCurve, the curve tells how far to go from the present value to the given one: a
    // quarter of the way from blue to red is 0.25 red and 0.75 blue. With showCurve, the curve's
    // own value is set.
    Task<> play = PlayShaderAnims(
        {{.TargetMesh = &model, .Property = "_Color", .ColorValue = {1, 0, 0, 1}, .CurveValue = second},
         {.TargetMesh = &model, .Property = "_GP1EmissiveStrength01", .showCurve = true, .CurveValue = late},
         {.TargetMesh = &model,
          .Property = "_TINTG",
          .ColorValue = glm::vec4(0),
          .showCurve = true,
          .CurveValue = second},
         {.TargetMesh = &model, .Property = "_Transparency", .FloatValue = 0, .CurveValue = second}});
    loop.Run(0.25);
    EXPECT_NEAR(model.color.r, 0.25f, 0.05f);
    EXPECT_NEAR(model.color.b, 0.75f, 0.05f);
    EXPECT_NEAR(model.paints[0].r, 0.25f, 0.05f);
    EXPECT_NEAR(model.opacity, 0.75f, 0.05f);
    EXPECT_EQ(model.glow, 1); // its turn comes later
    loop.Run(1);
    EXPECT_TRUE(play.IsDone());
    EXPECT_EQ(glm::vec3(model.color), glm::vec3(1, 0, 0));
    EXPECT_EQ(model.opacity, 0);
    // The curve's last value, reached at 1 second and kept.
    EXPECT_EQ(model.glow, 4);
}

TEST_F(GameWidgetTest, APriceFollowsItsWordsInEachLanguage)
{
    SceneObject& button = Instantiate("widgets/coin_button", &canvas->GetObject());
    const SceneObject& words = *button.FindChild("Row/Words");
    const SceneObject& price = *button.FindChild("Row/Price");
    button.FindChild("Row/Words")->SetActive(true);
    // Arabic is set twice in a row, since a row that simply turned round at each change would
    // stand the wrong way after the second. German then has to turn it back.
    for (const auto& [language, isRightToLeft] : {std::pair(LocLanguages::English, false),
                                                  {LocLanguages::Arabic, true},
                                                  {LocLanguages::Arabic, true},
                                                  {LocLanguages::German, false}})
    {
        LocManager::SetLanguage(language);
        canvas->GetRect().UpdateLayout();
        // Words come first in reading order, so they stand to the right of the price only where
        // reading begins on the right.
        EXPECT_EQ(words.Need<Rect>().ScreenArea().low.x > price.Need<Rect>().ScreenArea().low.x, isRightToLeft)
            << ToText(language);
    }
    LocManager::SetLanguage(LocLanguages::English);
}

TEST_F(GameWidgetTest, ScreensKeepClearOfNotches)
{
    canvas->referenceSize = {1920, 1080};
    SceneObject& content = Add(R"({"rect": {}})");
    SafeRegionFitter& fitter = world.NewObject("Fitter").Add<SafeRegionFitter>();
    fitter.AddCanvas(*canvas, *Rect::Of(content));
    struct Case
    {
        glm::vec2 screen;
        glm::vec2 reference;
        float matchHeight;
    };
    // Upright screens get an upright reference. A screen longer than its reference matches by
    // height when it lies and by width when it stands; for one of exactly the reference's shape it
    // is the other way round.
    for (const Case& c : {Case{{2340, 1080}, {1920, 1080}, 1}, Case{{1920, 1080}, {1920, 1080}, 0},
                          Case{{1080, 2340}, {1080, 1920}, 0}, Case{{1080, 1920}, {1080, 1920}, 1}})
    {
        Screen::SetSize(c.screen);
        // Leaves out 100 pixels on the left and 60 at the top, as y grows upwards.
        Screen::SetSafeArea({{100, 0}, c.screen - glm::vec2(0, 60)});
        loop.Step(0);
        EXPECT_EQ(canvas->referenceSize, c.reference);
        EXPECT_EQ(canvas->matchHeight, c.matchHeight);
        Area seen = Rect::Of(content)->ScreenArea();
        EXPECT_NEAR(seen.low.x, 100, 0.1f);
        EXPECT_NEAR(seen.high.y, c.screen.y - 60, 0.1f);
    }
    // Screen keeps its size and safe area beyond this test, so both are set back to a plain full
    // screen.
    Screen::SetSize({1920, 1080});
    Screen::SetSafeArea({{0, 0}, Screen::Size()});
}

// The pictures lie beside the program that made them: look at them after a change to the widgets.
TEST_F(CanvasPainterTest, WholePanelsTakeOneCall)
{
    Screen::SetSize({1920, 1080});
    canvas->referenceSize = {1920, 1080};
    for (const char* name : {"capos", "widgets"})
    {
        // A new capture for each panel, so that a warning is counted only against the panel that
        // caused it.
        Log::Capture log;
        std::string file = Format("{0}/tests/ui/panels/{1}.json", SOURCE_FOLDER, name);
        SceneObject& panel = Add(Json::Parse(*Files::Read(file), file, JsonStyle::Content));
        loop.Run(0.2);
        // Saved before the checks, so there is a picture to look at when they fail.
        SavePng(Format("{0}/../{1}.png", PICTURE_FOLDER, name), Draw());
        // Everything in the panel must fit into one batch. A picture or text that needed another
        // would raise the count.
        EXPECT_EQ(renderer.Counts().drawCalls, 1) << name;
        EXPECT_EQ(log.Text(Severity::Warning), "") << name;
        // Otherwise the next picture would show this panel too.
        panel.DestroyNow();
    }
}
