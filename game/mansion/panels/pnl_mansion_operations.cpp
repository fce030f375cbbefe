/*
 * Shows one operation: the player fills its places and sends the staff off, then sees the time
 * left, and at the end claims the reward. RefreshOperation has to come first, since the other
 * methods work on the operation and the staff it sets. The staff go by place, with null for a free
 * one. A tap on a place runs SelectPlace and ShowCandidates; a tap on a card that can go runs
 * Choose, which changes the staff and selects the place again, so that the list is rebuilt.
 * OnUpdate keeps the times and the launch button up to date.
 */
#include "game/mansion/panels/pnl_mansion_operations.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/form.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/belongings.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_text.h"
#include "game/records/audio_cues.h"
#include "game/state/price_label.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

DESCRIBE(PNL_MansionOperations)
{
    using T = PNL_MansionOperations;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(operationNameText, questNumberText, operationDescriptionText, operationTypeText, operationQuestTypeIcon,
           operationDurationText, characterIcon, rewards, requirements, instructionsText, cardTemplate, cardParent,
           notStartedContent, launchButton, hintText, inProgressContent, inProgressDurationText, skipCostText,
           completedContent);
    c.Operation("UI_LaunchOperation", &T::UI_LaunchOperation);
    c.Operation("UI_AcceptBriefing", &T::UI_AcceptBriefing);
}

void PNL_MansionOperations::OnInit()
{
    cards = SceneObjectRecycler(cardTemplate, *cardParent);
    auto close = [this]
    {
        // The events may come while the panel is closed. They don't say here which operation they
        // concern, so an open panel closes whichever it shows.
        if (IsOpen())
            UI_ClosePopup_Cancel();
    };
    EventManager::Listen("OperationCompleted", {this, close});
    EventManager::Listen("OperationsChanged", {this, close});
    EventManager::Listen("ftue_operations_select_capo", {this, [this] { FtueSelectCapo(); }});
}

// Somebody may be strong enough once his dossier has closed, or something once its sheet has.
void PNL_MansionOperations::OnAboveClosed()
{
    // Cards are drawn again with their present level. Candidates are asked for again only when a
    // place is selected, because ShowCandidates uses selectedPlace as an index.
    ShowStaff();
    if (selectedPlace >= 0)
        ShowCandidates();
}

void PNL_MansionOperations::RefreshOperation(int newOperation)
{
    // The number is set first because the methods below read it, and ShowPlaces goes before
    // ShowProgress, which looks at the staff to switch the launch button.
    operation = newOperation;
    ShowQuest();
    ShowPlaces(Service::Get<OperationService>().GetQuest(operation).QuestRequirements);
    ShowProgress();
}

static const char* IconOf(OperationQuestType type)
{
    // The order follows the values of OperationQuestType, and nothing checks the index: a new type
    // needs its icon here, at the same position.
    static constexpr const char* icons[] = {"icon_search", "icon_shield", "icon_attack", "icon_settings"};
    return icons[int(type)];
}

void PNL_MansionOperations::ShowQuest()
{
    const MansionOperationQuest& quest = Service::Get<OperationService>().GetQuest(operation);
    operationNameText->Set(quest.QuestName);
    questNumberText->SetText(Service::Get<OperationService>().WhichQuest(operation));
    operationDescriptionText->Set(quest.QuestDescription);
    // The key is built from the name of the type, so a new or renamed type needs a text under
    // "Operation_" and that name.
    operationTypeText->Set(LocID("Operation_" + ToText(quest.QuestType)));
    operationQuestTypeIcon->SetPicture(IconOf(quest.QuestType));
    operationDurationText->Set(MansionText::Duration(quest.QuestDuration));
    characterIcon->SetPicture(quest.PanelIcon);
    rewards->Refresh(Service::Get<OperationService>().GetPromise(operation));
}

// Places

void PNL_MansionOperations::ShowPlaces(const std::vector<OperationRequirement>& places)
{
    UvUtils::SetInstanceGroupToCount(requirements, int(places.size()));
    const bool canChoose = Service::Get<OperationService>().GetState(operation) == OperationState::Unlocked;
    // An unlocked quest starts with a null for each place; otherwise the staff come from the save.
    // Either way there is one entry per place, and ShowStaff counts on that when it uses the index
    // for requirements.
    staff = canChoose ? OperationService::Staff(places.size()) : Service::Get<OperationService>().GetStaff(operation);
    for (size_t i = 0; i < places.size(); ++i)
        requirements[i]->RefreshRequirement(
            places[i], [this, i] { SelectPlace(int(i)); }, [this, i] { Choose(int(i), nullptr); });
    ShowStaff();
    selectedPlace = -1;
    HideCandidates();
}

void PNL_MansionOperations::ShowStaff()
{
    const bool canChoose = Service::Get<OperationService>().GetState(operation) == OperationState::Unlocked;
    for (size_t i = 0; i < staff.size(); ++i)
        requirements[i]->AssignItem(staff[i], canChoose);
}

void PNL_MansionOperations::HideCandidates()
{
    // Both belong to the list that is about to go: the first points to one of its cards, and the
    // second would let OnUpdate go on writing over the hint.
    firstWhoCanGo = nullptr;
    firstBack.reset();
    cards.ReleaseAll();
    instructionsText->GetObject().SetActive(Service::Get<OperationService>().GetState(operation) ==
                                            OperationState::Unlocked);
    instructionsText->Set("Operation_Instructions");
    hintText->Set("Operation_WorksMeanwhile");
}

static const char* TextWhenNothingFits(CardRewardType kind)
{
    return kind == CardRewardType::Capo     ? "Operation_NobodyFits"
           : kind == CardRewardType::Weapon ? "Operation_NoGunFits"
                                            : "Operation_NoPerkFits";
}

bool PNL_MansionOperations::IsChosen(const CardRef& card) const
{
    // Free places hold null and are passed over before Equals is called.
    return UvUtils::Exists(staff, [&](const CardRef& chosen) { return chosen && chosen->Equals(&*card); });
}

// Why nobody can be chosen
void PNL_MansionOperations::ShowHint(const OperationRequirement& wanted, std::vector<OperationCandidate> candidates)
{
    // With no candidates the instructions text says so already, and a place that is filled needs
    // no reason. The list comes by value because it is thinned out below.
    if (candidates.empty() || staff[size_t(selectedPlace)])
        return;
    std::erase_if(candidates, [&](const OperationCandidate& one) { return one.level < wanted.Level; });
    if (candidates.empty())
        return hintText->Set(
            {wanted.kind == CardRewardType::Capo ? "Operation_NobodyIsStrongEnough" : "Operation_NothingIsStrongEnough",
             {ToText(wanted.Level)}});
    // One who is free and strong enough can be chosen, so there is nothing to explain.
    if (!std::ranges::all_of(candidates, &OperationCandidate::isBusy))
        return;
    const OperationService& operations = Service::Get<OperationService>();
    // Looks for the operation that ends first. With one candidate out for 40 minutes on operation
    // 0, one for 15 on operation 2 and one in jail, firstBack becomes 2. The jailed have no outOn
    // and don't count; if nobody is out, all of them are in jail.
    for (const OperationCandidate& one : candidates)
        if (one.outOn && (!firstBack || operations.GetMinutesLeft(*one.outOn) < operations.GetMinutesLeft(*firstBack)))
            firstBack = one.outOn;
    hintText->Set(firstBack ? operations.WhenIsBack(*firstBack) : "Operation_AllAreInJail");
}

void PNL_MansionOperations::SelectPlace(int place)
{
    // The places keep their callbacks while a quest runs, so a tap can still arrive here.
    if (Service::Get<OperationService>().GetState(operation) != OperationState::Unlocked)
        return;
    // exchange gives back the place selected before. Choose selects the same place again, and the
    // list then stays where the player had scrolled it; another place sets the position anew.
    const bool isOther = std::exchange(selectedPlace, place) != place;
    for (size_t i = 0; i < requirements.size(); ++i)
        requirements[i]->SetHighlighted(int(i) == place);
    ShowCandidates();
    if (isOther)
        GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
    EventManager::FireGuarded("OnChoiceChanged", this);
}

// Who may take the selected place.
void PNL_MansionOperations::ShowCandidates()
{
    HideCandidates();
    const int place = selectedPlace;
    const OperationRequirement& wanted =
        Service::Get<OperationService>().GetQuest(operation).QuestRequirements.at(size_t(place));
    std::vector<OperationCandidate> candidates = Service::Get<OperationService>().GetCandidates(wanted);
    // Whoever is chosen for any place leaves the list, so nobody can take two places.
    std::erase_if(candidates, [&](const OperationCandidate& one) { return IsChosen(one.card); });
    // The text that gave the instructions now says that nothing fits. It stays hidden when the
    // place is filled, as the list may then be empty just because the one who fits is chosen
    // already.
    instructionsText->GetObject().SetActive(candidates.empty() && !staff[size_t(place)]);
    instructionsText->Set(TextWhenNothingFits(wanted.kind));
    // Has to come after HideCandidates, which puts back the usual hint and clears firstBack.
    ShowHint(wanted, candidates);
    for (const OperationCandidate& candidate : candidates)
    {
        auto& card = cards.GetNew()->Need<UI_InventoryItem>();
        const auto capo = std::const_pointer_cast<Capo>(std::dynamic_pointer_cast<const Capo>(candidate.card));
        if (capo)
            card.Refresh(capo, wanted.Level, candidate.isBusy).Forget();
        else
            card.Refresh(candidate.card, candidate.level, wanted.Level, candidate.isBusy).Forget();
        Callback<void()> onTapped;
        // With level 5 wanted, a free capo of level 7 is chosen by a tap, while a free one of
        // level 3 or a busy one of level 9 opens his dossier. Weapons and perks open their sheet
        // instead. As the list is sorted, the first who can go is also the best of them.
        if (!candidate.isBusy && candidate.level >= wanted.Level)
        {
            onTapped = [this, place, chosen = candidate.card] { Choose(place, chosen); };
            if (!firstWhoCanGo)
                firstWhoCanGo = &card.GetObject();
        }
        else if (capo)
            onTapped = [capo] { CapoService::ShowDetails(UIPanelIds::Mansion_CapoDetails, capo); };
        else
            onTapped = [card = candidate.card] { Belongings::ShowDetails(card); };
        card.SetCallbacks(onTapped, {});
    }
}

void PNL_MansionOperations::Choose(int place, CardRef card)
{
    // Asked before anything is redrawn, because the card that has the focus may go with the old
    // list.
    const bool isByKeys = Form::Focused();
    // Null frees the place. The card comes by value, as the list whose callback held it is rebuilt
    // below.
    staff.at(size_t(place)) = card;
    if (card)
        EventManager::FireGuarded(Au_HighlightCapo{}, this);
    ShowStaff();
    // Selecting the place again rebuilds the list: the chosen card leaves it, and the one it
    // replaced comes back.
    SelectPlace(place);
    if (isByKeys) // the card has gone, and the next key would be for the order to go
        Form::Focus(requirements[size_t(place)]->GetObject().Need<Control>());
}

// A lesson asks what comes next: a place that is free, the first who can take it, and at last the order to go.
void PNL_MansionOperations::FtueSelectCapo() const
{
    if (!IsOpen() || Service::Get<OperationService>().GetState(operation) != OperationState::Unlocked)
        return;
    // With a capo in place 0 and none in place 1 this gives 1: the lesson points to place 1, or to
    // the first card that can go once that place is selected. Below 0 means that no place is free.
    const int freePlace = UvUtils::FindIndex(staff, [](const CardRef& chosen) { return !chosen; });
    if (freePlace < 0)
        ILessons::Answer(&launchButton->GetObject());
    else if (selectedPlace == freePlace)
        ILessons::Answer(firstWhoCanGo.Get());
    else
        ILessons::Answer(&requirements.at(size_t(freePlace))->GetObject(),
                         freePlace == 0 ? EPointerPosition::Left : EPointerPosition::Top); // not over the title
}

// Time

void PNL_MansionOperations::OnUpdate()
{
    if (!IsOpen())
        return;
    ShowProgress();
    if (!firstBack)
        return;
    // firstBack is set only while a place is selected, so ShowCandidates has a valid index here.
    // Once the time is up the list is built again, as those who were out may now be free, and
    // firstBack is found anew.
    if (Service::Get<OperationService>().GetMinutesLeft(*firstBack) > 0)
        hintText->Set(Service::Get<OperationService>().WhenIsBack(*firstBack));
    else
        ShowCandidates();
}

void PNL_MansionOperations::ShowProgress()
{
    const OperationState state = Service::Get<OperationService>().GetState(operation);
    // Each part belongs to one state, so a locked operation shows none of the three.
    notStartedContent->SetActive(state == OperationState::Unlocked);
    inProgressContent->SetActive(state == OperationState::InProgress);
    completedContent->SetActive(state == OperationState::Completed);
    // Launch doesn't check that the staff are complete, so the button stays off while any place
    // holds null.
    if (state == OperationState::Unlocked)
        launchButton->SetInteractable(!UvUtils::Contains(staff, CardRef()));
    if (state != OperationState::InProgress)
        return;
    inProgressDurationText->Set(Service::Get<OperationService>().WhenIsBack(operation));
    skipCostText->Show(CurrencyTypes::Hard, Service::Get<OperationService>().GetSkipCost(operation));
}

void PNL_MansionOperations::UI_LaunchOperation()
{
    Service::Get<OperationService>().Launch(operation, staff);
    UI_ClosePopup_Cancel();
}

void PNL_MansionOperations::UI_AcceptBriefing()
{
    // One operation serves two buttons' worth of work: while the quest runs it asks for the skip,
    // and otherwise it claims. The skip doesn't close the panel here, and its answer is not used.
    if (Service::Get<OperationService>().GetState(operation) == OperationState::InProgress)
    {
        Service::Get<OperationService>().Skip(operation);
        return;
    }
    // Claimed before the panel closes, while the completed part is still there to give the point
    // from which the rewards fly.
    Service::Get<OperationService>().Claim(operation, completedContent->Need<Rect>().ScreenArea().Middle());
    UI_ClosePopup_Cancel();
}
