#pragma once

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/loop/background.h"

#include <algorithm>

// All that was reported in this data folder, the oldest line first.
inline std::vector<Json> ReportLines()
{
    Background::Finish();
    const std::string folder = Files::DataFolder() + "/Reports";
    std::vector<Json> lines;
    for (const std::string& name : Files::List(folder, "jsonl"))
    {
        const std::string text = *Files::Read(folder + "/" + name);
        for (std::string_view line : Split(text, '\n'))
            if (!line.empty())
                lines.push_back(Json::Parse(line, name));
    }
    return lines;
}

// Only the calls of one name.
inline std::vector<Json> ReportLines(std::string_view name)
{
    std::vector<Json> lines = ReportLines();
    std::erase_if(lines, [&](const Json& line) { return line["name"].AsText() != name; });
    return lines;
}
