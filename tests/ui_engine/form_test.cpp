/*
 * Plays a form by keyboard: Tab and Shift Tab move the selection, Return and Space press, and
 * arrows move a slider. The fixture builds a column of controls and lets each button write its
 * name into a string, so that a test can compare the order of clicks. Press feeds the keys one by
 * one and runs the frame loop after each, since the form answers them in its frames.
 */
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/form.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/ui_engine/canvas_fixture.h"

// A form to sign in with, played without a mouse.
class FormTest : public CanvasTest
{
protected:
    FormTest()
        : form(Add(R"({
              "Form": {},
              "ColumnLayout": {},
              "children": {
                  "Name": { "use": "widgets/input_field" },
                  "Hidden": { "active": false, "use": "widgets/input_field" },
                  "Off": { "use": "widgets/button", "interactable": false },
                  "Stay": { "use": "widgets/toggle" },
                  "Send": { "tag": "Main", "use": "widgets/button" },
                  "Help": { "use": "widgets/button" }
              } })"))
    {
        for (Button* button : form.FindAll<Button>())
            button->clicked.Add(Callback<void()>([this, button] { clicked += button->GetObject().name + " "; }));
        // A first frame without any time passing, before keys arrive.
        loop.Step(0);
    }

    void Press(std::string_view keys)
    {
        for (std::string_view key : Split(keys, ' '))
        {
            // Shift stays down until the next other key has been pressed and released with it, so
            // "Shift Tab" is one combination and not two strokes.
            Input::KeyDown(key == "Shift" ? "Left Shift" : key);
            loop.Step(0.02);
            if (key != "Shift")
                Input::ReleaseAll();
            loop.Step(0.02);
        }
    }
    std::string Selected() const { return Pointer::Selected() ? Pointer::Selected()->name : ""; }

    SceneObject& form;
    std::string clicked;
};

TEST_F(FormTest, TabWalksThroughWhatCanBeUsed)
{
    std::string way;
    for (int i = 0; i < 5; ++i)
    {
        Press("Tab");
        way += Selected() + " ";
    }
    // Hidden is not active and Off is not interactable, so both are passed over. After the last
    // one it begins again with Name, and one step back from there leads to Help.
    EXPECT_EQ(way, "Name Stay Send Help Name ");
    Press("Shift Tab");
    EXPECT_EQ(Selected(), "Help");

    // The ring is added as the last child of what is selected, and taken away with the selection;
    // then one child is left.
    SceneObject* ring = form.FindChild("Help")->Children().back().Get();
    EXPECT_EQ(ring->Need<Image>().PictureName(), "focus_ring");
    Pointer::Tap(glm::vec2(5, 5));
    loop.Run(0.1);
    EXPECT_EQ(Selected(), "");
    EXPECT_EQ(form.FindChild("Help")->Children().size(), 1u);
}

TEST_F(FormTest, ReturnPressesTheMainButtonOrTheOneThatIsSelected)
{
    Press("Return");
    EXPECT_EQ(clicked, "Send ");
    Press("Tab");
    Input::Type("Vera Lanza");
    Press("Space Return");
    // Space as a key neither presses a button nor changes the text while a field is being written
    // in. Return leaves the field and presses the main button.
    EXPECT_EQ(form.FindChild("Name")->Need<InputField>().Text(), "Vera Lanza");
    EXPECT_EQ(clicked, "Send Send ");
    EXPECT_FALSE(Pointer::WantsText());

    // Return has left nothing selected, so the first Tab leads to Name and the second to Stay.
    Press("Tab Tab Space");
    EXPECT_TRUE(form.FindChild("Stay")->Need<Toggle>().IsOn());
    Press("Tab Tab Return Space");
    EXPECT_EQ(clicked, "Send Send Help Help ");

    // One that a finger pressed is not what Return is for.
    Pointer::Tap(*form.FindChild("Help"));
    loop.Run(0.1);
    clicked.clear();
    Pointer::Select(nullptr);
    Pointer::Tap(*form.FindChild("Stay"));
    loop.Run(0.1);
    Press("Return");
    EXPECT_EQ(clicked, "Send ");
}

TEST_F(FormTest, NobodyPaysByAccident)
{
    SceneObject& send = *form.FindChild("Send");
    send.Need<Button>().costs = true;
    // Return alone would press Send as the main button, but what costs must have been selected
    // first. Three Tabs do that: Name, Stay, Send.
    Press("Return");
    EXPECT_EQ(clicked, "");
    Press("Tab Tab Tab Return");
    EXPECT_EQ(clicked, "Send ") << "he has chosen it";

    auto tap = [&](std::string_view button)
    {
        clicked.clear();
        Pointer::Tap(*form.FindChild(button));
        loop.Run(0.1);
        return clicked;
    };
    // For one second the group holds back what costs, while Help, which is free, can be pressed at
    // once.
    form.Add<CanvasGroup>().paysFrom = Time::Unscaled() + 1;
    EXPECT_EQ(tap("Send"), "") << "it came below his finger";
    EXPECT_EQ(tap("Help"), "Help ");
    loop.Run(1);
    EXPECT_EQ(tap("Send"), "Send ");
}

TEST_F(FormTest, WhatIsHiddenIsSelectedNoMore)
{
    for (std::string_view control : {"Name", "Send"})
    {
        // Four controls can be reached, so five Tabs are enough from wherever the selection
        // begins.
        for (int tabs = 0; tabs < 5 && Selected() != control; ++tabs)
            Press("Tab");
        ASSERT_EQ(Selected(), control);
        form.SetActive(false);
        // Asked without a frame in between: the selection has to go at once, not with the next
        // update.
        EXPECT_EQ(Selected(), "");
        form.SetActive(true);
        loop.Step(0.02);
        EXPECT_FALSE(form.FindChild("Send")->Need<Button>().HasFocusRing());
        EXPECT_FALSE(form.FindChild("Name/Line/Text/Caret")->IsActive());
    }
    form.FindChild("Send")->Need<Button>().costs = true;
    Press("Return");
    EXPECT_EQ(clicked, "") << "he hasn't chosen it this time";
}

TEST_F(FormTest, TabScrollsAndArrowsMoveASlider)
{
    Add(R"({ "Form": {}, "rect": { "size": [300, 100] }, "ScrollView": { "content": "All" }, "children": { "All": {
             "rect": { "at": "top", "size": [300, 600] }, "children": {
                 "First": { "use": "widgets/button", "rect": { "at": "top" } },
                 "Last": { "use": "widgets/slider", "rect": { "at": "bottom" } } } } } })");
    loop.Step(0);
    // The second Tab reaches the slider, although it lies at the bottom of 600 units in a view of
    // 100.
    Press("Tab Tab");
    Slider& slider = *canvas->GetObject().FindInChildren<Slider>();
    ASSERT_EQ(Pointer::Selected(), &slider.GetObject());
    slider.SetSilently(0.5f);
    // An arrow moves it by 0.05: 0.5 + 0.05 + 0.05 - 0.05 = 0.55.
    Press("Right Right Left");
    EXPECT_FLOAT_EQ(slider.Value(), 0.55f);
}

TEST_F(FormTest, TheUppermostFormHasTheKeyboard)
{
    SceneObject& popup =
        Add(R"({ "Form": {}, "children": { "Shade": { "Image": {} }, "OK": { "use": "widgets/button" } } })");
    popup.FindChild("OK")->Need<Button>().clicked.Add(Callback<void()>([this] { clicked += "OK "; }));
    loop.Step(0);
    Press("Return");
    EXPECT_EQ(clicked, "OK "); // the only one

    // What is covered or switched off takes no keys.
    popup.Find<Form>()->SetEnabled(false);
    popup.FindChild("OK")->SetActive(false);
    // This picture fills the canvas above the first form, so that one gets no keys either.
    Add(R"({ "Image": {} })");
    loop.Step(0);
    Press("Return Tab");
    EXPECT_EQ(clicked, "OK ");
    EXPECT_EQ(Selected(), "");
}
