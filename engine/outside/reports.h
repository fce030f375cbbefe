#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/core/json.h"

// The services that hear about a game.
ENUM(ReportServices, None = 0, EventReports = 1, AppReports = 2, CampaignReports = 4, PurchaseReports = 8,
     Attribution = 16, ErrorReports = 32);
FLAGS(ReportServices);

// Writes down what report services would get over the net: a line for each call, in the folder "Reports" of the data
// folder. Each start has a file of its own, and the newest 20 MB stay. Anybody may delete them, at any time.
namespace Reports
{
inline constexpr std::int64_t maxSize = 20'000'000; // bytes, of all files together

// Begins a new file; its first line names the build. Before that, and after Close, nothing is kept.
void Open(std::string build);
void Close();

// Writes beside the frames. A line that can't be written is lost, and nobody waits for it.
void Write(ReportServices services, std::string name, Json::Members parameters = {});
} // namespace Reports
