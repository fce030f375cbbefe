#pragma once

#include "engine/core/ordered_map.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/active_interface.h"

#include <string>
#include <string_view>

struct SignedInPlayer
{
    std::string account; // its id
    std::string email;   // none: he plays with the account that this device has by itself
    std::string deviceAccount;
    std::string deviceEmail;
};

// The saved game, as accounts see it: they send its copies and hand over those that have arrived. Whoever keeps it sets
// himself here.
class ISavedGame : public ActiveInterface<ISavedGame>
{
public:
    virtual bool IsInFirstCity() const = 0;
    virtual int Number() const = 0; // another one when another save is played

    // Whoever signs in goes on with his game of this device, and another player's waits until he is back.
    virtual void SwitchTo(const SignedInPlayer& signedIn) = 0;
    virtual bool IsSaved() const = 0; // on this device

    // Of his account, by file name. The one that is further is played from now on, here or there; old copies are
    // deleted. Only then the game may upload, under the name that this returns: what can't be read is never replaced.
    virtual Task<std::string> ReceiveCopies(OrderedMap<std::string, std::string> copies) = 0;
    // Nothing that was done in this copy would be lost if the live one took its place.
    virtual Task<bool> HasAllOf(std::string copy) = 0;
    // He may go on elsewhere, or as somebody else: done when it is here and at the back end, which gets two seconds.
    virtual Task<> SaveForOtherDevices() = 0;
    // He leaves it by choice, and his address can't lead back to it here: it lies in a file, too. Not if the device's
    // own account goes on with it.
    virtual void KeepInFile() = 0;
};
