/*
 * Measures what the interface costs when much, little or nothing of it changes. Most cases build a
 * CardGrid, which lays itself out once before the clock runs, then change something and call
 * UpdateLayout themselves, so that layout is timed without the rest of a frame. One case steps
 * whole frames over panels that stay as they are, and another only collects what a canvas shows.
 */
#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/display_list.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"

#include <benchmark/benchmark.h>

// Sixty cards of 15 widgets each in a list that scrolls.
class CardGrid
{
public:
    CardGrid()
    {
        SceneObject& root = world.NewObject("canvas");
        canvas = &root.Add<Canvas>();
        SceneObject& list = Instantiate("widgets/scroll_grid", &root);
        SceneObject* content = list.FindChild("View/Content");
        for (int i = 0; i < 60; ++i)
        {
            cards.push_back(&Instantiate("widgets/card", content));
            for (int extra = 0; extra < 4; ++extra)
                Instantiate("widgets/checkbox", cards.back());
        }
        grid = content->Find<GridLayout>();
        // Does the first layout here, so that no benchmark counts it.
        loop.Step(0);
    }

    FrameLoop loop;
    // Declared after the loop, so the world and its objects are destroyed first.
    World world;
    Canvas* canvas;
    GridLayout* grid;
    std::vector<SceneObject*> cards;
};

static void RelayoutEveryWidgetOfSixtyCards(benchmark::State& state)
{
    CardGrid grid;
    float width = 200;
    for (auto _ : state)
    {
        // Goes 240, 200, 240 and so on: a width that stayed the same would leave nothing to lay
        // out again.
        grid.grid->cellSize.x = width = width == 200 ? 240.0f : 200.0f;
        // The field was written directly, so the layout has to be told.
        grid.grid->OnFieldsChanged();
        grid.canvas->GetRect().UpdateLayout();
    }
    state.counters["widgets"] = double(grid.canvas->GetObject().FindAll<Rect>().size());
}
BENCHMARK(RelayoutEveryWidgetOfSixtyCards)->Unit(benchmark::kMicrosecond);

static void HideOneOfSixtyCards(benchmark::State& state)
{
    CardGrid grid;
    for (auto _ : state)
    {
        // Hides and shows the card in turn; the result is the average of both.
        grid.cards[3]->SetActive(!grid.cards[3]->IsActive());
        grid.canvas->GetRect().UpdateLayout();
    }
}
BENCHMARK(HideOneOfSixtyCards)->Unit(benchmark::kMicrosecond);

static void ChangeSixtyTexts(benchmark::State& state)
{
    CardGrid grid;
    int count = 0;
    for (auto _ : state)
    {
        // A new number each time, so no label is given the text it already has. Finding the labels
        // is timed as well.
        ++count;
        for (SceneObject* card : grid.cards)
            card->FindChild("Cards/Text")->Find<Label>()->SetText(std::to_string(count));
        grid.canvas->GetRect().UpdateLayout();
    }
}
BENCHMARK(ChangeSixtyTexts)->Unit(benchmark::kMicrosecond);

static void FrameWithTenQuietPanels(benchmark::State& state)
{
    FrameLoop loop;
    World world;
    for (int i = 0; i < 10; ++i)
    {
        SceneObject& root = world.NewObject("canvas");
        root.Add<Canvas>();
        SceneObject& window = Instantiate("widgets/window", &root);
        for (int card = 0; card < 8; ++card)
            Instantiate("widgets/card", window.FindChild("Content"));
    }
    // Takes the work of the first frame out of the measurement; the frames below advance no time.
    loop.Step(0);
    for (auto _ : state)
        loop.Step(0);
}
BENCHMARK(FrameWithTenQuietPanels)->Unit(benchmark::kMicrosecond);

static void FindWhatSixtyCardsShow(benchmark::State& state)
{
    CardGrid grid;
    // Made once, so its construction isn't timed.
    DisplayList content;
    for (auto _ : state)
        content.Collect(*grid.canvas);
    state.counters["graphics"] = double(content.Graphics().size());
}
BENCHMARK(FindWhatSixtyCardsShow)->Unit(benchmark::kMicrosecond);
