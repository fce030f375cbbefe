#pragma once

#include "engine/loop/task.h"
#include "game/framework/services/service_kinds.h"

// Brings the gold that is earned at the offer wall into the save, where it waits until the player takes it. The wall is
// switched on in AdsOverrides.
class OfferwallService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<OfferwallService>& c);

    static bool ShouldShowOfferwall();
    void CompleteOffer();  // he has watched its commercial. The wall is told until it has heard of it
    void RequestRewards(); // what has been earned there since
    static void AddToTotalCredits(int earnedSoFar); // each coin once

    void InitEssentials() override {}
    void InitFinal() override;

private:
    static Task<> AskWall();
};
