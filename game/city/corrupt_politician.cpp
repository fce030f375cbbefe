/*
 * Sells a rise in income for capos of one class. Bribe takes the cash and ApplyPoliticianBribe
 * passes the settings to CapoService, tells the listeners and saves. GetIncomeFactor needs no
 * politician: it reads the increases from StatIncreasePercent in the save.
 */
#include "game/city/corrupt_politician.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_object.h"
#include "game/city/city_building.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>

DESCRIBE(PoliticianData)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(Name, ModifierName, ModifierDescription, Icon, MinRarity, targetStats, PercentIncrease);
}

class JudgeSettings : public PoliticianData
{
public:
    static void Describe(Class<JudgeSettings>& c);
};
DESCRIBE(JudgeSettings)
{
    c.Extends<PoliticianData>();
}

class CouncillorSettings : public PoliticianData
{
public:
    static void Describe(Class<CouncillorSettings>& c);
};
DESCRIBE(CouncillorSettings)
{
    c.Extends<PoliticianData>();
}

DESCRIBE(CorruptPolitician)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(politicianData);
}

// Searched for upwards from this object; null when no purchasable building is found there.
CityBuilding_Purchasable* CorruptPolitician::AssignedBuilding() const
{
    return GetObject().FindInParents<CityBuilding_Purchasable>();
}

double CorruptPolitician::GetBribeCost() const
{
    // At an income of 300 a minute the bribe costs 3000.
    static constexpr double minutesOfIncome = 10; // he brings as much at least
    return minutesOfIncome * CityIncome::CurrencyPerMinute_NonZero;
}

bool CorruptPolitician::Bribe()
{
    // The order protects his cash: while a favour runs, Spend isn't even called.
    if (CityOverviewService::IsFavoured() ||
        !Service::Get<CurrencyService>().Spend(CurrencyTypes::Soft, GetBribeCost(), "politician"))
        return false;
    ApplyPoliticianBribe();
    return true;
}

void CorruptPolitician::ApplyPoliticianBribe()
{
    // Applied before the event and the save, so that both come after the change.
    CapoService::ApplyPoliticianModifier(Data().MinRarity, Data().targetStats, Data().PercentIncrease);
    EventManager::FireGuarded(Au_AssignPolitician{}, this);
    SaveGameService::SaveGame();
}

double CorruptPolitician::GetIncomeFactor(const Capo& capo)
{
    const UserCoreData& save = SaveGameService::SaveData();
    // Nothing stored means a factor of 1, which leaves the income as it is.
    if (!save.StatIncreasePercent)
        return 1;
    float percent = 0;
    // The largest fitting increase counts, not their sum. With 50 from Common and 80 from Rare for
    // his class, a Rare capo gets 1.8 and a Common one 1.5.
    for (const auto& [minRarity, increases] : *save.StatIncreasePercent)
        if (auto increase = increases.find(capo.UnitClass());
            increase != increases.end() && capo.CardRarity() >= minRarity)
            percent = std::max(percent, increase->second);
    return 1 + percent / 100;
}
