#pragma once

#include "engine/core/ordered_map.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/active_interface.h"

#include <string>
#include <string_view>

// The saved game, as accounts see it: they send its copies and hand over those that have arrived. Whoever keeps it sets
// himself here.
class ISavedGame : public ActiveInterface<ISavedGame>
{
public:
    virtual bool IsInFirstCity() const = 0;
    virtual int Number() const = 0;                               // another one when another save is played
    virtual bool IsOf(std::string_view accountId) const = 0;      // one lies on this device
    virtual bool IsLeftFor(std::string_view accountId) const = 0; // one waits here until that account signs in
    virtual std::string Owner() const = 0;                        // its account; the empty text while it is nobody's

    // By file name. The one that is further is played from now on; returns the name under which the game may upload.
    virtual Task<std::string> ReceiveCopies(OrderedMap<std::string, std::string> copies, std::string accountId) = 0;
    // Nothing that was done in this copy would be lost if the live one took its place.
    virtual Task<bool> HasAllOf(std::string copy) = 0;
    // He may go on elsewhere, or as somebody else: done when it is here and at the back end, which gets two seconds.
    virtual Task<> SaveForOtherDevices() = 0;
};
