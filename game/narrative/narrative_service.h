#pragma once

#include "engine/scene/component.h"
#include "game/city/city_stories.h"
#include "game/framework/services/service_kinds.h"
#include "game/narrative/narrative_events.h"

#include <map>

class BaseState;

// What is told at one moment of a city.
struct NarrativeTrigger
{
    std::string name; // of the moment
    StoryMoment moment;
    Ref<NarrativeGraph> graph;
};

// The story of a city: content/stories has a file for each.
struct NarrativeChapter
{
    static const std::map<std::string, StoryMoment, std::less<>>& Moments(); // that any chapter may have
    static NarrativeChapter Read(const std::string& address);

    std::vector<NarrativeTrigger> narrativeTriggers;
};

// Tells each moment of each city once. The save knows which were told; whoever was interrupted hears it again.
class NarrativeService : public Component, public IServiceStandard, public ICityStories
{
public:
    static void Describe(Class<NarrativeService>& c);

    // What was told stands in the save under this id. It never changes.
    static std::int32_t IdOf(int cityIndex, std::string_view moment);
    static bool WasTold(int cityIndex, std::string_view moment);

    void InitEssentials() override {}
    void InitFinal() override;

private:
    Task<> Tell(StoryMoment moment) override;
    Task<> Play(const NarrativeTrigger& trigger);
    void OnPlaceChanged(BaseState&);

    const NarrativeChapter& Chapter(); // of the city that he is in
    bool IsSomethingDue();
    void TellWhatIsDue();
    const NarrativeTrigger* FindDue();
    bool IsOver() const; // nothing is left to do in the last city
    bool IsLastPageDue() const;
    Task<> ShowLastPage();

    NarrativeChapter chapter;
    int chapterIndex = -1;
};
