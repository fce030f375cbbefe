/*
 * Keeps a list of ids in the save that names the people chosen for a fight. A flag taken from the
 * fight picks one of two lists, and the methods reach it anew through Ids(), so that a change here
 * is at once a change of the save. The order of the list is the order of the team.
 */
#include "game/shootout/line_up.h"

#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/shootout/shootout_data.h"
#include "game/state/save_game_service.h"

LineUp::LineUp(const ShootoutInfo& fight) : isForDebt(fight.IsDebtCollection()), places(fight.places) {}

std::vector<int>& LineUp::Ids() const
{
    UserCoreData& save = SaveGameService::SaveData();
    return isForDebt ? save.shootoutLineUp_DC : save.shootoutLineUp;
}

LineUp::Team LineUp::People() const
{
    Team people;
    // An id for which no hired capo is found is skipped, so the team can be shorter than the list
    // that IsFull() counts.
    for (int id : Ids())
        if (const std::shared_ptr<Capo> capo = Service::Get<CapoService>().GetHiredCapo(id))
            people.push_back(capo);
    return people;
}

bool LineUp::Has(const Capo& capo) const
{
    return UvUtils::Contains(Ids(), capo.InstanceGUID.value());
}

bool LineUp::IsFull() const
{
    return int(Ids().size()) >= places;
}

void LineUp::Toggle(const Capo& capo)
{
    // Nothing erased means that he wasn't in the team, so he joins at its end.
    if (std::erase(Ids(), capo.InstanceGUID.value()) == 0)
        Ids().push_back(*capo.InstanceGUID);
}

void LineUp::Clear()
{
    Ids().clear();
}

void LineUp::FillWithStrongest()
{
    // Taken before Clear() empties the list. Those already chosen come first and keep their
    // places; Has() drops whoever turns up again among the strongest.
    Team candidates = People();
    std::ranges::copy_if(PowerLevelService::StrongestFirst(CapoService::HiredCapos()), std::back_inserter(candidates),
                         &Capo::HasWeaponEquipped);
    Clear();
    for (const std::shared_ptr<Capo>& capo : candidates)
        if (capo->CanFight() && !Has(*capo) && !IsFull())
            Ids().push_back(capo->InstanceGUID.value());
}

void LineUp::CallLastTeam()
{
    // Everybody goes on the list first, since FillWithStrongest() asks only newcomers for a
    // weapon; it then cuts the list down to the places.
    const bool isFirstFight = !isForDebt && SaveGameService::SaveData().shootoutTotal == 0;
    if (isFirstFight && Ids().empty())
        for (const std::shared_ptr<Capo>& capo : PowerLevelService::StrongestFirst(CapoService::HiredCapos()))
            Ids().push_back(capo->InstanceGUID.value());
    if (!Ids().empty())
        FillWithStrongest();
}
