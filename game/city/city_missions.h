#pragma once

#include "engine/core/text.h"
#include "game/framework/helpers/active_interface.h"
#include "game/records/bundle_reveal_data.h"
#include "game/ui/texts/loc_struct.h"

#include <string>

// What the city wants to know about its missions. Their service sets itself here.
class ICityMissions : public ActiveInterface<ICityMissions>
{
public:
    // What counters show: those that are done of those that open the way to the next city. In the last one all count.
    struct Tally
    {
        int done = 0;
        int wanted = 0;
        LocID goal; // what they lead to: "The next city", or the name of the last one
        float Share() const { return wanted > 0 ? float(done) / float(wanted) : 0; }
        std::string Text() const { return Format("{0} / {1}", done, wanted); }
    };
    virtual Tally GetTally() const = 0;

    virtual bool HasCompletedMission(const std::string& id) const = 0;
    virtual bool IsUpgradeMissionMet() const = 0; // one that asks for the level of a business waits for its claim
    virtual bool HasCompletedRequiredMissions() const = 0; // the way to the next city is open
    virtual BundleRevealData PaidInLastCity() const = 0;   // as he left, for missions that he hadn't claimed
};
