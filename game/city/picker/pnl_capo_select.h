#pragma once

#include "game/city/picker/ui_capo_select_element.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class CityBuilding_Purchasable;
class Image;

// "CapoSelect": the player chooses who works at a business, or who fights for it. Those of its class come first, at
// their head who is free, the best earner on top; the others are shown, but can't be chosen.
//     panels.ShowCapoSelect(Ref(&building), 4, PNL_CapoSelect::OnConfirmed([](const auto& capos) {…}));
class PNL_CapoSelect : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_CapoSelect>& c);

    using CapoList = std::vector<std::shared_ptr<Capo>>;
    using OnConfirmed = Callback<void(const CapoList& capos)>;
    void SetOnConfirmedCallback(Ref<CityBuilding_Purchasable> building, int limit, OnConfirmed callback);
    // One for a place in a fight, or nobody: also when the chosen one works somewhere.
    using OnOneConfirmed = Callback<void(const std::shared_ptr<Capo>& capo)>;
    void SetOnConfirmedCallback(Ref<CityBuilding_Purchasable> building, OnOneConfirmed callback);

    void UI_ConfirmAssignedCapos();
    const std::vector<Ref<UI_CapoSelectElement>>& CapoElements() const { return capoElements; } // as they are shown

protected:
    void OnInit() override;
    void OnHidden() override;
    void OnAboveClosed() override;

private:
    void ShowAvailableCapos();
    Ref<UI_CapoSelectElement> AddCard(SceneObjectRecycler& pool, const std::shared_ptr<Capo>& capo, bool isSuitable);
    void ReleaseCards();
    void OnCardClicked(UI_CapoSelectElement& element);
    void OnCapoReleased(const std::shared_ptr<Capo>& capo);
    void Select(UI_CapoSelectElement& element, bool isSelected);
    void Refresh();
    int CountSelected() const;
    CapoList Chosen() const;
    void FtueSelectCapo() const;

    Ref<SceneObject> capoTemplate;
    Ref<SceneObject> capoRoot;
    Ref<SceneObject> unsuitableCapoRoot;
    Ref<SceneObject> unsuitableHeader;
    Ref<SceneObject> noneSuitableContent;
    Ref<Label> assignedCaposText;
    Ref<UILocLabelTextMesh> buildingNameText;
    Ref<Image> statIcon;
    Ref<SceneObject> warningContent;    // who is taken from his business for a fight
    Ref<SceneObject> assignNoneOverlay; // nobody is chosen
    Ref<SceneObject> confirmButton;

    Ref<CityBuilding_Purchasable> building;
    int capoLimit = 1;
    OnConfirmed onConfirmedCallback;
    SceneObjectRecycler capoPool;
    SceneObjectRecycler unsuitableCapoPool;
    std::vector<Ref<UI_CapoSelectElement>> capoElements;
    std::vector<Ref<UI_CapoSelectElement>> unsuitableCapoElements;
};
