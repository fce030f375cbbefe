/*
 * Measures frame time and memory on each update and shows the figures in a label over the game.
 * The frame rate and the memory figures go into the shared DebugStats fields, and Text reads them
 * back from there, so measuring has to come before ShowText. Measuring goes on while the text is
 * hidden, which keeps DebugStats current for other readers.
 */
#include "game/devtools/overlay/debug_stats_service.h"

#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/draw/renderer.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/label.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/panels/ui_panel_service.h"

#include <numeric>

DESCRIBE(DebugStatsService)
{
    c.Extends<Component, IServiceStandard>();
}

void DebugStatsService::OnUpdate()
{
    MeasureFrame();
    if (Time::Unscaled() >= memoryDue)
    {
        memoryDue = Time::Unscaled() + 1;
        MeasureMemory();
    }
    ShowText();
}

void DebugStatsService::MeasureFrame()
{
    // The array is used as a ring: the sixteenth picture overwrites the first. A delta of zero
    // isn't stored, as it would pull the mean down.
    if (const float picture = Time::PictureDelta(); picture > 0)
        pictures[next++ % pictures.size()] = picture;
    averageFrame = std::accumulate(pictures.begin(), pictures.end(), 0.0) / double(pictures.size());
    // The cast cuts the fraction off: a mean of 0.0167 s gives 59.88, stored as 59. The check
    // avoids a division by zero before the first picture.
    DebugStats::AverageFrameRate = averageFrame > 0 ? int(1 / averageFrame) : 0;
}

void DebugStatsService::MeasureMemory()
{
    static constexpr std::int64_t megabyte = 1 << 20;
    const MemoryUse memory = MemoryOfProcess();
    DebugStats::SystemUsedMemory = int(memory.resident / megabyte);
    DebugStats::TotalUsedMemory = int(memory.own / megabyte);
    DebugStats::TotalReservedMemory = int(memory.reserved / megabyte);
}

void DebugStatsService::ShowText()
{
    // Nothing is instantiated until the stats are first wanted. Once the label exists the method
    // must run on even with ShowStats off, because the lines below are what hides it.
    if (!ShowStats && !statsText)
        return;
    if (!statsText)
        statsText = Instantiate("debug/statistics", &GetObject()).FindInChildren<Label>();
    const bool isSeen =
        ShowStats && !Service::Get<UIPanelService>().PanelIsActive(UIPanelIds::CityOverview_DebugSettings);
    statsText->GetObject().Parent()->SetActive(isSeen);
    if (isSeen)
        statsText->SetText(Text());
}

std::string DebugStatsService::Text() const
{
    const DrawCounts& drawn = Renderer::LastFrame();
    return Format("Frame Time: {0} ms ({1} FPS)\n", ToText(averageFrame * 1000, "F1"),
                  ToText(double(DebugStats::AverageFrameRate), "F1")) +
           Format("Total Used Memory: {0} MB\n", DebugStats::TotalUsedMemory) +
           Format("Total Reserved Memory: {0} MB\n", DebugStats::TotalReservedMemory) +
           Format("System Used Memory: {0} MB\n", DebugStats::SystemUsedMemory) +
           Format("Draw Calls: {0}\nTris: {1}k\n", drawn.drawCalls, drawn.triangles / 1000);
}
