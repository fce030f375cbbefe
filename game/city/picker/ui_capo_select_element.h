#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/records/capo.h"

class Button;
class Label;
class UI_IconElement;
class UI_InventoryItem;
class UILocLabelTextMesh;
struct BuildingMetadata;

// A card of the capo picker: what he earns at the business, and whether he can be had.
class UI_CapoSelectElement : public Component
{
public:
    static void Describe(Class<UI_CapoSelectElement>& c);

    // Who is free comes first. Unavailable ones work elsewhere.
    MEMBER_ENUM(State, Empty, Assigned, Unavailable, Arrested, Hospitalised);
    static State StateOf(const Capo& capo, int buildingGUID, bool isForFight);
    using OnClicked = Callback<void(UI_CapoSelectElement&)>;

    // The card begins anew, whoever it showed before. Without a callback he is only shown.
    Task<> InitCapo(std::shared_ptr<Capo> capo, const BuildingMetadata& building, bool isForFight, OnClicked onClicked);
    void ClearCapoData();
    Task<> Refresh(); // he may have come back from somewhere

    const std::shared_ptr<Capo>& CapoData() const { return capoData; }
    State GetState() const { return state; }
    bool IsSelected() const { return state == State::Assigned; }
    void SetSelected(bool isSelected); // who was taken from elsewhere goes back there
    void SetDisabled(bool isDisabled); // there is no room for him
    void UI_CapoOnClicked();

private:
    void SetState(State newState);

    Ref<UI_InventoryItem> card;
    Ref<Button> selectionButton;
    Ref<SceneObject> unavailableContent;
    Ref<UILocLabelTextMesh> workplaceText;
    Ref<SceneObject> hospitalisedContent;
    Ref<Label> statMultiplierText;
    std::vector<Ref<UI_IconElement>> idleCitySkillIcons; // coloured where they help this business

    std::shared_ptr<Capo> capoData;
    int buildingGUID = 0;
    bool isForFight = false;
    State state = State::Empty;
    OnClicked onClicked;
};
