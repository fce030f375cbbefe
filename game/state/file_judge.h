#pragma once

#include <string>
#include <string_view>
#include <vector>

class ClassInfo;

// Judges a table or a settings file from elsewhere against the one that the game is shipped with. Each fault is a line
// for the log; a file without any is taken whole, all others not at all.
//
// Figures may change: to a tenth of the shipped one, to ten times as much, and from 0 to 10. Rows and entries stay in
// their places, and new ones come behind them. What they name stays, too, and new ones name what the game knows.
// Nothing becomes empty.
namespace FileJudge
{
std::vector<std::string> JudgeTable(const std::string& name, std::string_view text);
std::vector<std::string> JudgeSettings(const ClassInfo& type, std::string_view text);
} // namespace FileJudge
