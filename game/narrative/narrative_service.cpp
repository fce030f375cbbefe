/*
 * Tells the stories of a city at their moments and notes in the save which were told. Tell plays
 * those that fit a moment as it happens; what has to wait is offered to the Doorman through
 * IsSomethingDue and TellWhatIsDue. Either way Play requests the dialogue by an event, waits for
 * its end and records it unless it was interrupted. The chapter in memory is replaced when the
 * city changes, so nothing may hold on to its triggers across a wait.
 */
#include "game/narrative/narrative_service.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/loop/waits.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/missions/mission_service.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_graph.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// A chapter

// tools/check_stories.py reads their names here.
const std::map<std::string, StoryMoment, std::less<>>& NarrativeChapter::Moments()
{
    using enum ShootoutLocation;
    // These names go into the ids in the save, by way of IdOf. If one is renamed, a story that was
    // already told counts as untold.
    static const std::map<std::string, StoryMoment, std::less<>> moments{
        {"arriving", {.inCity = CityEvents::Enter}},
        {"firstBusiness", {.inCity = CityEvents::PurchaseBuilding}},
        {"secondFight", {.inFight = ShootoutEvents::RoomEnter, .fight = {Index, 2}, .room = {First}}},
        {"lastFight", {.inFight = ShootoutEvents::RoomEnter, .fight = {Last}, .room = {Last}}},
        {"leaving", {.inCity = CityEvents::Exit}},
        {"onTheMap", {.inCity = CityEvents::ProgressionMap}},
        {"theEnd", {.inCity = CityEvents::Exit}}, // nobody leaves the last city
    };
    return moments;
}

NarrativeChapter NarrativeChapter::Read(const std::string& address)
{
    NarrativeChapter chapter;
    const std::string path = "stories/" + address + ".json";
    const Json file = Content::Exists(path) ? Content::ReadJsonOrEmpty(path) : Json(); // a city may have none
    for (const auto& [name, lines] : file["moments"].All())
    {
        auto found = Moments().find(name);
        // An unknown name costs the chapter just this one entry; the other moments are still read.
        if (found == Moments().end())
            Log::Error(Format("{0}: nobody knows the moment \"{1}\"", lines.Location(), name));
        else
            chapter.narrativeTriggers.push_back(
                {name, found->second, NarrativeGraph::Read(lines, Format("{0}/{1}", address, name))});
    }
    return chapter;
}

// The service

DESCRIBE(NarrativeService)
{
    c.Extends<Component, IServiceStandard>();
}

void NarrativeService::InitFinal()
{
    Active = this;
    if (GameFSM::Exists())
        GameFSM::FSM().onStateEntered.Add(this, &NarrativeService::OnPlaceChanged);
    Doorman::Expect(Visitor::Story, {.isDue = {this, &NarrativeService::IsSomethingDue},
                                     .show = {this, &NarrativeService::TellWhatIsDue}});
}

const NarrativeChapter& NarrativeService::Chapter()
{
    const int city = CityOverviewService::CityIndex();
    // exchange stores the new index and returns the old one, so the file is read again only when
    // the city differs. The -1 that chapterIndex starts with makes the first call read.
    if (std::exchange(chapterIndex, city) != city)
        chapter = NarrativeChapter::Read(Service::Get<CityOverviewService>().CurrentCitySettings().NarrativeAddress);
    return chapter;
}

std::int32_t NarrativeService::IdOf(int cityIndex, std::string_view moment)
{
    // Cities count from 1 in the text: city 0 and "arriving" give the hash of "1/arriving". The
    // save holds nothing but the hash, so the format has to stay as it is.
    return LocKeyHash(Format("{0}/{1}", cityIndex + 1, moment));
}

bool NarrativeService::WasTold(int cityIndex, std::string_view moment)
{
    return UvUtils::Contains(SaveGameService::SaveData().viewedNarrativeHashList, IdOf(cityIndex, moment));
}

Task<> NarrativeService::Tell(StoryMoment moment)
{
    // A copy, because Chapter() may replace the member during a wait, which would pull the
    // triggers from under the loop and from under Play, which takes one by reference.
    const std::vector<NarrativeTrigger> triggers = Chapter().narrativeTriggers; // he may be in the next city by the end
    for (const NarrativeTrigger& trigger : triggers)
        if (trigger.moment.IsAt(moment) && !WasTold(CityOverviewService::CityIndex(), trigger.name))
        {
            Task<> story = Play(trigger);
            co_await story;
        }
}

// While a story is told, nobody comes, and the HUD and what floats over the city are out of sight.
class StoryTime
{
public:
    explicit StoryTime(DunmarrowUIPanelService& panels) : panels(panels) { panels.CoverHUD(true); }
    // Runs however Play ends, by an exception too, so the HUD can't stay covered.
    ~StoryTime() { panels.CoverHUD(false); }

private:
    DunmarrowUIPanelService& panels;
    // Members go in reverse order after the destructor's body: first the HUD is back, then the
    // widgets are let go, and this comes last.
    DoNotDisturb doNotDisturb;
    HiddenCityWidgets hiddenWidgets;
};

// Hears how one story ends. Another may have taken its place.
struct StoryEnd : Object
{
    explicit StoryEnd(Ref<NarrativeGraph> story) : story(std::move(story))
    {
        EventManager::Listen<NarrativeEvents::NarrativeSceneExited>({this, &StoryEnd::OnNarrativeSceneExited});
    }
    void OnNarrativeSceneExited(const NarrativeEvents::NarrativeSceneExited& event)
    {
        if (event.dialogueScene == story)
            exitReason = event.exitReason;
    }
    const Ref<NarrativeGraph> story;
    // Empty while the story runs; Play waits until it has a value.
    std::optional<NarrativeEvents::ExitReason> exitReason;
};

Task<> NarrativeService::Play(const NarrativeTrigger& trigger)
{
    // City and name are taken before the first wait. By the end he may be in another city, and a
    // trigger from TellWhatIsDue lies in the chapter, which may have been replaced by then.
    const int city = CityOverviewService::CityIndex();
    const std::string name = trigger.name;
    const StoryTime storyTime(Service::Get<DunmarrowUIPanelService>());
    // Must listen before the request goes out, or an exit that follows at once would be missed and
    // the wait below would not end.
    const Ref<StoryEnd> end = New<StoryEnd>(trigger.graph);
    Log::Info("[Story] " + end->story->GraphName());
    EventManager::FireGuarded(NarrativeEvents::RequestNarrative{end->story, this, ExitAnytimeSettings{true, true}},
                              this);
    const Task<> told = WaitUntil([&] { return end->exitReason.has_value(); });
    co_await told;
    // An interrupted story stays out of the save, so WasTold still says no and FindDue can offer
    // it again.
    if (end->exitReason != NarrativeEvents::ExitReason::Interrupted)
    {
        SaveGameService::SaveData().viewedNarrativeHashList.push_back(IdOf(city, name));
        SaveGameService::SaveGame();
    }
    // The story's end may be heard while its panel is still open. Waiting here keeps storyTime
    // alive until the panel is gone.
    const Task<> closed =
        WaitUntil([] { return !Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Narrative); });
    co_await closed;
}

// He is called away in the middle of a word.
void NarrativeService::OnPlaceChanged(BaseState&)
{
    NarrativeController* dialogues = NarrativeController::Instance();
    // Dialogues that others have asked for go on. The reason Interrupted is what keeps Play from
    // recording the story.
    if (dialogues && dialogues->CurrentDialogueScene() && dialogues->CurrentDialogueSceneOwner() == this)
        dialogues->ExitNarrativeScene(NarrativeEvents::ExitReason::Interrupted);
}

// What waits until he is free: he has bought something, or was interrupted, or all is done

bool NarrativeService::IsOver() const
{
    return Service::Get<CityOverviewService>().IsOnFinalCity() &&
           Service::Get<MissionService>().HasCompletedRequiredMissions();
}

const NarrativeTrigger* NarrativeService::FindDue()
{
    const CityOverviewScene* scene = CityOverviewService::CityScene();
    // Without a city on the screen no story is due, and the building check below needs the scene.
    if (!scene)
        return nullptr;
    auto isDue = [&](const NarrativeTrigger& trigger)
    {
        // Says which moments can be made up for. Arriving has happened for whoever is in the city,
        // a purchase shows in the buildings he owns, and leaving counts only when all is done in
        // the last city. Fights and the map don't come due here; they are told through Tell alone.
        const bool hasCome = trigger.moment.inCity == CityEvents::Enter ||
                             (trigger.moment.inCity == CityEvents::PurchaseBuilding && scene->IsAnyBuildingOwned()) ||
                             (trigger.moment.inCity == CityEvents::Exit && IsOver());
        return hasCome && !WasTold(CityOverviewService::CityIndex(), trigger.name);
    };
    // The result points into chapter, so it holds only until Chapter() reads another city.
    return UvUtils::Find(Chapter().narrativeTriggers, isDue);
}

bool NarrativeService::IsLastPageDue() const
{
    // The save keeps the index of the last city whose page was shown. If the final city is 3 and
    // the save says 2, the page is due; once it has been read, the save says 3. Should a city 4
    // become the final one, 3 < 4 makes it due again there.
    return IsOver() && SaveGameService::SaveData().LastContentCompletePopupShown < CityOverviewService::CityIndex();
}

bool NarrativeService::IsSomethingDue()
{
    return FindDue() || IsLastPageDue();
}

void NarrativeService::TellWhatIsDue()
{
    // Stories go before the last page, so "theEnd" is told first. Call this only after
    // IsSomethingDue has said yes: the else shows the page without asking IsLastPageDue.
    if (const NarrativeTrigger* due = FindDue())
        Run(Play(*due));
    else
        Run(ShowLastPage());
}

Task<> NarrativeService::ShowLastPage()
{
    EventManager::FireGuarded(Au_CityComplete{}, this);
    Task<std::string> reading =
        Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::GameComplete).ShowPopupAsync();
    co_await reading;
    // Noted after the reading, so a game that is closed with the page still open shows it again.
    SaveGameService::SaveData().LastContentCompletePopupShown = CityOverviewService::CityIndex();
    SaveGameService::SaveGame();
}
