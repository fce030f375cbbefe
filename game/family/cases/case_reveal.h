#pragma once

#include "engine/core/callback.h"
#include "game/family/cases/briefcase_service.h"
#include "game/records/bundle_reveal_data.h"
#include "game/ui/panels/panel_id.h"

// What waits in the player's cases, or in the store, may be other than before.
struct StoreChangedEvent
{
};

// Opens cases before the player's eyes. All that is in them is his before anything is seen.
namespace CaseReveal
{
using Rewards = std::vector<RewardObject>;
using Briefcases = std::vector<BriefcaseDataRef>;

// Shows together what was in them. One that comes by itself takes no tap in its first second.
void OpenBriefcases(const Briefcases& briefcases, bool comesByItself = false);

// Pays and opens. False when he can't pay or nothing came out.
bool Purchase(EBriefcaseTypes type, const BriefcasePurchaseData& pack, Callback<void()> onClaimed = {});

void NoteBelongings();            // right before something is granted to be shown: what he has now won't be new
void ShowBundle(Rewards rewards); // that was granted already
// The same, but money alone needs no case: it flies to its counters. Cases among them are opened, too.
void ShowBought(Rewards rewards);

bool IsCase(PanelID panel); // one is opened there
bool IsCaseOpen();

// Equal cards become one. People come first, then tokens, guns and the rest, the rarest of each first.
Rewards Consolidate(Rewards rewards);

// What was in them sets off for the HUD, unless one is still open or somebody new has still to introduce himself.
void LetRewardsFly();

// Those that wait to be opened, of one grade or of all. The ones with fixed contents come first.
Briefcases Waiting(std::optional<EBriefcaseType> grade = {});
} // namespace CaseReveal
