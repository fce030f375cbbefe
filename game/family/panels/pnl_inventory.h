#pragma once

#include "game/records/capo.h"
#include "game/records/card_events.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class ButtonTabs;
class ItemSelect;
class Label;
class UI_ThingList;
struct CharacterData;

// "Inventory/MainInventory", and "Shootout/Inventory" over the choice of a team: all people and things, a tab a kind.
// It begins with the people.
class PNL_Inventory : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Inventory>& c);

    void SetTab(CardRewardType tab, bool forceRefresh = false);

    void UI_ShowDoorClicked();
    void UI_LockedTabClicked(int tab);
    void UI_CloseClicked();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnShown() override;
    void OnAboveClosed() override;

private:
    void RefreshTabStates();
    void RefreshCapos();
    void PointAtFirst(bool (*isMeant)(const Capo&)) const;
    void ShowCapo(const std::shared_ptr<Capo>& capo);
    void ShowUnhiredCapo(const CharacterData& character);
    void ClosePanel();

    Ref<ButtonTabs> tabs;                // by CardRewardType
    std::vector<Ref<SceneObject>> locks; // of the tabs; people have none

    Ref<ItemSelect> capoSelect;
    Ref<Label> currentCapoNumTxt;
    Ref<SceneObject> doorButton;
    Ref<Label> doorNotifier;

    Ref<UI_ThingList> thingList; // on all other tabs

    CardRewardType currentTab = CardRewardType::Capo;
};
