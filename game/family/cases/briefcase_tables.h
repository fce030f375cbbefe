#pragma once

#include "game/family/cases/briefcase.h"

namespace BriefcaseTables
{
// A case as its row of "Case_List" and its own two tables describe it. None when one of them is missing or the case
// could never be opened; the log tells of each bad cell.
std::optional<Briefcase> Load(EBriefcaseTypes type);
} // namespace BriefcaseTables
