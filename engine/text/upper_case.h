#pragma once

#include <string>
#include <string_view>

// Capital letters by the rules of a language ("de", "tr"; empty for those all share): "Straße" becomes "STRASSE".
std::string UpperCase(std::string_view text, std::string_view language = {});
