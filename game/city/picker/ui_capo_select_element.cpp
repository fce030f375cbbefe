/*
 * Shows one capo against one building and tells whether he is free, chosen, busy, in jail or in
 * hospital. InitCapo stores whom and what the card is about, Refresh works out the state with
 * StateOf, and SetState is where state and overlays change together. Selecting alters only the
 * card, not the capo, so a choice stays a draft until somebody acts on it. After ClearCapoData the
 * card needs InitCapo before it can be refreshed or selected.
 */
#include "game/city/picker/ui_capo_select_element.h"

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/idle_skills.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(UI_CapoSelectElement)
{
    using T = UI_CapoSelectElement;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(card, selectionButton, unavailableContent, workplaceText, hospitalisedContent, statMultiplierText,
           idleCitySkillIcons);
    c.Operation("UI_CapoOnClicked", &T::UI_CapoOnClicked);
}

Task<> UI_CapoSelectElement::InitCapo(std::shared_ptr<Capo> capo, const BuildingMetadata& building, bool forFight,
                                      OnClicked newOnClicked)
{
    capoData = std::move(capo);
    buildingGUID = building.Guid;
    isForFight = forFight;
    onClicked = std::move(newOnClicked);

    statMultiplierText->SetText(UvUtils::ToBonusString(capoData->IncomeMultiplier()));
    const std::vector<std::string>& skills = capoData->GetCharacterData().idleCitySkillIds;
    // Icons and skills are matched by position, and the shorter list ends the loop: with three
    // skills and two icons, the third skill isn't shown.
    for (size_t i = 0; i < std::min(skills.size(), idleCitySkillIcons.size()); ++i)
        idleCitySkillIcons[i]->SetGreyscale(
            !IdlePassiveCitySkillsService::DoesPassiveSkillAffectBuilding(skills[i], building));
    // Set both ways, since a pooled card may still be disabled from its last use.
    SetDisabled(!onClicked);
    return Refresh();
}

void UI_CapoSelectElement::ClearCapoData()
{
    card->Refresh(std::shared_ptr<Capo>()).Forget();
    capoData = nullptr;
    onClicked = nullptr;
}

// A fight takes people from their work, too.
UI_CapoSelectElement::State UI_CapoSelectElement::StateOf(const Capo& capo, int buildingGUID, bool isForFight)
{
    // Jail and hospital are asked first, so they win over any building or fight he is assigned to.
    if (capo.Job == Capo::JobType::Jail)
        return State::Arrested;
    if (capo.Job == Capo::JobType::Hospitalised)
        return State::Hospitalised;
    if (isForFight)
        return capo.IsAssignedToPreShootout ? State::Assigned : State::Empty;
    // A missing building equals no number. For building 7, a capo assigned to 7 is Assigned; one
    // assigned to 9 with a job is Unavailable.
    if (capo.AssignedBuildingGUID == buildingGUID)
        return State::Assigned;
    return capo.Job == Capo::JobType::None ? State::Empty : State::Unavailable;
}

Task<> UI_CapoSelectElement::Refresh()
{
    Task<> loading = card->Refresh(capoData);
    SetState(StateOf(*capoData, buildingGUID, isForFight));
    return loading;
}

void UI_CapoSelectElement::SetState(State newState)
{
    state = newState;
    card->ToggleSelectedOverlay(state == State::Assigned && onClicked);
    hospitalisedContent->SetActive(state == State::Hospitalised);
    unavailableContent->SetActive(state == State::Unavailable);
    if (state != State::Unavailable)
        return;
    // Unavailable follows from the job alone, so there may be no building to name; a general text
    // stands in.
    if (capoData->AssignedBuildingGUID)
        workplaceText->Set(
            Service::Get<CityOverviewService>().GetBuildingMetadata(*capoData->AssignedBuildingGUID).NameLocId);
    else
        workplaceText->Set(LocID("Assigned_Elsewhere_Header_JGJDcT"));
}

void UI_CapoSelectElement::SetSelected(bool isSelected)
{
    if (isSelected)
        return SetState(State::Assigned);
    // The state is worked out from the capo again, so one who works elsewhere becomes Unavailable.
    // One who belongs here would come out as Assigned and could never be taken off, hence Empty.
    const State own = StateOf(*capoData, buildingGUID, isForFight);
    SetState(own == State::Assigned ? State::Empty : own);
}

void UI_CapoSelectElement::SetDisabled(bool isDisabled)
{
    card->ToggleDisabledOverlay(isDisabled);
    selectionButton->SetInteractable(!isDisabled);
}

void UI_CapoSelectElement::UI_CapoOnClicked()
{
    if (onClicked)
        onClicked(*this);
}
