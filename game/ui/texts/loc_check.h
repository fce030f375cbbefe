#pragma once

#include <string>
#include <string_view>
#include <vector>

// All faults of a table of texts, one a line, each starting "file:line:column: ": missing or unknown languages, wrong
// width, double keys, keys with the same id, empty texts, and placeholders that a translation lost or changed.
std::vector<std::string> CheckLocTable(std::string_view fileName, std::string_view content);

// Which texts of several words a language merely repeats from English, a line per language: "German: Buy, Sell".
std::vector<std::string> ListTextsLeftInEnglish(std::string_view content);
