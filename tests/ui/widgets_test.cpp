#include "engine/core/content.h"
#include "tests/ui_engine/canvas_fixture.h"

// The widgets that screens are assembled from.
class GameWidgetTest : public CanvasTest
{
protected:
    SceneObject& Use(const std::string& name) { return Instantiate("widgets/" + name, &canvas->GetObject()); }
};

TEST_F(GameWidgetTest, AllCanBeUsed)
{
    const int before = Templates::Problems();
    for (const std::string& path : Content::List("templates/widgets", ".json"))
    {
        std::string name = path.substr(path.rfind('/') + 1);
        SceneObject& widget = Use(name.substr(0, name.size() - 5));
        loop.Step(0);
        EXPECT_GT(Rect::Of(widget)->Size().x, 0) << path;
        widget.DestroyNow();
    }
    EXPECT_EQ(Templates::Problems(), before);
}
