#pragma once

#include "game/family/cases/briefcase.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/placement_id.h"

#include <array>

// The cases: which there are, what comes out of them, and from which city on those of equipment are sold. Everything
// that is told as a mask is about those four.
class BriefcaseService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<BriefcaseService>& c);

    using Rewards = std::vector<RewardObject>;

    // Shared: whoever keeps one over a change of the tables keeps the old one. Null when its tables are no good.
    static BriefcaseRef TryGetBriefcase(EBriefcaseTypes type);
    static EBriefcaseTypes MakeOf(EBriefcaseType grade); // Silver is Leather; Common has none
    static EBriefcaseType GradeOf(EBriefcaseTypes type); // Common for cases of equipment

    // Draws and grants. Nothing comes out of a case that there isn't.
    Rewards OpenBriefcase(EBriefcaseTypes type, int amount);

    // Takes the price and opens the case, in one save. Whoever can't pay is told so and gets nothing; when nothing
    // comes out, he keeps his money.
    Rewards PurchaseBriefcase(EBriefcaseTypes type, const BriefcasePurchaseData& pack);
    static double PriceOf(EBriefcaseTypes type, const BriefcasePurchaseData& pack); // the first large pack is free

    // The commercial that pays for a thing out of a case of equipment
    struct Sponsor
    {
        const char* AdName; // for the reports
        PlacementId AdPlacementId;
    };
    static Sponsor SponsorOf(EBriefcaseTypes type);

    // In the order in which they open
    static constexpr std::array EquipmentCases = {EBriefcaseTypes::Weapon, EBriefcaseTypes::Perk, EBriefcaseTypes::Gear,
                                                  EBriefcaseTypes::Gift};
    static int CityThatSells(EBriefcaseTypes type); // its number
    static int CityIndexUnlock(EBriefcaseTypes type) { return CityThatSells(type) - 1; }
    static bool AreUnlockRequirementsMet(EBriefcaseTypes type);
    static bool IsUnlocked(EBriefcaseTypes type); // the player has seen it open up in the store
    static bool IsFirstPurchase(EBriefcaseTypes type);
    static EBriefcaseTypes NewestFreePack(); // the last case that opened whose first large pack still waits, or None

    static EBriefcaseTypes GetUnlockedBriefcases();
    static EBriefcaseTypes GetBriefcasesUnlockedAtCityIndex(int cityIndex);
    static EBriefcaseTypes GetBriefcasesAwaitingUnlockAnimation();
    static EBriefcaseTypes GetBriefcasesAwaitingFirstPurchase();
    static bool AreEquipmentCasesUnlocked();

    void InitEssentials() override;
    void InitFinal() override;

private:
    void LoadBriefcases();

    static inline std::vector<BriefcaseRef> briefcases;
};
