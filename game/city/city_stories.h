#pragma once

#include "engine/core/enum_names.h"
#include "engine/loop/guard.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/active_interface.h"

// When a city has something to tell: the player has come, he leaves, or the map has shown him the way to the next one.
ENUM(CityEvents, Enter, Exit, ProgressionMap);

// Whoever tells the stories of the cities makes himself the active one. Without him each is over at once.
class ICityStories : public ActiveInterface<ICityStories>
{
public:
    // Done when the story is over, however it ended.
    static Task<> TriggerCityNarrativeEvent(CityEvents moment)
    {
        if (!Active)
            co_return;
        try
        {
            Task<> story = Active->Tell(moment);
            co_await story;
        }
        catch (...)
        {
            LogUnhandled("a story");
        }
    }

protected:
    virtual Task<> Tell(CityEvents moment) = 0;
};
