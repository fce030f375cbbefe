#pragma once

#include "engine/core/date_time.h"

#include <string>
#include <string_view>

// What the automated player measures, for a spreadsheet: a line at each of his visits, and whenever a city, a mission
// or a fight is over. Each login has a file of its own, which begins with all that this program has measured so far.
class BalanceBotExport
{
public:
    static void Begin(); // with his login

    // Why there is a new line: "Snapshot", "Mission Completed"… What fails is an error in the log, and no line.
    static void OnDataExported(std::string_view action);

    static std::string CSVOutputPath();
};
