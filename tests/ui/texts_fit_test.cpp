#include "engine/core/content.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "tests/ui_engine/canvas_fixture.h"

// No language is cut off or shrinks until nobody can read it.
class TextsFitTest : public CanvasTest
{
protected:
    TextsFitTest()
    {
        Screen::SetSize({1920, 1080});
        canvas->referenceSize = {1920, 1080};
    }
    ~TextsFitTest() override { LocManager::SetLanguage(LocLanguages::English); }

    void Check(const SceneObject& screen, std::string_view name)
    {
        for (int language = 0; language < LocLanguagesCount; ++language)
        {
            LocManager::SetLanguage(LocLanguages(language));
            for (const UILocLabelTextMesh* text : screen.FindAll<UILocLabelTextMesh>(false))
            {
                const Label& label = text->GetLabel();
                if (text->HasCulledText() || (!label.Text().empty() && label.Info().fontSize < 13))
                    ADD_FAILURE() << name << ", " << ToText(LocLanguages(language)) << ": no room for '" << label.Text()
                                  << "' in " << text->GetObject().Path();
            }
        }
    }
};

TEST_F(TextsFitTest, OnPanels)
{
    for (const std::string& path : Content::List("templates/panels", ".json"))
    {
        std::string name = path.substr(std::string("templates/").size());
        SceneObject& panel = Instantiate(name.substr(0, name.size() - 5), &canvas->GetObject());
        Check(panel, name);
        panel.DestroyNow();
    }
}

TEST_F(TextsFitTest, OnWidgets)
{
    world.LoadSceneFile(std::string(SOURCE_FOLDER) + "/tests/ui/scenes/texts.json").Forget();
    loop.Run(0.1);
    Check(*world.Roots().front(), "texts.json");
}
