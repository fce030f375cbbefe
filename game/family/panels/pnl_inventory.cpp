/*
 * Runs a tabbed screen of people and things. Tab clicks and each opening go through SetTab, which
 * records the current tab, then fills capoSelect with people or hands any other kind to thingList.
 * Choosing a person opens another panel on top, and when that closes OnAboveClosed redraws
 * whichever tab is current. Lessons ask by event for a suitable person and get an answer only
 * while the people are shown. Closing passes through an interstitial, whose callback hides the
 * panel and saves the game.
 */
#include "game/family/panels/pnl_inventory.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "game/family/cards/item_select.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/panels/ui_thing_list.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/belongings.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/widgets/button_tabs.h"

DESCRIBE(PNL_Inventory)
{
    using T = PNL_Inventory;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(tabs, locks, capoSelect, currentCapoNumTxt, doorButton, doorNotifier, thingList);
    c.Operation("UI_ShowDoorClicked", &T::UI_ShowDoorClicked);
    c.Operation("UI_LockedTabClicked", &T::UI_LockedTabClicked);
    c.Operation("UI_CloseClicked", &T::UI_CloseClicked);
}

void PNL_Inventory::OnInit()
{
    // The tab's index is cast straight to CardRewardType, so the buttons must stand in the order
    // of that enum. The locks and the cues below are indexed the same way.
    tabs->selected.Add([this](int tab) { SetTab(CardRewardType(tab)); });

    // Lessons ask for one of the people.
    using Question = std::pair<const char*, bool (*)(const Capo&)>;
    // Each question is paired with a test for the person it means. The tests are plain function
    // pointers copied into the listeners, so they stay valid after this temporary list is gone.
    for (const auto& [question, isMeant] :
         {Question("ftue_worker", &CapoService::IsTino), Question("Darkenator_SelectCapos", [](auto&) { return true; }),
          Question("Darkenator_SelectCaposNoWeapon", [](const Capo& capo) { return capo.HasDefaultWeapon(); }),
          Question("Darkenator_SelectCaposNoPerk", [](const Capo& capo) { return !capo.HasPerkEquipped(); }),
          Question("Darkenator_SelectCaposLevelOne", [](const Capo& capo) { return capo.Level == 1; })})
        EventManager::Listen(question, {this, [this, isMeant] { PointAtFirst(isMeant); }});
}

void PNL_Inventory::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Forced, because currentTab begins as Capo and may still be Capo from the last opening;
    // SetTab would otherwise return early and leave the old list standing.
    SetTab(CardRewardType::Capo, true);
}

void PNL_Inventory::OnShown()
{
    EventManager::FireGuarded(Au_Inventory_UIClick{}, this);
}

// A dossier has closed: he may be stronger now. Or it was the store, where everything can be had.
void PNL_Inventory::OnAboveClosed()
{
    RefreshTabStates();
    if (currentTab == CardRewardType::Capo)
        RefreshCapos();
    else
        thingList->Refresh();
}

// Tabs

void PNL_Inventory::SetTab(CardRewardType tab, bool forceRefresh)
{
    // Comes before the early return, so the locks are brought up to date even when the tab doesn't
    // change.
    RefreshTabStates();
    if (tab == currentTab && !forceRefresh)
        return;
    // Set before the buttons are told: should that raise the selected event again, the nested
    // SetTab finds the same tab and returns.
    currentTab = tab;
    tabs->ButtonEvent_SetButtonAsActive(int(tab));
    // One cue per kind, in enum order. A new CardRewardType that gets a tab needs its entry here,
    // or the index below runs past the end.
    static constexpr void (*cues[])(const AnyValue&) = {
        FireCue<Au_Inventory_ShowCapoTab>, FireCue<Au_Inventory_ShowWeaponsTab>, FireCue<Au_Inventory_ShowPerksTab>,
        FireCue<Au_Inventory_ShowGearTab>, FireCue<Au_Inventory_ShowGiftsTab>};
    cues[size_t(tab)](this);
    if (tab != CardRewardType::Capo)
        return thingList->Show(tab);
    RefreshCapos();
    // Only a change of tab or a new opening sets the scroll position here; OnAboveClosed calls
    // RefreshCapos alone.
    capoSelect->GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
}

// A kind counts as known once the requirements of its case are met, or as soon as one thing of it
// is owned. Something won ahead of its case therefore opens the tab early.
static bool IsKnown(CardRewardType kind)
{
    if (BriefcaseService::AreUnlockRequirementsMet(Belongings::CaseOf(kind)))
        return true;
    return UvUtils::Exists(Belongings::All(kind), [](const ThingRef& thing) { return Belongings::IsOwned(*thing); });
}

void PNL_Inventory::RefreshTabStates()
{
    for (size_t i = 0; i < locks.size(); ++i)
        if (locks[i])
            locks[i]->SetActive(!IsKnown(CardRewardType(i)));
}

void PNL_Inventory::UI_LockedTabClicked(int tab)
{
    const int city = BriefcaseService::CityThatSells(Belongings::CaseOf(CardRewardType(tab)));
    EventManager::FireGuarded(TextNotificationData{"Navigation_Locked_HZZ1Gt", ToText(city)}, this);
    if (locks[tab])
        Pointer::Refuse(*locks[tab]);
}

// People

void PNL_Inventory::RefreshCapos()
{
    // The total counts all characters of type Player, hired or not: three hired out of twelve read
    // 3 / 12.
    const size_t everybody = Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player).size();
    currentCapoNumTxt->SetText(Format("{0} / {1}", CapoService::NumHiredCapos(), everybody));
    const size_t waiting = CapoService::UnhiredCapos().size();
    doorButton->SetActive(waiting > 0);
    doorNotifier->SetText(ToText(waiting));
    capoSelect->ShowCapos({.onHiredCapoSelected = {this, &PNL_Inventory::ShowCapo},
                           .onUnhiredCapoSelected = {this, &PNL_Inventory::ShowUnhiredCapo}});
}

void PNL_Inventory::PointAtFirst(bool (*isMeant)(const Capo&)) const
{
    if (currentTab != CardRewardType::Capo)
        return;
    // Cards of people who aren't hired may have no capo, so this is checked before the test
    // dereferences it.
    auto shows = [&](const auto& card) { return card->GetCapo() && isMeant(*card->GetCapo()); };
    if (const auto* card = UvUtils::Find(capoSelect->Cards(), shows))
        ILessons::Answer(&(*card)->GetObject(), EPointerPosition::Left); // not over the tabs
}

void PNL_Inventory::ShowCapo(const std::shared_ptr<Capo>& capo)
{
    EventManager::FireGuarded(Au_Inventory_UIClick{}, this);
    if (capo->Job == Capo::JobType::Hospitalised)
    {
        GetPanelService().Show(UIPanelIds::CapoHospital);
        return;
    }
    // Taken from the cards and not from CapoService, so that leafing through the dossier follows
    // the order on screen. The chosen one is among them, and so are patients; cards without a capo
    // are left out.
    std::vector<std::shared_ptr<Capo>> others; // as they lie there
    for (const Ref<UI_InventoryItem>& card : capoSelect->Cards())
        if (card->GetCapo())
            others.push_back(card->GetCapo());
    PNL_CapoDetails::Show(UIPanelIds::Mansion_CapoDetails, capo, std::move(others));
}

void PNL_Inventory::ShowUnhiredCapo(const CharacterData& character)
{
    EventManager::FireGuarded(Au_Inventory_UIClick{}, this);
    PNL_CapoDetails::Show(UIPanelIds::CapoDetailsLocked, character);
}

void PNL_Inventory::UI_ShowDoorClicked()
{
    // Asked again at the click, since front() on an empty list is undefined and the button's state
    // dates from the last RefreshCapos.
    if (!CapoService::UnhiredCapos().empty())
        CapoService::UnhiredCapos().front()->OnSelected();
}

// Closing

void PNL_Inventory::UI_CloseClicked()
{
    // Nothing is hidden or saved yet; that waits until the interstitial calls ClosePanel.
    IInterstitials::Show(PlacementId::CITY_TRANSITION_INVENTORY, {this, &PNL_Inventory::ClosePanel});
}

void PNL_Inventory::ClosePanel()
{
    GetPanelService().Hide(PanelId());
    SaveGameService::SaveGame();
}
