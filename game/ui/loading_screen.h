#pragma once

#include "game/records/screen_type.h"

// The panel "Loading", which has a picture for each place.
class ILoadingScreen
{
public:
    virtual ~ILoadingScreen() = default;
    virtual void SwitchScreen(ScreenType theme) = 0;
};
