#pragma once

#include "game/records/capo.h"
#include "game/records/card_events.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class UI_IconElement;
class UI_ThingList;
class UILocLabelBase;

// "Inventory/ItemSelectWithUpgrade": what somebody could carry of a kind. It stays open after "Equip".
//     PNL_Popup_ItemsSelect::Show(capo, CardRewardType::Weapon);
class PNL_Popup_ItemsSelect : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Popup_ItemsSelect>& c);

    static void Show(const std::shared_ptr<Capo>& capo, CardRewardType kind);

protected:
    void OnInit() override;
    void OnAboveClosed() override;

private:
    Ref<UILocLabelBase> pnlTitleTxt;
    Ref<UI_IconElement> capoIcon;
    Ref<UILocLabelBase> capoText;
    Ref<UI_ThingList> thingList;
};
