/*
 * Names the fourteen kinds of room in the mansion.
 */
#pragma once

#include "engine/core/enum_names.h"

ENUM(MansionRoomType, Foyer, Lounge, Kitchen, Armory, DiningRoom, WineCellar, Garage, Office, Gym, Library, GamingRoom,
     Garden, ArtRoom, WarRoom);
