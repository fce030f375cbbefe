/*
 * Lets the player pick capos for one building, up to a limit, and hands the chosen ones to a
 * callback. SetOnConfirmedCallback stores the request, builds the cards and refreshes the panel;
 * each click then changes a card's state or opens another panel. The choice is kept nowhere but in
 * the states of the suitable cards, so the counter, the overlays and the final list are read from
 * them anew. Once hidden, the panel has no building, and late events and confirmations are tested
 * against that.
 */
#include "game/city/picker/pnl_capo_select.h"

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/city/city_building.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include <algorithm>

DESCRIBE(PNL_CapoSelect)
{
    using T = PNL_CapoSelect;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(capoTemplate, capoRoot, unsuitableCapoRoot, unsuitableHeader, noneSuitableContent, assignedCaposText,
           buildingNameText, statIcon, warningContent, assignNoneOverlay, confirmButton);
    c.Operation("UI_ConfirmAssignedCapos", &T::UI_ConfirmAssignedCapos);
}

void PNL_CapoSelect::OnInit()
{
    capoPool = SceneObjectRecycler(capoTemplate, *capoRoot);
    unsuitableCapoPool = SceneObjectRecycler(capoTemplate, *unsuitableCapoRoot);
    Service::Get<CapoService>().onCapoReleased_Hospital.Add(this, &PNL_CapoSelect::OnCapoReleased);
    EventManager::Listen("ftue_capo_select_select", {this, [this] { FtueSelectCapo(); }});
}

void PNL_CapoSelect::SetOnConfirmedCallback(Ref<CityBuilding_Purchasable> newBuilding, int limit, OnConfirmed callback)
{
    // Thrown before anything is stored, so a bad call leaves the earlier request as it was.
    if (!callback)
        throw InvalidOperationError("[PNL_CapoSelect] Somebody asks for capos without a callback");
    building = std::move(newBuilding);
    capoLimit = limit;
    onConfirmedCallback = std::move(callback);
    EventManager::FireGuarded(Au_ShowCapoCanvas{}, this);
    ShowAvailableCapos();
    GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
    Refresh();
}

// Somebody may have joined the family there, or be worth more now. Whoever was chosen stays chosen.
void PNL_CapoSelect::OnAboveClosed()
{
    if (!building)
        return;
    // Read before the cards are rebuilt: ShowAvailableCapos releases them, and the choice goes
    // with them.
    const CapoList chosen = Chosen();
    ShowAvailableCapos();
    // Cards of people who weren't chosen are set, too. Somebody who already works here is built as
    // Assigned, and would be selected again although the player had just taken him off.
    for (const Ref<UI_CapoSelectElement>& element : capoElements)
        element->SetSelected(UvUtils::Contains(chosen, element->CapoData()));
    Refresh();
}

static bool HasWork(const Capo& capo)
{
    // No building and building 0 both count as no workplace.
    return capo.Job != Capo::JobType::None || capo.AssignedBuildingGUID.value_or(0) != 0;
}

void PNL_CapoSelect::SetOnConfirmedCallback(Ref<CityBuilding_Purchasable> newBuilding, OnOneConfirmed callback)
{
    OnConfirmed onConfirmed;
    // An empty callback must stay empty here. Wrapped in the lambda it would look like a valid
    // one, and the check in the other overload would not throw.
    if (callback)
        onConfirmed = [callback](const CapoList& capos)
        { callback(capos.empty() || HasWork(*capos.front()) ? nullptr : capos.front()); };
    SetOnConfirmedCallback(std::move(newBuilding), 1, onConfirmed);
}

// The cards

void PNL_CapoSelect::ShowAvailableCapos()
{
    // The lists below are only appended to, so the old cards have to go first.
    ReleaseCards();
    const BuildingMetadata& row = building->Metadata();
    buildingNameText->Set(row.NameLocId);
    statIcon->SetPicture(Service::Get<CapoService>().Settings().GetStatIcon(row.TargetStats));

    CapoList capos = CapoService::HiredCapos();
    // Others is the tail that fails the test, and its begin is the end of the suitable ones: with
    // five capos, three of them of the right class, the first three become cards that can be
    // chosen.
    auto others =
        std::ranges::stable_partition(capos, [&](const auto& capo) { return capo->UnitClass() == row.TargetStats; });
    auto order = [&](const auto& capo)
    {
        // Pairs compare by state first, then by the negated multiplier, which puts high earners on
        // top. A free capo with 1.2 stands before an assigned one with 2.0, but behind a free one
        // with 1.5.
        return std::pair(UI_CapoSelectElement::StateOf(*capo, row.Guid, building->IsRivalOwned()),
                         -capo->IncomeMultiplier());
    };
    std::ranges::stable_sort(capos.begin(), others.begin(), {}, order);
    std::ranges::sort(
        others, [](const auto& a, const auto& b)
        { return a->CardRarity() != b->CardRarity() ? a->CardRarity() > b->CardRarity() : a->Name() < b->Name(); });
    for (auto capo = capos.begin(); capo != others.begin(); ++capo)
        capoElements.push_back(AddCard(capoPool, *capo, true));
    for (const std::shared_ptr<Capo>& capo : others)
        unsuitableCapoElements.push_back(AddCard(unsuitableCapoPool, capo, false));

    capoRoot->SetActive(!capoElements.empty());
    noneSuitableContent->SetActive(capoElements.empty());
    unsuitableHeader->SetActive(!unsuitableCapoElements.empty());
    unsuitableCapoRoot->SetActive(!unsuitableCapoElements.empty());
}

Ref<UI_CapoSelectElement> PNL_CapoSelect::AddCard(SceneObjectRecycler& pool, const std::shared_ptr<Capo>& capo,
                                                  bool isSuitable)
{
    auto& element = pool.GetNew()->Need<UI_CapoSelectElement>();
    UI_CapoSelectElement::OnClicked onClicked;
    // The missing callback is what marks a card as unsuitable: InitCapo disables it, and its
    // selected overlay stays off.
    if (isSuitable)
        onClicked = {this, &PNL_CapoSelect::OnCardClicked};
    // Only the loading of the card goes on unawaited. The state is set before InitCapo returns, so
    // the new card can be counted at once.
    element.InitCapo(capo, building->Metadata(), building->IsRivalOwned(), onClicked).Forget();
    return &element;
}

void PNL_CapoSelect::ReleaseCards()
{
    // Cards drop their capo and callback while the lists still know them; after that the pools may
    // take them back, and nothing here refers to a pooled card.
    for (auto* elements : {&capoElements, &unsuitableCapoElements})
    {
        for (const Ref<UI_CapoSelectElement>& element : *elements)
            element->ClearCapoData();
        elements->clear();
    }
    capoPool.ReleaseAll();
    unsuitableCapoPool.ReleaseAll();
}

void PNL_CapoSelect::OnHidden()
{
    ReleaseCards();
    building = nullptr;
}

// Can come while the panel is hidden. Then there are no cards to go through, and without a
// building the counter and the event are left alone.
void PNL_CapoSelect::OnCapoReleased(const std::shared_ptr<Capo>& capo)
{
    for (const Ref<UI_CapoSelectElement>& element : capoElements)
        if (element->CapoData() == capo)
            element->Refresh().Forget();
    if (building)
        Refresh();
}

// Choosing

int PNL_CapoSelect::CountSelected() const
{
    // The projection turns each Ref into the element itself, on which IsSelected can be called.
    // Unsuitable cards aren't looked at, even if StateOf finds their capo Assigned.
    return int(std::ranges::count_if(
        capoElements, &UI_CapoSelectElement::IsSelected, [](const auto& e) -> auto& { return *e; }));
}

PNL_CapoSelect::CapoList PNL_CapoSelect::Chosen() const
{
    CapoList chosen;
    for (const Ref<UI_CapoSelectElement>& element : capoElements)
        if (element->IsSelected())
            chosen.push_back(element->CapoData());
    return chosen;
}

// Has to follow every change of the selection, as nothing else updates the counter, the overlays
// and which cards can be clicked.
void PNL_CapoSelect::Refresh()
{
    const int selected = CountSelected();
    assignedCaposText->SetText(Format("{0}/{1}", selected, capoLimit));
    assignNoneOverlay->SetActive(selected == 0);
    bool takesFromWork = false;
    for (const Ref<UI_CapoSelectElement>& element : capoElements)
    {
        using enum UI_CapoSelectElement::State;
        // At a limit of 4 with 4 selected, free and unavailable cards are disabled. Selected ones
        // stay clickable, so that one can be taken off, which enables the rest again.
        const bool canBeChosen = element->GetState() == Empty || element->GetState() == Unavailable;
        element->SetDisabled(selected >= capoLimit && canBeChosen); // the others can be fetched from jail or hospital
        takesFromWork |= element->IsSelected() && element->CapoData()->AssignedBuildingGUID.has_value();
    }
    // In a fight StateOf makes nobody Unavailable, so a click asks no question. This warning tells
    // instead that a chosen capo has a building.
    warningContent->SetActive(takesFromWork && building->IsRivalOwned());
    EventManager::FireGuarded("OnChoiceChanged", this);
}

void PNL_CapoSelect::Select(UI_CapoSelectElement& element, bool isSelected)
{
    // Disabled cards don't cover this alone: a confirmation may be answered later, when the last
    // place has been taken. Taking somebody off is possible at any count.
    if (isSelected && CountSelected() >= capoLimit)
        return;
    element.SetSelected(isSelected);
    if (isSelected)
        EventManager::FireGuarded(Au_HighlightCapo{}, this);
    Refresh();
}

void PNL_CapoSelect::OnCardClicked(UI_CapoSelectElement& element)
{
    switch (element.GetState())
    {
    case UI_CapoSelectElement::State::Arrested:
        GetPanelService().Show(UIPanelIds::CapoJail);
        return;
    case UI_CapoSelectElement::State::Hospitalised:
        GetPanelService().Show(UIPanelIds::CapoHospital);
        return;
    case UI_CapoSelectElement::State::Unavailable:
    {
        // The lambda keeps the capo, not the card, because cards are pooled. If the panel was
        // hidden meanwhile, capoElements is empty, no card is found and the answer does nothing.
        auto answer = [this, capo = element.CapoData()](bool confirmed)
        {
            // He may stand on another card by now.
            const auto* card = UvUtils::Find(capoElements, [&](const auto& e) { return e->CapoData() == capo; });
            if (confirmed && card)
                Select(**card, true);
        };
        const Capo& capo = *element.CapoData();
        const LocID question = capo.GetCharacterData().isWoman ? "Assigned_Elsewhere_Her" : "Assigned_Elsewhere_Him";
        GetPanelService().ShowConfirmation("Assigned_Elsewhere_Header_JGJDcT", {question, {NameOf(capo)}}, answer);
        return;
    }
    default:
        // Free and assigned cards simply switch between the two.
        Select(element, !element.IsSelected());
    }
}

// A lesson asks what comes next: somebody who can be chosen, and then the confirmation.
void PNL_CapoSelect::FtueSelectCapo() const
{
    if (CountSelected() > 0)
        return ILessons::Answer(confirmButton.Get());
    // The first free card in the order shown; if there is none, the lesson gets no answer.
    const auto* free = UvUtils::Find(capoElements, [](const auto& element)
                                     { return element->GetState() == UI_CapoSelectElement::State::Empty; });
    if (free)
        ILessons::Answer(&(*free)->GetObject(), EPointerPosition::Bottom);
}

void PNL_CapoSelect::UI_ConfirmAssignedCapos()
{
    if (!building)
        return;
    // Both are copied before the panel hides, since OnHidden releases the cards that hold the
    // choice. The callback may also ask for this panel again, which replaces the stored callback
    // while the copy is still running. An empty choice is passed on like any other.
    const CapoList chosen = Chosen();
    const OnConfirmed callback = onConfirmedCallback;
    GetPanelService().Hide(PanelId());
    callback(chosen);
    EventManager::FireGuarded("Event_CaposSelected", this);
}
