#pragma once

#include "game/records/capo.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <array>

class ItemSelect;
class PriceLabel;
class UI_InventoryItem;
class UILocLabelTextMesh;
struct MansionRoomSettings;

// "Mansion/Room Assignment": four people hold a meeting in a room. Nothing in the game calls for one yet.
class PNL_MansionRoomAssignment : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionRoomAssignment>& c);

    using CapoRef = std::shared_ptr<Capo>;
    void ShowRoom(const MansionRoomSettings& room, double startCost); // in cash

    void UI_BtnSelectCapo(int slotIndex);
    void UI_BtnStartOperation(); // once all four places are taken
    void UI_BtnClose();

    bool IsCapoAssigned(const Capo& capo) const;
    void ClearAssignments();

private:
    void Assign(int slotIndex, const CapoRef& capo);
    void RefreshSlots();

    Ref<UILocLabelTextMesh> roomNameTxt;
    Ref<PriceLabel> startCostTxt;
    std::vector<Ref<UI_InventoryItem>> capoElements; // by place

    std::array<CapoRef, 4> cachedAssignedCapos;
    MansionRoomType roomType{};
    double operationStartCost = 0;
};

// "Mansion/Room Capo Select": who takes a place there.
class PNL_MansionCapoSelect : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionCapoSelect>& c);

    void ShowCapos(Callback<void(const std::shared_ptr<Capo>&)> onCapoSelected,
                   Callback<bool(const Capo&)> isCapoAssigned);

private:
    Ref<ItemSelect> capoSelect;
};
