#pragma once

#include "engine/loop/task.h"
#include "game/framework/services/service_kinds.h"

#include <string>

// Brings the gold that is earned at the offer wall into the save, where it waits until the player takes it. The wall is
// switched on in AdsOverrides.
class OfferwallService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<OfferwallService>& c);

    static bool ShouldShowOfferwall();
    void CompleteOffer();                           // he has watched its commercial
    void RequestRewards();                          // what has been earned there since
    static void AddToTotalCredits(int earnedSoFar); // each coin once

    void InitEssentials() override {}
    void InitFinal() override;

private:
    static Task<> Ask(Task<int> (*question)(std::string ticket));
};
