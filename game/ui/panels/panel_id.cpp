/*
 * A set never moves its elements, so returned views stay valid.
 */
#include "game/ui/panels/panel_value_types.h"

#include <set>

std::string_view Intern(const std::string& text)
{
    static std::set<std::string> texts;
    return *texts.insert(text).first;
}
