/*
 * Starts any block's shootout with a chosen or automatic team, and moves the player along the
 * ladder of debts. The lists offer ids and numbers as text, which ChosenTeam and FindFight later
 * match against the hired capos and the city settings. Custom levels are applied to copies of the
 * team, both for the power shown in OnRefresh and for the fight itself. A BuildingGUID of 0 marks
 * a fight as a trial that wins no block, which applies to blocks not on offer and to teams with
 * custom levels.
 */
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/roads/city_path_service.h"
#include "game/debts/debt_collector_service.h"
#include "game/devtools/balance_bot/fight_team.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/devtools/panel/developer_gifts.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/records/audio_cues.h"
#include "game/records/capo.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_data.h"
#include "game/shootout/shootout_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"

#include <memory>

// Any fight for a block, and the player's place on the ladder of debts.
class DebugFightsTab : public DebugTab
{
public:
    static void Describe(Class<DebugFightsTab>& c);

    void UI_StartShootout(const DebugValues& values);
    void ToggleCustomCapoStats(const DebugValues& values);
    void ToggleGodMode(const DebugValues& values);
    void UI_SetDebtCollectorLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    using Team = std::vector<std::shared_ptr<Capo>>;
    Team ChosenTeam() const;
    bool HasCustomStats() const;
    Team WithCustomStats(Team team) const;
};

DESCRIBE(DebugFightsTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_StartShootout", &DebugFightsTab::UI_StartShootout);
    c.Operation("ToggleCustomCapoStats", &DebugFightsTab::ToggleCustomCapoStats);
    c.Operation("ToggleGodMode", &DebugFightsTab::ToggleGodMode);
    c.Operation("UI_SetDebtCollectorLevel", &DebugFightsTab::UI_SetDebtCollectorLevel);
}

static const std::vector<CitySettings>& AllCities()
{
    return Service::Get<CityOverviewService>().AllCitySettings();
}

// Lists

// With the power of the rivals, bosses first: they are tried most.
static std::vector<DebugOption> FightOptions()
{
    std::vector<DebugOption> bosses, others;
    for (int city = 0; city < int(AllCities().size()); ++city)
    {
        const CitySettings& settings = AllCities()[size_t(city)];
        std::vector<DebugOption> fights;
        for (const BuildingMetadata& block : settings.Buildings)
            if (block.HasShootout())
                fights.push_back(
                    {block.ShootoutCsvId,
                     Format("{0}: {1} ({2})", city + 1, LocManager::GetTextViaLocHashID(block.NameLocId),
                            ToText(ShootoutInfo::ForBlock(settings, city, block.Guid).RivalPowerLevel(), "0"))});
        // In a city with boss data the last shootout in the order of its buildings is taken as the
        // boss: of three fights the third goes to bosses and the first two to others. Reordering
        // the buildings would change who is marked. The check for an empty list protects back()
        // and pop_back().
        if (settings.HasBossData() && !fights.empty())
        {
            bosses.push_back(std::move(fights.back()));
            bosses.back().text += ", the boss";
            fights.pop_back();
        }
        std::ranges::move(fights, std::back_inserter(others));
    }
    // The rest is appended behind the bosses, so both groups keep the order of the cities.
    std::ranges::move(others, std::back_inserter(bosses));
    return bosses;
}

// The strongest first
static std::vector<DebugOption> TeamOptions()
{
    std::vector<std::shared_ptr<Capo>> capos = CapoService::HiredCapos();
    auto power = [](const auto& capo) { return PowerLevelService::GetCapoPowerLevel(*capo); };
    // Sorts the local vector. The sort is stable, so capos of equal power keep their order from
    // one call to the next.
    std::ranges::stable_sort(capos, std::greater(), power);
    std::vector<DebugOption> people = {{"", "Nobody"}};
    for (const auto& capo : capos)
        people.push_back({ToText(capo->InstanceGUID.value_or(0)),
                          Format("{0} ({1})", capo->Name(), ToText(power(capo), "0")), capo->IconAddress()});
    return people;
}

// As many as have a fight of their own, and one round of those that never end.
static std::vector<DebugOption> DebtOptions()
{
    const auto& ladder = Service::Get<DebtCollectorService>();
    const int endless = ladder.GetStageStartIndex(DebtCollectorStage::Repeating);
    std::vector<DebugOption> debts;
    // The repeating stage adds its count once to its start index: if it began at 10 and had 4
    // debts, the list would run from 0 to 13. The value counts from 0, the text from 1.
    for (int debt = 0; debt < endless + ladder.CountOf(DebtCollectorStage::Repeating); ++debt)
        debts.push_back({ToText(debt), Format("{0}: {1}, {2}", debt + 1, ladder.NameOf(debt),
                                              LocManager::GetTextViaLocHashID(ladder.DebtorOf(debt)))});
    return debts;
}

std::vector<DebugOption> DebugFightsTab::Options(const std::string& list) const
{
    return list == "Fights" ? FightOptions() : list == "Debts" ? DebtOptions() : TeamOptions();
}

static std::vector<Actor_Shootout*> Fighters()
{
    return Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
}

void DebugFightsTab::OnRefresh()
{
    Rows().FindChild("Elsewhere")->SetActive(!IsAtHome());
    // Goes through the same two steps as UI_StartShootout, so the power shown is that of the team
    // that would fight, custom levels included.
    const Team team = WithCustomStats(ChosenTeam());
    Row("Team").SetName(team.empty() ? "With the best four"
                                     : Format("With these, whose power is {0}",
                                              ToText(PowerLevelService::GetTeamPowerLevel(team), "0")));
    const auto fighters = Fighters();
    // The first fighter stands for all, since ToggleGodMode gives each of them the same value.
    // Without a fight the switch shows as off.
    Row("GodMode").SetOn(0, !fighters.empty() && fighters.front()->Health().GodMode);
    Row("Debt").SetValue(0, ToText(SaveGameService::SaveData().DebtCollectorIndex));
}

// A fight

// Whoever stands in two fields fights once.
DebugFightsTab::Team DebugFightsTab::ChosenTeam() const
{
    Team team;
    for (const char* row : {"Team", "MoreTeam"})
        for (const std::string& person : Row(row).Values().fields)
            for (const auto& capo : CapoService::HiredCapos())
                if (ToText(capo->InstanceGUID.value_or(0)) == person && !UvUtils::Contains(team, capo))
                    team.push_back(capo);
    return team;
}

void DebugFightsTab::ToggleCustomCapoStats(const DebugValues& values)
{
    // Only shows or hides the row with the numbers. Whether they count is decided by the switch in
    // the row "Custom", which HasCustomStats reads.
    Row("CustomStats").GetObject().SetActive(values.IsOn(0));
}

void DebugFightsTab::ToggleGodMode(const DebugValues& values)
{
    // Reaches those who are on the player's team at this moment. Outside a fight with such actors
    // it changes nothing.
    for (Actor_Shootout* fighter : Fighters())
        fighter->Health().GodMode = values.IsOn(0);
}

bool DebugFightsTab::HasCustomStats() const
{
    return Row("Custom").Values().IsOn(0);
}

// Without a number it stays.
static void SetLevel(int& level, std::optional<int> wanted, const auto& item)
{
    // Both are needed: a number that was entered and a definition of the item, as NearestLevel
    // fits the wanted level to that item.
    if (wanted && item)
        level = DeveloperGifts::NearestLevel(*item, *wanted);
}

// They are doubles: at home everybody stays as strong as he is.
DebugFightsTab::Team DebugFightsTab::WithCustomStats(Team team) const
{
    // Without custom levels the team still points to the hired capos themselves, not to copies.
    if (!HasCustomStats())
        return team;
    const DebugValues levels = Row("CustomStats").Values();
    for (std::shared_ptr<Capo>& capo : team)
    {
        // Must come before any change below. The reference makes this replace the pointer in the
        // team, so what follows raises the double and not the hired capo.
        capo = std::make_shared<Capo>(*capo);
        // Drops any listeners that came along with the copy, so that the double's health isn't
        // reported to them as the original's.
        capo->OnHealthUpdated.Clear();
        if (levels.Whole(0))
            DeveloperGifts::RaiseTo(*capo, *levels.Whole(0));
        if (capo->EquippedWeapon)
            SetLevel(capo->EquippedWeapon->level, levels.Whole(1), WeaponService::TryGet(capo->EquippedWeapon->name));
        for (auto& perk : capo->EquippedPerks)
            if (perk)
                SetLevel(perk->level, levels.Whole(2), PerkService::TryGet(perk->perk));
    }
    return team;
}

// Only a block that he could fight for now can be won.
static bool IsOnOffer(int city, const BuildingMetadata& block)
{
    // A block in another city is never on offer, and without a loaded city scene there is no
    // building to ask.
    if (city != CityOverviewService::CityIndex() || !CityOverviewService::CityScene())
        return false;
    const CityBuilding_Block* building = CityOverviewService::CityScene()->GetBuildingByGUID(block.Guid);
    return building && building->IsInteractable() && building->IsRivalOwned();
}

static std::optional<ShootoutInfo> FindFight(const std::string& id)
{
    for (int city = 0; city < int(AllCities().size()); ++city)
        for (const BuildingMetadata& block : AllCities()[size_t(city)].Buildings)
            if (block.HasShootout() && block.ShootoutCsvId == id)
            {
                ShootoutInfo fight = ShootoutInfo::ForBlock(AllCities()[size_t(city)], city, block.Guid);
                // Keeps the fight playable in any case; only the link to the building is cut when
                // the block can't be won now.
                if (!IsOnOffer(city, block))
                    fight.BuildingGUID = 0; // a trial
                return fight;
            }
    return std::nullopt;
}

void DebugFightsTab::UI_StartShootout(const DebugValues& values)
{
    std::optional<ShootoutInfo> fight = FindFight(values.Text(0));
    if (!fight || !IsAtHome())
        return;
    fight->PlayerCapos = ChosenTeam();
    // An empty choice falls back to the best team against these rivals. If that is empty too, the
    // method leaves before any panel is hidden.
    if (fight->PlayerCapos.empty())
        fight->PlayerCapos = Rivals(*fight).BestTeam();
    if (fight->PlayerCapos.empty())
        return;
    // Applied after the fallback, so that custom levels also count for the automatically chosen
    // team.
    fight->PlayerCapos = WithCustomStats(fight->PlayerCapos);
    // With altered levels even a block on offer must not change hands, so this overrides what
    // FindFight left in place.
    if (HasCustomStats())
        fight->BuildingGUID = 0; // a trial
    // From here on the city is being left, so everything that can still call the fight off has to
    // stand above. The state change comes last and takes the finished fight with it.
    Service::Get<DunmarrowUIPanelService>().HideAll();
    Service::Get<CityPathService>().CleanAllPaths();
    EventManager::FireGuarded(Au_StartShootout{}, this);
    GameFSM::FSM().ChangeState("ShootOut", *fight);
}

// Debts

void DebugFightsTab::UI_SetDebtCollectorLevel(const DebugValues& values)
{
    // The number is an index from 0, as DebtOptions wrote it: the entry shown as 1 moves the
    // player to 0. Without a number he stays where he is.
    if (const std::optional<int> debt = values.Whole(0))
        Service::Get<DebtCollectorService>().MovePlayerTo(*debt);
}
