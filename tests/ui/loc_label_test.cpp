/*
 * Runs UILocLabelTextMesh and its neighbours in a test canvas against the game's own texts. A
 * label gets its words from a text id, which follows LocManager's language, or directly, which
 * cuts it loose from the language; the tests look at what reaches the underlying Label and its
 * mesh. Language and browser opener are shared static state, so they are put back after use. Time
 * passes only where a test steps the loop.
 */
#include "engine/core/log.h"
#include "engine/device/web_browser.h"
#include "engine/ui/label.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/localised_url_opener.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "tests/device/test_data_folder.h"
#include "tests/ui_engine/canvas_fixture.h"

// Labels with the game's own texts.
class LocLabelTest : public CanvasTest
{
protected:
    // The language belongs to LocManager and outlives the test, so it goes back to English even if
    // an expectation failed.
    ~LocLabelTest() override { LocManager::SetLanguage(LocLanguages::English); }

    // Both arguments are the inner fields of a JSON object, without braces: "fields" for the
    // localised component, "label" for the Label beside it. The step of zero seconds gives the new
    // components a frame without moving any fade forward.
    UILocLabelTextMesh& AddLabel(std::string fields, std::string label = "")
    {
        std::string json = R"({"Label": {)" + label + R"(}, "UILocLabelTextMesh": {)" + fields + "}}";
        UILocLabelTextMesh& added = Add(json.c_str()).Need<UILocLabelTextMesh>();
        loop.Step(0);
        return added;
    }

    // Reads the first vertex of the letter only. The letter names its mesh, because one text may
    // be spread over several.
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
    // While it is inactive the language changes; it must show the German words once it is active
    // again.
    hidden.GetObject().SetActive(false);
    EXPECT_EQ(text.GetLabel().Text(), "Yes");
    EXPECT_EQ(hidden.GetLabel().Text(), "Buy for 5");

    LocManager::SetLanguage(LocLanguages::German);
    EXPECT_EQ(text.GetLabel().Text(), "Ja");
    EXPECT_EQ(words.GetLabel().Text(), "Vera");
    // The component must not write its own older words over this when the language is set again.
    words.GetLabel().SetText("Tino"); // by somebody who knows only the label
    LocManager::SetLanguage(LocLanguages::German);
    EXPECT_EQ(words.GetLabel().Text(), "Tino");
    hidden.GetObject().SetActive(true);
    EXPECT_EQ(hidden.GetLabel().Text(), "Für 5 kaufen");

    // The same id is a change after other words.
    text.SetTextDirectly("Ja");
    LocManager::SetLanguage(LocLanguages::French);
    EXPECT_EQ(text.GetLabel().Text(), "Ja");
    text.Set("Button_Yes");
    EXPECT_EQ(text.GetLabel().Text(), "Oui");
    // An empty id clears the label instead of leaving the last words.
    text.Set(LocID());
    EXPECT_EQ(text.GetLabel().Text(), "");
}

TEST_F(LocLabelTest, TimesAreWrittenAsThePlayerWritesThem)
{
    // Times are cut down, not rounded: 59.95 gives 59 s. A value a hair below a whole one still
    // counts as whole, so 86399.9999 is a day. Two neighbouring units at most are written: 3605 is
    // "1 h" without its 5 seconds, and 28080.9 is 7 h (25200) and 48 min (2880). Negative times
    // read as zero.
    const std::pair<double, std::string> times[] = {
        {0, "0 s"},    {3.6f, "3 s"},           {59.95, "59 s"},     {90, "1 min 30 s"},  {3600, "1 h"},
        {3605, "1 h"}, {28080.9, "7 h 48 min"}, {86399.9999, "1 d"}, {180000, "2 d 2 h"}, {-5, "0 s"}};
    for (const auto& [seconds, text] : times)
        EXPECT_EQ(DurationText(seconds).SubString(), text);
    // Unlike DurationText, short intervals keep their tenth: 3.6 stays "3.6 s", while 90.5 loses
    // the half second.
    for (const auto& [seconds, text] : {std::pair(3.6f, "3.6 s"), {15, "15 s"}, {90.5f, "1 min 30 s"}})
        EXPECT_EQ(IntervalText(seconds).SubString(), text);
    UILocLabelTextMesh& label = AddLabel("");
    // The duration is handed over while English is set and must come out in German, so it has to
    // be written anew for each language.
    label.Set({"Capo_WellAgainIn", {DurationText(28080)}});
    LocManager::SetLanguage(LocLanguages::German);
    EXPECT_EQ(label.GetLabel().Text(), "Wieder gesund in 7 Std. 48 Min.");
    // Here the pattern itself is plain text and no key, yet its placeholder is still filled in the
    // current language.
    label.Set(LocSubstring("+[0]", {DurationText(28080)}));
    EXPECT_EQ(label.GetLabel().Text(), "+7 Std. 48 Min.");
    LocManager::SetLanguage(LocLanguages::Japanese);
    EXPECT_EQ(label.GetLabel().Text(), "+7時間48分");
}

TEST_F(LocLabelTest, ClearsContentsWordsAlsoBeforeItIsSeen)
{
    // The object starts inactive, so the empty id is set before the label was ever shown. "NEW
    // TEXT" from the content must not appear on activation.
    SceneObject& hidden = Add(R"({"active": false, "Label": {"text": "NEW TEXT"}, "UILocLabelTextMesh": {}})");
    hidden.Need<UILocLabelTextMesh>().Set(LocID());
    hidden.SetActive(true);
    EXPECT_EQ(hidden.Need<Label>().Text(), "");
}

TEST_F(LocLabelTest, ReadsArabicFromTheRight)
{
    UILocLabelTextMesh& label = AddLabel(R"("text": "Button_Close")");
    LocManager::SetLanguage(LocLanguages::Arabic);
    EXPECT_EQ(label.GetLabel().direction, TextDirection::RightToLeft);
    // Directly set words need not be in the player's language, so the direction is no longer
    // forced.
    label.SetTextDirectly("12 / 25");
    EXPECT_EQ(label.GetLabel().direction, TextDirection::Automatic);
}

TEST_F(LocLabelTest, TakesTheFontOfItsLanguageAndComesBack)
{
    UILocLabelTextMesh& label = AddLabel(R"("text": "Button_Yes")", R"("font": "heading", "size": 30)");
    // The language adds a suffix to the font named in the content. Each change must start from
    // "heading" again, or suffixes would pile up.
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
    // 0.05 s at 50 letters a second is 2.5 letters. A letter that has begun is shown in full, so
    // letters 0 to 2 are visible and 3 is not. The callback comes once for the step, not once for
    // each letter.
    loop.Step(0.05); // 50 letters a second
    EXPECT_EQ(Alpha(label, 2), 255);
    EXPECT_EQ(Alpha(label, 3), 0);
    EXPECT_EQ(heard, 1);
    // 0.051 s is 2.55 letters: no new one begins, so nothing more is heard.
    loop.Step(0.001);
    EXPECT_EQ(heard, 1);

    label.SetTextDirectly("abcdefghij"); // from the beginning
    EXPECT_EQ(Alpha(label, 0), 0);
    // Ten letters need 0.2 s; a little more brings the state to AllTextShown.
    loop.Run(0.21);
    EXPECT_EQ(label.TextState(), TextStates::AllTextShown);
    EXPECT_EQ(Alpha(label, 9), 255);

    label.FadeInType = FadeInTypes::Fade;
    label.SetTextDirectly("x");
    label.SetTextState(TextStates::FadingIn);
    // Fade goes through partial alpha, where the type before went straight from 0 to 255: here x
    // is half visible, 127 of 255.
    loop.Step(0.0005);
    EXPECT_EQ(Alpha(label, 0), 127);

    label.FadeInSpeed = FadeInSpeeds::Instant; // waits for its owner
    label.SetTextState(TextStates::FadingIn);
    // Even a whole second shows nothing; only setting AllTextShown does.
    loop.Run(1);
    EXPECT_EQ(Alpha(label, 0), 0);
    label.SetTextState(TextStates::AllTextShown);
    EXPECT_EQ(Alpha(label, 0), 255);
}

TEST_F(LocLabelTest, DrawsMarkedWordsWhereTheyStandInCapitalsToo)
{
    UILocLabelTextMesh& label = AddLabel("", R"("capitals": true)");
    // In capitals ß becomes two letters, which moves the marked ones from 2 and 3 to 3 and 4.
    // Letter 1, the second S, must stay white. The tags <b> and </b> don't count as letters, and
    // the closing mark may differ in case.
    label.SetTextDirectly("ß {Gold}au{/gold}");
    loop.Step(0);
    EXPECT_EQ(label.GetLabel().Text(), "SS <b>AU</b>");
    const TextInfo& info = label.GetLabel().Info();
    auto colour = [&](int i) { return info.meshes[info.characters[i].mesh].colors[info.characters[i].firstVertex]; };
    EXPECT_EQ(colour(1), glm::u8vec4(255));
    EXPECT_NE(colour(3), glm::u8vec4(255));
    EXPECT_NE(colour(4), glm::u8vec4(255));
}

TEST_F(LocLabelTest, WordsMayAppearAtASpeedOfTheirOwn)
{
    UILocLabelTextMesh& label = AddLabel("");
    label.SetTextDirectly("{whisper}01234{/whisper}56789");
    label.SetTextState(TextStates::FadingIn);
    // One letter of ten has appeared, hence 0.1; at the usual speed it would be five, or 0.5.
    loop.Step(0.1); // 10 letters a second instead of 50
    EXPECT_NEAR(label.FadeInAmount(), 0.1f, 0.001f);
}

TEST_F(LocLabelTest, ButtonsWalkThroughTheLanguagesAndKeepTheChoice)
{
    TestDataFolder data;
    LocNotifier& notifier = Add(R"({"LocNotifier": {}})").Need<LocNotifier>();
    // One step back from English, the first language, goes round to Thai, the last.
    notifier.ChangeToPreviousLanguage();
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::Thai);
    // SetLanguage alone stores nothing, while the button did: loading the stored language brings
    // Thai back, not French.
    LocManager::SetLanguage(LocLanguages::French);
    LocManager::SetStoredLanguage();
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::Thai);
    notifier.ChangeToNextLanguage();
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::English);
}

TEST_F(LocLabelTest, LinksLeadToTheWebOnly)
{
    std::vector<std::string> opened;
    // Collects the addresses instead of starting a browser.
    WebBrowser::SetOpener([&](const std::string& address) { opened.push_back(address); });
    LocalisedURLOpener& link =
        Add(R"({"LocalisedURLOpener": {"fallbackUrlToOpen": "https://home.example/"}})").Need<LocalisedURLOpener>();
    // No text has been set yet, so the fallback address is opened.
    link.OpenURL();
    Log::Capture log;
    // Only the first is opened: the scheme may be in capitals, but other schemes, a blank within
    // the address and text without a scheme are refused, with one logged error each.
    for (const char* address : {"HTTP://a.example/?b=1&c", "file:///etc/passwd", "https://a.example/ --help", "-x"})
    {
        link.SetTextDirectly(address);
        link.OpenURL();
    }
    EXPECT_EQ(opened, (std::vector<std::string>{"https://home.example/", "HTTP://a.example/?b=1&c"}));
    EXPECT_EQ(log.Count(Severity::Error), 3);
    // The opener refers to the local vector and must not outlive it.
    WebBrowser::SetOpener({});
}
