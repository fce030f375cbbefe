#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/ui/loc_manager.h"
#include "game/ui/ui_loc_label_text_mesh.h"
#include "tests/ui_engine/canvas_fixture.h"

// Labels with the game's own texts.
class LocLabelTest : public CanvasTest
{
protected:
    ~LocLabelTest() override { LocManager::SetLanguage(LocLanguages::English); }

    UILocLabelTextMesh& AddLabel(std::string fields, std::string label = "")
    {
        std::string json = R"({"Label": {)" + label + R"(}, "UILocLabelTextMesh": {)" + fields + "}}";
        UILocLabelTextMesh& added = Add(json.c_str()).Need<UILocLabelTextMesh>();
        loop.Step(0);
        return added;
    }

    static int Alpha(const UILocLabelTextMesh& label, int character)
    {
        const TextInfo& info = label.GetLabel().Info();
        const TextCharacter& letter = info.characters[character];
        return info.meshes[letter.mesh].colors[letter.firstVertex].a;
    }
};

TEST_F(LocLabelTest, FollowsTheLanguageAndKeepsWhatWasSetDirectly)
{
    UILocLabelTextMesh& text = AddLabel(R"("text": "Button_Yes")");
    UILocLabelTextMesh& words = AddLabel("", R"("text": "Vera")");
    UILocLabelTextMesh& hidden = AddLabel(R"("text": "Popup_Purchase_Button", "substitutes": [{"words": "5"}])");
    hidden.GetObject().SetActive(false);
    EXPECT_EQ(text.GetLabel().Text(), "Yes");
    EXPECT_EQ(hidden.GetLabel().Text(), "Buy for 5");

    LocManager::SetLanguage(LocLanguages::German);
    EXPECT_EQ(text.GetLabel().Text(), "Ja");
    EXPECT_EQ(words.GetLabel().Text(), "Vera");
    hidden.GetObject().SetActive(true);
    EXPECT_EQ(hidden.GetLabel().Text(), "Für 5 kaufen");

    // The same id is a change after other words.
    text.SetTextDirectly("Ja");
    EXPECT_EQ(text.TextUsageType(), TextUsageTypes::WasSetDirectly);
    text.Set("Button_Yes");
    LocManager::SetLanguage(LocLanguages::French);
    EXPECT_EQ(text.GetLabel().Text(), "Oui");
    text.Set(LocID());
    EXPECT_EQ(text.GetLabel().Text(), "");
}

TEST_F(LocLabelTest, ClearsContentsWordsAlsoBeforeItIsSeen)
{
    SceneObject& hidden = Add(R"({"active": false, "Label": {"text": "NEW TEXT"}, "UILocLabelTextMesh": {}})");
    hidden.Need<UILocLabelTextMesh>().Set(LocID());
    hidden.SetActive(true);
    EXPECT_EQ(hidden.Need<Label>().Text(), "");
}

TEST_F(LocLabelTest, WritesCapitalsAndReadsArabicFromTheRight)
{
    UILocLabelTextMesh& label = AddLabel(R"("text": "Button_Close", "forceUpperCase": true)");
    EXPECT_EQ(label.GetLabel().Text(), "CLOSE");
    LocManager::SetLanguage(LocLanguages::German);
    EXPECT_EQ(label.GetLabel().Text(), "SCHLIESSEN");
    LocManager::SetLanguage(LocLanguages::Arabic);
    EXPECT_EQ(label.GetLabel().direction, TextDirection::RightToLeft);
    label.SetTextDirectly("12 / 25");
    EXPECT_EQ(label.GetLabel().direction, TextDirection::Automatic);
}

TEST_F(LocLabelTest, TakesTheFontOfItsLanguageAndComesBack)
{
    UILocLabelTextMesh& label = AddLabel(R"("text": "Button_Yes")", R"("font": "heading", "size": 30)");
    LocManager::SetLanguage(LocLanguages::Japanese);
    EXPECT_EQ(label.GetLabel().Font(), "heading:ja");
    LocManager::SetLanguage(LocLanguages::Chinese_Traditional);
    EXPECT_EQ(label.GetLabel().Font(), "heading:zh-Hant");
    LocManager::SetLanguage(LocLanguages::English);
    EXPECT_EQ(label.GetLabel().Font(), "heading");
    EXPECT_EQ(label.GetLabel().FontSize(), 30);
}

TEST_F(LocLabelTest, AppearsLetterByLetter)
{
    UILocLabelTextMesh& label = AddLabel("", R"("text": "0123456789")");
    int heard = 0;
    label.OnCharacterFadeIn = [&] { ++heard; };
    label.SetTextState(TextStates::FadingIn);
    EXPECT_EQ(Alpha(label, 0), 0);
    loop.Step(0.05); // 50 letters a second
    EXPECT_EQ(Alpha(label, 2), 255);
    EXPECT_EQ(Alpha(label, 3), 0);
    EXPECT_EQ(heard, 1);
    loop.Step(0.001);
    EXPECT_EQ(heard, 1);

    label.SetTextDirectly("abcdefghij"); // from the beginning
    EXPECT_EQ(Alpha(label, 0), 0);
    loop.Run(0.21);
    EXPECT_EQ(label.TextState(), TextStates::AllTextShown);
    EXPECT_EQ(Alpha(label, 9), 255);

    label.FadeInType = FadeInTypes::Fade;
    label.SetTextDirectly("x");
    label.SetTextState(TextStates::FadingIn);
    loop.Step(0.0005);
    EXPECT_EQ(Alpha(label, 0), 127);

    label.FadeInSpeed = FadeInSpeeds::Instant; // waits for its owner
    label.SetTextState(TextStates::FadingIn);
    loop.Run(1);
    EXPECT_EQ(Alpha(label, 0), 0);
    label.SetTextState(TextStates::AllTextShown);
    EXPECT_EQ(Alpha(label, 0), 255);
}
