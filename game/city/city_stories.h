#pragma once

#include "engine/core/enum_names.h"
#include "engine/loop/guard.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/active_interface.h"

#include <optional>

// When a city has something to tell: the player has come, he leaves, the map has shown him the way to the next one, or
// he has bought a business.
ENUM(CityEvents, Enter, Exit, ProgressionMap, PurchaseBuilding);

ENUM(ShootoutEvents, RoomEnter, RoomExit);
ENUM(ShootoutLocation, First, Last, Index);

// Which of the fights of a city, or of the rooms of a fight.
struct StoryPlace
{
    ShootoutLocation kind = ShootoutLocation::Index;
    int index = 0; // from 1

    static StoryPlace Of(int index, int count)
    {
        return {index == count ? ShootoutLocation::Last : ShootoutLocation::Index, index};
    }
    bool IsAt(const StoryPlace& now) const
    {
        if (kind == now.kind)
            return kind != ShootoutLocation::Index || index == now.index;
        return kind == ShootoutLocation::First && now.index == 1;
    }
};

// A moment at which a story may speak: one of the city, or one in a room of a fight.
struct StoryMoment
{
    std::optional<CityEvents> inCity;
    std::optional<ShootoutEvents> inFight;
    StoryPlace fight;
    StoryPlace room;

    bool IsAt(const StoryMoment& now) const
    {
        return inCity == now.inCity && inFight == now.inFight &&
               (!inFight || (fight.IsAt(now.fight) && room.IsAt(now.room)));
    }
};

// Whoever tells the stories of the cities makes himself the active one. Without him each is over at once.
class ICityStories : public ActiveInterface<ICityStories>
{
public:
    // Done when the story is over, however it ended.
    static Task<> TriggerNarrativeEvent(StoryMoment moment)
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
    static Task<> TriggerCityNarrativeEvent(CityEvents moment) { return TriggerNarrativeEvent({.inCity = moment}); }

protected:
    virtual Task<> Tell(StoryMoment moment) = 0;
};
