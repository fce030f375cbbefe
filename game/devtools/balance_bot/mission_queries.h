#pragma once

#include "game/missions/mission.h"

// Which query of the automated player does what a mission asks for. He needs no list to play: it tells whether he can
// finish the cities that there are, and what he has tried where he is stuck.
namespace MissionQueries
{
std::string_view Of(const Mission& mission); // empty: nobody has thought of this kind
} // namespace MissionQueries
