/*
 * Lets the player put together a team for a fight, compares it with the rivals, heals it and sends
 * it off. On showing, MakeFight() of the subclass supplies the fight, from which the stage and the
 * rivals are drawn. The team lives in the saved line-up, not here: each change goes there, and
 * Refresh() then reads it back and redraws what depends on it. ChosenFight() joins the fight and
 * the team for Start(), which each subclass carries out in its own way, one for blocks and one for
 * debts.
 */
#include "game/shootout/panels/pnl_pre_shootout.h"

#include "engine/core/value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/form.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"
#include "engine/ui/screen.h"
#include "engine/ui/scroll_view.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_attributes.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/cue.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/audio_cues.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/fight_reports.h"
#include "game/shootout/panels/ui_character_locator.h"
#include "game/state/currency_service.h"
#include "game/state/first_gifts.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/stage_picture.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_power_level_display.h"

#include <algorithm>
#include <ranges>

DESCRIBE(PNL_PreShootout)
{
    using T = PNL_PreShootout;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(buildingNameText, unavailableContent, emptyTeamContent, startShootoutButton, healAllButton,
           healAllButtonFree, healAllText, wellAgainText, playerHealthText, playerHealthFill, rivalHealthText,
           playerPowerLevelDisplay, rivalPowerLevelDisplay, classRuleFrame, classRule, availableCapoSelect,
           assignedCapoItems, stageTemplate, stagePicture);
    c.Operation("UI_AutoAssignTeamMembers", &T::UI_AutoAssignTeamMembers);
    c.Operation("UI_HealAll", &T::UI_HealAll);
    c.Operation("UI_HealAllFree", &T::UI_HealAllFree);
    c.Operation("UI_ShowInventoryBtn", &T::UI_ShowInventoryBtn);
    c.Operation("UI_OnStartShootout", &T::UI_OnStartShootout);
}

void PNL_PreShootout::OnInit()
{
    DunmarrowUIPanel::OnInit();
    // The callbacks hold the number of the place, not a capo, as the places are filled differently
    // after each change. Who stands there is looked up at the tap.
    for (size_t i = 0; i < assignedCapoItems.size(); ++i)
        assignedCapoItems[i]->SetCallbacks([this, i] { OpenCapoDetails(i); }, [this, i] { UnassignCapo(i); });
}

// Somebody may be stronger once a dossier above has closed.
void PNL_PreShootout::OnAboveClosed()
{
    // The roster is sorted by power, so new strength can change its order, and it is set up again
    // before the rest is refreshed.
    ShowRoster();
    Refresh();
}

void PNL_PreShootout::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Must come first: the steps below read the fight, for its rivals, its places and the kind of
    // line-up it needs.
    fight = MakeFight();
    // Kept in a field, because RefreshHealth() needs it on each update.
    rivalPowerLevel = fight.RivalPowerLevel();
    ShowStage();
    ShowRivals();
    ShowClassRule();
    unavailableContent->SetActive(!IsAvailable());
    // Before the roster, whose cards ask who is in the team, and before Refresh(), which draws it.
    Team().CallLastTeam();
    ShowRoster();
    availableCapoSelect->GetObject().FindInChildren<ScrollView>()->SetNormalizedPosition({0, 1});
    Refresh();
    // Taken back in OnHideCalled(), so a release from hospital is heard only while the panel is
    // shown.
    Service::Get<CapoService>().onCapoReleased_Hospital.Add(this, &PNL_PreShootout::OnCapoReleased);
    // Last, so that the report includes the team just called.
    FightReports::ReportOpening(ChosenFight());
}

void PNL_PreShootout::OnHideCalled()
{
    Service::Get<CapoService>().onCapoReleased_Hospital.Remove(this, &PNL_PreShootout::OnCapoReleased);
    PutOut();
    // The places below belong to the stage that ShowStage() has set up, so they are let go along
    // with it.
    stagePicture->Clear();
    ourPlaces.clear();
    rivalPlaces.clear();
    bossPlace = nullptr;
    DunmarrowUIPanel::OnHideCalled();
}

void PNL_PreShootout::ShowStage()
{
    // The template must have children named Ours, Rivals and Boss, with locators in them. Their
    // order decides which member of the team or rival stands where.
    const SceneObject& stage = stagePicture->Show(*stageTemplate);
    ourPlaces = stage.FindChild("Ours")->FindAll<UI_CharacterLocator>();
    rivalPlaces = stage.FindChild("Rivals")->FindAll<UI_CharacterLocator>();
    bossPlace = &stage.FindChild("Boss")->Need<UI_CharacterLocator>();
}

// A row for each room, and the boss in front.
void PNL_PreShootout::ShowRivals()
{
    double health = 0;
    // Rivals count with their full health, as they enter the fight unhurt.
    for (const CapoRef& rival : fight.RivalCapos.GetAllRivalDatas())
        health += rival->GetMaxHealth();
    rivalHealthText->SetText(UvUtils::AbbreviatedString(health));
    CapoRef boss;
    for (size_t i = 0; i < rivalPlaces.size(); ++i)
    {
        const auto& rooms = fight.RivalCapos.RivalData;
        // Splits a running number into room and place. If a room held 3, number 7 would be place 1
        // of room 2, both counted from 0.
        const size_t room = i / ShootoutData::MAX_CAPOS_PER_ROOM;
        const size_t place = i % ShootoutData::MAX_CAPOS_PER_ROOM;
        // A room with fewer rivals leaves its last places empty, and nobody moves up from the next
        // room. The room is checked first, because the second test reads from it.
        const bool isTaken = room < rooms.size() && place < rooms[room].size();
        CapoRef rival = isTaken ? rooms[room][place] : nullptr;
        // Takes the boss out of his row, so his place there is drawn empty and he appears only in
        // front.
        if (rival && rival->IsBoss)
            boss = std::exchange(rival, nullptr);
        rivalPlaces[i]->Refresh(rival);
    }
    bossPlace->Refresh(boss);
    // Wide screens only: at a width of 1920 the height must be below 1152, so 1080 moves the frame
    // aside and 1440 doesn't.
    const bool isBesideHisHead = boss && Screen::Size().y < 0.6f * Screen::Size().x; // else he stands farther below
    classRuleFrame->SetOffset({isBesideHisHead ? -100 : 0, classRuleFrame->Offset().y});
}

void PNL_PreShootout::ShowClassRule()
{
    // The signs are filled from the last to the first: the last shows Enforcer, and each one
    // before it shows what GetCounterAttribute() gives for the sign that follows.
    Capo::Stats shown = Capo::Stats::Enforcer;
    for (const Ref<Image>& sign : std::views::reverse(classRule))
    {
        sign->SetPicture(Constants().attributes[size_t(shown)].diamondIcon);
        shown = Service::Get<DamageService>().GetCounterAttribute(shown);
    }
}

// The team

ShootoutInfo PNL_PreShootout::ChosenFight() const
{
    // A copy is filled, so the panel's own fight stays without a team and can't fall behind the
    // line-up.
    ShootoutInfo chosen = fight;
    chosen.PlayerCapos = AssignedCapos();
    return chosen;
}

bool PNL_PreShootout::CanStartShootout() const
{
    // The team is read once for both tests. An empty one needs its own test, because all_of is
    // true when there is nobody to ask.
    const LineUp::Team team = AssignedCapos();
    return IsAvailable() && !fight.ShootoutRooms.empty() && !team.empty() && std::ranges::all_of(team, &Capo::CanFight);
}

double PNL_PreShootout::PlayerPowerLevel() const
{
    return PowerLevelService::GetTeamPowerLevel(AssignedCapos());
}

void PNL_PreShootout::OnAvailableCapoSelected(const CapoRef& capo)
{
    // The obstacles below hold only for those who join. Whoever is in the team can always be taken
    // out, even if he is wounded or the team is full.
    const bool joins = !Team().Has(*capo);
    if (joins && !capo->CanFight())
    {
        // Instead of joining, he is shown where he is held up: in jail if that is his job,
        // otherwise in the hospital.
        GetPanelService().Show(capo->Job == Capo::JobType::Jail ? UIPanelIds::CapoJail : UIPanelIds::CapoHospital);
        return;
    }
    if (joins && Team().IsFull())
        return RefuseForLackOfRoom(*capo);
    Toggle(*capo);
    // Before the event, so that something lit in answer to it isn't put out again.
    PutOut();
    EventManager::FireGuarded("OnCapoSelected", this);
}

// The crosses on the team show where room can be made.
void PNL_PreShootout::RefuseForLackOfRoom(const Capo& capo)
{
    Pointer::Refuse(availableCapoSelect->FindCard(capo)->GetObject());
    for (const Ref<UI_InventoryItem>& place : assignedCapoItems)
        if (place->GetCapo())
            Pointer::Refuse(*place->GetObject().FindChild("Taken/Remove"));
}

void PNL_PreShootout::Toggle(const Capo& capo)
{
    // Whether he joined or left is asked afterwards, and decides which sound is played.
    Team().Toggle(capo);
    (Team().Has(capo) ? FireCue<Au_AssignCapoToShootout> : FireCue<Au_RemoveCapoFromShootout>)(this);
    Refresh();
}

void PNL_PreShootout::OpenCapoDetails(size_t index)
{
    const LineUp::Team team = AssignedCapos();
    // A tap on an empty place is refused, as there are no details to show.
    if (index >= team.size())
        return Pointer::Refuse(assignedCapoItems[index]->GetObject());
    CapoService::ShowDetails(UIPanelIds::Mansion_CapoDetails, team[index],
                             PowerLevelService::StrongestFirst(CapoService::HiredCapos()));
}

void PNL_PreShootout::UnassignCapo(size_t index)
{
    const LineUp::Team team = AssignedCapos();
    if (index >= team.size()) // a second fast tap
        return;
    // Asked before Toggle(), which redraws the places and can hide the cross that holds the focus.
    const bool isByKeys = Form::Focused();
    Toggle(*team[index]);
    if (isByKeys && !Form::Focused()) // the cross has gone, and the next key would begin the fight
        Form::Focus(assignedCapoItems[index]->GetObject().Need<Control>());
}

void PNL_PreShootout::UI_AutoAssignTeamMembers()
{
    // FillWithStrongest() lets those already chosen go first, so without this an earlier weak
    // choice would keep its place.
    Team().Clear();
    Team().FillWithStrongest();
    // Nobody can fight and has a weapon too, which the player is told, as the empty places alone
    // wouldn't explain it.
    if (AssignedCapos().empty())
        GetPanelService().ShowInfoPopup("PreShootout_Nobody_Header", "PreShootout_Nobody_Body");
    EventManager::FireGuarded(Au_AutoAssignCapoToShootout{}, this);
    Refresh();
}

// What is shown

void PNL_PreShootout::ShowRoster()
{
    // The questions about the team are asked anew each time, so RefreshCards() is enough after a
    // change. In a full team only outsiders are disabled; members stay open to taps, or nobody
    // could be taken out.
    availableCapoSelect->ShowCapos(
        {.onHiredCapoSelected = {this, &PNL_PreShootout::OnAvailableCapoSelected},
         .isSelected = [this](const Capo& capo) { return Team().Has(capo); },
         .isDisabled = [this](const Capo& capo) { return Team().IsFull() && !Team().Has(capo); },
         .sortMode = ItemSelect::SortMode::Power});
}

void PNL_PreShootout::Refresh()
{
    const LineUp::Team team = AssignedCapos();
    // Places beyond those of this fight are hidden: with 3 places, numbers 0 to 2 remain. A place
    // without a member gets null and is drawn empty.
    for (size_t i = 0; i < assignedCapoItems.size(); ++i)
    {
        assignedCapoItems[i]->GetObject().SetActive(int(i) < fight.places);
        assignedCapoItems[i]->Refresh(i < team.size() ? team[i] : nullptr).Forget();
    }
    emptyTeamContent->SetActive(team.empty());
    for (size_t i = 0; i < ourPlaces.size(); ++i)
        ourPlaces[i]->Refresh(i < team.size() ? team[i] : nullptr);

    availableCapoSelect->RefreshCards();
    startShootoutButton->SetInteractable(CanStartShootout());
    TellOfWounds();
    RefreshHealth();
}

// Wounds heal while he looks.
void PNL_PreShootout::OnUpdate()
{
    RefreshHealth();
}

double PNL_PreShootout::HealCost() const
{
    // A fight that leaves no wounds needs no healing. The cost of 0 hides both healing buttons and
    // makes UI_HealAll() do nothing.
    return fight.LeavesNoWounds() ? 0 : Service::Get<CapoService>().GetHealCost(AssignedCapos());
}

// A wounded team is compared as it would fight now.
void PNL_PreShootout::RefreshHealth()
{
    double health = 0;
    double maximum = 0;
    std::int64_t untilHealed = 0;
    for (const CapoRef& capo : AssignedCapos())
    {
        const double most = capo->Attributes(-1, true).MaxHP;
        // If the fight leaves no wounds, everybody counts as healthy, whatever his state.
        health += fight.LeavesNoWounds() ? most : most * capo->GetCurrentHealthNormalised();
        maximum += most;
        // The team is well when its slowest member is, so the longest time counts and not the sum.
        untilHealed = std::max(untilHealed, capo->GetTicksUntilHealed());
    }
    // With nobody chosen there is no maximum to divide by. Fitness is then 1, so the comparison
    // works, but the bar below is still drawn empty.
    const double fitness = maximum > 0 ? health / maximum : 1;
    const double power = PlayerPowerLevel();
    // Each side shows its full power, while wounds enter only what it is compared with. Say
    // members with 100 and 300 health have 100 and 150 left: fitness is 250 / 400 = 0.625. With a
    // power of 80 against 60, ours is measured against 96 and the rivals' against 50, so both
    // displays agree that the team is behind.
    playerPowerLevelDisplay->UpdateDisplay(power, rivalPowerLevel / fitness);
    rivalPowerLevelDisplay->UpdateDisplay(rivalPowerLevel, power * fitness);
    playerHealthFill->SetFill(maximum > 0 ? float(fitness) : 0);
    playerHealthFill->color = Constants().healthGradient.Evaluate(float(fitness));
    playerHealthText->SetText(
        Format("{0} / {1}", UvUtils::AbbreviatedString(health), UvUtils::AbbreviatedString(maximum)));

    // A panel without healing buttons is finished here.
    if (!healAllButton)
        return;
    // Whole seconds only: when less than one is left, this is 0 and the text disappears.
    const double seconds = double(untilHealed / TimeSpan::ticksPerSecond);
    wellAgainText->GetObject().SetActive(seconds > 0);
    wellAgainText->Set({"Capo_WellAgainIn", {DurationText(seconds)}});
    const double cost = HealCost();
    const bool isFree = FirstGifts::IsFree(FTUEFlags::freeHealing);
    // At most one of the two buttons is shown, and none when healing costs nothing.
    healAllButton->GetObject().SetActive(cost > 0 && !isFree);
    healAllButtonFree->GetObject().SetActive(cost > 0 && isFree);
    healAllText->Show(CurrencyTypes::Hard, cost);
}

void PNL_PreShootout::TellOfWounds()
{
    // Told from Refresh() and not from OnUpdate(), so it isn't repeated with each update while the
    // wounds last.
    if (healAllButton && HealCost() > 0 && FirstGifts::IsFree(FTUEFlags::freeHealing))
        EventManager::FireGuarded("FTUE_HealAll", this);
}

void PNL_PreShootout::UI_HealAll()
{
    // The cost is asked again, as wounds heal by themselves and nothing may be left to pay for. If
    // healing fails, nothing is redrawn.
    if (HealCost() > 0 && Service::Get<CapoService>().Heal(AssignedCapos(), "heal_all_capos_city_shootout"))
        Refresh();
}

void PNL_PreShootout::UI_HealAllFree()
{
    if (FirstGifts::IsFree(FTUEFlags::freeHealing)) // no second fast tap
        UI_HealAll();
}

void PNL_PreShootout::UI_ShowInventoryBtn()
{
    GetPanelService().Show(UIPanelIds::Shootout_Inventory);
}

void PNL_PreShootout::UI_OnStartShootout()
{
    if (!CanStartShootout() || !IsOpen()) // a second fast tap
        return;
    Start(ChosenFight());
}

// Lessons

void PNL_PreShootout::Light(SceneObject* thing)
{
    // The listeners for lessons stay from OnInit() on, so requests also arrive while the panel is
    // closed. The thing is null when the roster has no such card.
    if (!IsOpen() || !thing || !ILessons::Active)
        return;
    // Remembered so that PutOut() ends only a light from this panel and leaves those of others
    // alone.
    isSomethingLit = true;
    ILessons::Active->Light(*thing);
}

void PNL_PreShootout::PutOut()
{
    if (std::exchange(isSomethingLit, false) && ILessons::Active)
        ILessons::Active->PutOut();
}

// For a block

DESCRIBE(PNL_PreShootout_Fullscreen)
{
    c.Extends<PNL_PreShootout>();
    c.Namespace("Dunmarrow.Shootout");
    c.Operation("UI_OnCancelShootout", &PNL_PreShootout_Fullscreen::UI_OnCancelShootout);
}

void PNL_PreShootout_Fullscreen::OnInit()
{
    PNL_PreShootout::OnInit();
    EventManager::Listen("FTUE_RequestSelect_FirstCapo", {this, [this] { LightCard(0); }});
    EventManager::Listen("FTUE_RequestSelect_SecondCapo", {this, [this] { LightCard(1); }});
    auto onRequestSelectFightButton = [this] { Light(&startShootoutButton->GetObject()); };
    EventManager::Listen("FTUE_RequestSelect_FightButton", {this, onRequestSelectFightButton});
    EventManager::Listen("FTUE_GiveCurrency_HealAll", {this, [this] { GiveWhatHealingCosts(); }});
}

void PNL_PreShootout_Fullscreen::LightCard(size_t index)
{
    const auto& cards = availableCapoSelect->Cards();
    Light(index < cards.size() ? &cards[index]->GetObject() : nullptr);
}

void PNL_PreShootout_Fullscreen::GiveWhatHealingCosts()
{
    // Only the difference is given: if healing costs 50 and he has 20, he gets 30. If he has
    // enough already, he gets nothing.
    const double missing = HealCost() - CurrencyService::HardCurrency();
    if (IsOpen() && missing > 0)
        Service::Get<RewardService>().Pay(RewardBundles::Money(CurrencyTypes::Hard, missing), {.name = "Tutorial"});
}

static const BuildingMetadata* SelectedBlock()
{
    // Null when there is no city scene or no block is selected, so whoever calls this must expect
    // it.
    CityOverviewScene* scene = CityOverviewService::CityScene();
    return scene && scene->SelectedBuilding() ? &scene->SelectedBuilding()->Metadata() : nullptr;
}

ShootoutInfo PNL_PreShootout_Fullscreen::MakeFight() const
{
    const BuildingMetadata* block = SelectedBlock();
    // An empty fight has no rooms, and so CanStartShootout() won't let it begin.
    if (!block)
        return {};
    // The title is filled in on the way, as the block is at hand here.
    buildingNameText->Set(block->NameLocId);
    auto& cities = Service::Get<CityOverviewService>();
    return ShootoutInfo::ForBlock(cities.CurrentCitySettings(), CityOverviewService::CityIndex(), block->Guid);
}

// The last block waits until all others are taken.
bool PNL_PreShootout_Fullscreen::IsAvailable() const
{
    CityOverviewScene* scene = CityOverviewService::CityScene();
    if (!scene || !Fight().isLastShootout())
        return true;
    // The last block is itself still owned by a rival, so it is left out of the search; otherwise
    // it would wait for itself.
    return std::ranges::none_of(scene->PurchasableBuildings(),
                                [&](const auto& building) {
                                    return building->IsRivalOwned() && building->InstanceGUID() != Fight().BuildingGUID;
                                });
}

void PNL_PreShootout_Fullscreen::Start(ShootoutInfo chosenFight)
{
    const BuildingMetadata* block = SelectedBlock();
    // Without a selected block, the event carries index 0.
    EventManager::FireGuarded(BuildingEvent{block ? block->Index : 0, 0, "StartShootout"}, this);
    EventManager::FireGuarded(Au_StartShootout{}, this);
    GameFSM::FSM().ChangeState("ShootOut", std::move(chosenFight));
}

void PNL_PreShootout_Fullscreen::UI_OnCancelShootout()
{
    // Gives up the camera's focus on the block and doesn't hide the panel itself.
    Service::Get<CityOverviewService>().ClearCameraFocus();
}

// For a debt

DESCRIBE(PNL_PreShootout_Fullscreen_DC)
{
    c.Extends<PNL_PreShootout>();
    c.Namespace("Dunmarrow.Shootout");
    c.Operation("UI_Close", &PNL_PreShootout_Fullscreen_DC::UI_Close);
}

// Another debt is next: whoever opens it again gets that one.
void PNL_PreShootout_Fullscreen_DC::OnInit()
{
    PNL_PreShootout::OnInit();
    auto close = [this]
    {
        if (IsOpen())
            UI_Close();
    };
    EventManager::Listen("OnDebtCollectorMoved", {this, close});
}

void PNL_PreShootout_Fullscreen_DC::AssignShootoutData(ShootoutData newFight, OnStarted callback)
{
    // Must be called before the panel is shown, since MakeFight() reads this data. The callback
    // waits until the fight starts or the panel is closed.
    shootoutData = std::move(newFight);
    onShootoutStarted = std::move(callback);
}

ShootoutInfo PNL_PreShootout_Fullscreen_DC::MakeFight() const
{
    // Without an active ladder there is nobody to name, and the title stays as it is.
    if (IDebtLadder::Active)
        buildingNameText->Set(IDebtLadder::Active->DebtorOf(shootoutData.ladderIndex));
    return ShootoutInfo::ForDebt(shootoutData);
}

void PNL_PreShootout_Fullscreen_DC::Start(ShootoutInfo chosenFight)
{
    GetPanelService().Hide(PanelId());
    // Whoever passed a callback starts the fight himself, so the state isn't changed here. The
    // callback is taken out before it is called, so it runs once and may itself set a new one.
    if (onShootoutStarted)
        return std::exchange(onShootoutStarted, {})(chosenFight);
    // Reached without a callback: the list of debts closes as well, and the game goes into the
    // fight from here.
    GetPanelService().Hide(UIPanelIds::Mansion_DebtCollectors);
    EventManager::FireGuarded(Au_StartShootout{}, this);
    GameFSM::FSM().ChangeState("ShootOut", std::move(chosenFight));
}

void PNL_PreShootout_Fullscreen_DC::UI_Close()
{
    // Forgotten without being called, so that a choice he has broken off doesn't start a fight
    // later.
    onShootoutStarted = {};
    GetPanelService().Hide(PanelId());
}
