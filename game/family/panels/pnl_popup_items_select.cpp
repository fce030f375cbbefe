/*
 * Opens the list of things of one kind for one person. Show picks the words by kind, sets his name
 * and picture, and leaves the choice of things to thingList. The list is read again when a panel
 * above closes, and a lesson can ask for its first card.
 */
#include "game/family/panels/pnl_popup_items_select.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "game/family/panels/ui_thing_list.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(PNL_Popup_ItemsSelect)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(pnlTitleTxt, capoIcon, capoText, thingList);
}

void PNL_Popup_ItemsSelect::OnInit()
{
    // Looks into the list only when the event comes, so the answer is the card that is first at
    // that time.
    auto onItemselectFirstAvailable = [this] { ILessons::Answer(thingList->FirstCard()); };
    EventManager::Listen("ftue_itemselect_first_available", {this, onItemselectFirstAvailable});
}

void PNL_Popup_ItemsSelect::OnAboveClosed()
{
    // A level may have been bought in the panel above, and the cards would still show the old
    // state.
    thingList->Refresh();
}

void PNL_Popup_ItemsSelect::Show(const std::shared_ptr<Capo>& capo, CardRewardType kind)
{
    struct Words
    {
        const char* title;
        const char* forWhom;
    };
    // The kind is the index into this table, so a new kind needs its row at the same position as
    // in the enum.
    static constexpr Words words[] = {{"Capos", "Capos"}, // by CardRewardType
                                      {"Weapons_Header", "Thing_WeaponFor"},
                                      {"Perks_Header", "Thing_PerkFor"},
                                      {"Gear_Header", "Thing_GearFor"},
                                      {"Gifts_Header", "Thing_GiftFor"}};
    auto& panel = dynamic_cast<PNL_Popup_ItemsSelect&>(GetPanelService().Show(UIPanelIds::ItemSelectWithUpgrade));
    panel.pnlTitleTxt->Set(LocID(words[int(kind)].title));
    panel.capoText->Set({words[int(kind)].forWhom, {NameOf(*capo)}});
    panel.capoIcon->LoadIcon(capo->IconAddress(), capo->CardRarity()).Forget();
    panel.thingList->Show(kind, capo);
}
