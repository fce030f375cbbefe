/*
 * Fills panels and widgets with their texts and reports each label that is culled or shrunk too
 * far, in one language after another. Check does this for all tests but one, which looks for
 * controls outside the screen at several window sizes. Texts that are chosen at run time are set
 * before Check, which then switches the languages under them. Check leaves the last language set,
 * and the fixture returns to English when it ends.
 */
#include "engine/core/content.h"
#include "engine/core/number_text.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/panels/safe_region_fitter.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "tests/ui_engine/canvas_fixture.h"

// No language is cut off or shrinks until nobody can read it.
class TextsFitTest : public CanvasTest
{
protected:
    TextsFitTest()
    {
        // With the screen as large as the reference, the canvas isn't scaled, so sizes are the
        // same in both.
        Screen::SetSize({1920, 1080});
        canvas->referenceSize = {1920, 1080};
    }
    // The language belongs to LocManager and not to the fixture, so it would still be set in the
    // next test.
    ~TextsFitTest() override { LocManager::SetLanguage(LocLanguages::English); }

    void Check(const SceneObject& screen, std::string_view name)
    {
        // Ends with the last language still set, and CheckCross works in that one. Failures are
        // added without stopping, so one run names each text that has no room.
        for (int language = 0; language < LocLanguagesCount; ++language)
        {
            LocManager::SetLanguage(LocLanguages(language));
            for (const UILocLabelTextMesh* text : screen.FindAll<UILocLabelTextMesh>(false))
            {
                const Label& label = text->GetLabel();
                // An empty label may have any font size, since nothing of it is read. Otherwise 13
                // is the smallest size that passes.
                if (text->HasCulledText() || (!label.Text().empty() && label.Info().fontSize < 13))
                    ADD_FAILURE() << name << ", " << ToText(LocLanguages(language)) << ": no room for '" << label.Text()
                                  << "' in " << text->GetObject().Path();
            }
        }
    }

    // What begins on the left begins on the right in Arabic, below the cross if it reaches so far.
    void CheckCross(const SceneObject& screen, std::string_view name)
    {
        const SceneObject* cross = screen.FindChild("Window/Close");
        // A panel without a cross, or with a hidden one, has nothing to check.
        if (!cross || !cross->IsActiveInTree())
            return;
        // Check has just changed the language, so the areas must be laid out again before they are
        // compared.
        canvas->GetRect().UpdateLayout();
        for (const Label* label : screen.FindAll<Label>())
            if (label->align == TextAlign::Left &&
                label->GetRect().ScreenArea().Touches(Rect::Of(*cross)->ScreenArea()))
                ADD_FAILURE() << name << ": the cross lies over " << label->GetObject().Path();
    }
};

TEST_F(TextsFitTest, OnPanels)
{
    std::vector<std::string> paths = Content::List("templates/panels", ".json");
    // This one lies outside the folder that is listed, so it is named by hand.
    paths.push_back("templates/platform/bill.json");
    for (const std::string& path : paths)
    {
        // "templates/panels/Shop.json" becomes "panels/Shop.json" here, and "panels/Shop" below,
        // where the last five characters are dropped for Instantiate.
        std::string name = path.substr(std::string("templates/").size());
        SceneObject& panel = Instantiate(name.substr(0, name.size() - 5), &canvas->GetObject());
        Check(panel, name);
        CheckCross(panel, name);
        // Gone at once, so that panels don't pile up on the canvas during the loop.
        panel.DestroyNow();
    }
}

// In no window does anything lie outside that can be pressed, unless it scrolls.
TEST_F(TextsFitTest, EverythingCanBePressed)
{
    // The panels hang below this rect, which the fitter keeps within the safe region, and not
    // directly below the canvas.
    SceneObject& content = Add(R"({ "rect": {} })");
    auto& fitter = canvas->GetObject().Add<SafeRegionFitter>();
    fitter.AddCanvas(*canvas, content.Need<Rect>());
    for (const glm::vec2 size :
         {glm::vec2(1280, 800), {1024, 768}, {2560, 1080}, {2560, 720}, {960, 1040}, {720, 1280}, {1080, 2400}})
    {
        Screen::SetSize(size);
        // The canvas must suit the new size before panels are made and measured in it.
        fitter.Refresh();
        for (const std::string& path : Content::List("templates/panels", ".json"))
        {
            // "templates/" has 10 characters and ".json" has 5, so 15 fewer leave a name such as
            // "panels/Shop".
            const std::string name = path.substr(10, path.size() - 15);
            SceneObject& panel = Instantiate(name, &content);
            // A panel that has none of these bundles is left as it is.
            for (const char* other : {"Basket", "Road", "Suitcase"}) // of the large bundles one is there at a time
                if (SceneObject* bundle = panel.FindChild("Window/Content/Bundles/Open/" + std::string(other)))
                    bundle->SetActive(false);
            // Hiding bundles may move their neighbours, so the layout is brought up to date before
            // anything is measured.
            canvas->GetRect().UpdateLayout();
            for (const Control* control : panel.FindAll<Control>())
            {
                const SceneObject& object = control->GetObject();
                const Rect* rect = Rect::Of(object); // none where it fills a parent that is hidden so far
                // Only what is wider than the screen is passed over. A control exactly as wide is
                // still checked.
                if (!rect || object.FindInParents<ScrollView>() || rect->ScreenArea().Size().x > size.x)
                    continue; // he scrolls there, or taps anywhere
                const Area area = rect->ScreenArea();
                // An edge may lie half a pixel outside: on a screen 1280 wide, 1280.5 passes and
                // 1281 fails.
                constexpr float rounding = 0.5f;
                EXPECT_TRUE(area.low.x >= -rounding && area.low.y >= -rounding && area.high.x <= size.x + rounding &&
                            area.high.y <= size.y + rounding)
                    << object.Path() << " at " << size.x << "x" << size.y << ": " << area.low.x << ", " << area.low.y
                    << " to " << area.high.x << ", " << area.high.y;
            }
            panel.DestroyNow();
        }
    }
}

// What the account's windows tell. The message is chosen while the game runs.
TEST_F(TextsFitTest, AboutAccounts)
{
    // Long, as it is put into the messages and has to fit there together with their words.
    const std::string address = "giuseppina.castellammare@northern-line.example";
    // Makes a new panel for each message and sets the text before Check, so that it is measured in
    // each language.
    auto check = [&](std::string_view window, std::string_view label, const LocStruct& text)
    {
        SceneObject& panel = Instantiate(window, &canvas->GetObject());
        panel.FindChild(label)->Need<UILocLabelTextMesh>().Set(text);
        Check(panel, window);
        panel.DestroyNow();
    };
    for (const char* key : {"Your email has been added", "Your account already has an email",
                            "Your email is not available", "Your email is invalid", "Your password is invalid",
                            "Your username is invalid", "Your username is not available",
                            "An unknown error has occurred", "Account_WrongPassword", "Account_NoAnswer"})
        check("panels/Account/Result", "Window/Content/Text", {key, {address}});
    // This text takes two arguments, a name and the address, both of them long.
    check("panels/Account/Debug", "Window/Content/Intro", {"Account_Named", {"Giuseppina_Castellam", address}});
    check("panels/Popups/YesNo", "Window/Content/Text", {"Account_ThisDevice_Question", {address}});
}

TEST_F(TextsFitTest, OnPagesAboutFights)
{
    SceneObject& panel = Instantiate("panels/Popups/Tutorial", &canvas->GetObject());
    // One panel serves all three pages. Each prefix gives two keys, such as
    // "Tutorial_Cover1_Header" and "Tutorial_Cover1_Body".
    for (const char* page : {"Tutorial_Cover1_", "Tutorial_Cover2_", "Tutorial_Cover3_"})
    {
        panel.FindChild("Window/Title/Text")->Need<UILocLabelTextMesh>().Set(LocID(page + std::string("Header")));
        panel.FindChild("Window/Content/Text")->Need<UILocLabelTextMesh>().Set(LocID(page + std::string("Body")));
        Check(panel, page);
    }
}

// What the family knows about somebody new
TEST_F(TextsFitTest, InEverybodysFile)
{
    SceneObject& panel = Instantiate("panels/Mansion/Dossier", &canvas->GetObject());
    for (int number = 1; number <= 32; ++number)
    {
        // The number is filled up to three digits: 7 gives "CapoData_007_File".
        const std::string key = Format("CapoData_{0}_File", ToText(number, "000"));
        // Stops at the first key that is missing, since measuring would then say nothing about the
        // real text.
        ASSERT_TRUE(LocManager::Knows(LocID(key))) << key;
        panel.FindChild("File/Inside/Line")->Need<UILocLabelTextMesh>().Set(LocID(key));
        Check(panel, key);
    }
}

// Whoever is chosen for a quest, and whatever goes along
TEST_F(TextsFitTest, InPlacesOfQuests)
{
    SceneObject& place = Instantiate("mansion/operation_place", &canvas->GetObject());
    // The name is measured in its shown state, so its parent is switched on and laid out first.
    place.FindChild("Chosen")->SetActive(true);
    canvas->GetRect().UpdateLayout();
    std::istringstream table(*Content::ReadText("texts/Loc_Strings.tsv"));
    int names = 0;
    for (std::string row; std::getline(table, row);)
    {
        // The key is what stands before the first tab. A row without a tab is taken whole.
        const std::string key = row.substr(0, row.find('\t'));
        // Besides the names, a key counts if the same key with "Description" added is known too.
        if (!key.starts_with("Name_") && !LocManager::Knows(LocID(key + "Description")))
            continue;
        ++names;
        place.FindChild("Chosen/Name/Text")->Need<UILocLabelTextMesh>().Set(LocID(key));
        Check(place, key);
    }
    // If the keys were named otherwise, the loop would skip them all and the test would pass
    // without checking anything.
    EXPECT_GT(names, 60);
}

TEST_F(TextsFitTest, InCommercials)
{
    SceneObject& panel = Instantiate("panels/Commercial", &canvas->GetObject());
    for (const std::string& path : Content::List("templates/commercials", ".json"))
    {
        // The texts are keys in the template's own "Commercial" part. Each pair below leads from a
        // label's path to the field that holds its key.
        const Json texts = *Content::ReadJson(path).Find("Commercial");
        for (const auto& [label, text] :
             {std::pair("Stage/Picture/Bubble/Text", "says"), {"Stage/Brand", "brand"}, {"Stage/Line", "line"}})
            panel.FindChild(label)->Need<UILocLabelTextMesh>().Set(LocID(texts.Find(text)->AsText()));
        Check(panel, path);
    }
}

TEST_F(TextsFitTest, OnWidgets)
{
    world.LoadSceneFile(std::string(SOURCE_FOLDER) + "/tests/ui/scenes/texts.json").Forget();
    // Nobody waits for the loading, so the loop gets time to finish it before the first root is
    // read.
    loop.Run(0.1);
    Check(*world.Roots().front(), "texts.json");
}
