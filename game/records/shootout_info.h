#pragma once

// A fight that is about to begin.
struct ShootoutInfo
{
    int BuildingGUID = -1; // what is fought for; -1 is a debt
};
