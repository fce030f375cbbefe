/*
 * Checks by a table which of several saves goes on and which ones are lost by that. Each row is
 * turned into models, ChooseSave gets pointers to them in the order of the row, and its answer is
 * compared by name. The name travels in cityArea, so it can be read back from whichever model is
 * chosen.
 */
#include "game/state/save_choice.h"

#include "engine/core/text.h"

#include <gtest/gtest.h>
#include <list>

struct TestedSave
{
    const char* name;
    int city;
    // Goes into the tick field as it is: a row needs larger and smaller numbers, not real hours.
    int hours;
    std::vector<std::pair<const char*, int>> visits; // what was done, and how often
    bool isPutBack = false;
};

struct ChoiceCase
{
    const char* what;
    std::vector<TestedSave> saves;
    std::string goesOn;
    // Names in the order of the saves, joined by commas. Empty if the one that goes on contains
    // the others.
    std::string lost;
};

// A save that was put back goes on. Otherwise one whose visits include the other's continues it,
// and nothing is lost, whatever the hours say. If both have visits of their own, the further city
// decides, then the longer play, then the first place in the row. In "it has won before", Live is
// only in city 1 but includes Beaten, which at city 5 is ahead of Third at city 3, so Live goes
// on.
static const ChoiceCase cases[] = {
    {"he has played nowhere else", {{"Live", 1, 5, {{"A", 3}}}}, "Live", ""},
    {"he went on elsewhere", {{"Live", 1, 5, {{"A", 3}}}, {"Copy", 1, 6, {{"A", 3}, {"B", 1}}}}, "Copy", ""},
    {"he went on here, and a clock was wrong", {{"Live", 1, 5, {{"A", 4}}}, {"Copy", 1, 9, {{"A", 3}}}}, "Live", ""},
    {"both say the same", {{"Live", 1, 5, {{"A", 3}}}, {"Copy", 1, 5, {{"A", 3}}}}, "Live", ""},
    {"he played twice, and further there",
     {{"Live", 1, 9, {{"A", 3}, {"B", 1}}}, {"Copy", 2, 5, {{"A", 3}, {"C", 1}}}},
     "Copy",
     "Live"},
    {"he played twice, and longer here", {{"Live", 1, 6, {{"B", 1}}}, {"Copy", 1, 5, {{"C", 1}}}}, "Live", "Copy"},
    {"he played twice for as long", {{"Live", 1, 5, {{"B", 1}}}, {"Copy", 1, 5, {{"C", 1}}}}, "Live", "Copy"},
    {"somebody else's lies here", {{"Older", 1, 4, {{"A", 2}}}, {"Newer", 1, 5, {{"A", 3}}}}, "Newer", ""},
    {"three games",
     {{"Live", 1, 5, {{"A", 1}}}, {"Desk", 3, 5, {{"B", 1}}}, {"Couch", 2, 5, {{"C", 1}}}},
     "Desk",
     "Live, Couch"},
    {"two copies of the same other game",
     {{"Live", 3, 5, {{"A", 1}}}, {"Newer", 2, 5, {{"B", 2}}}, {"Older", 2, 4, {{"B", 1}}}},
     "Live",
     "Newer"},
    {"he has put one back", {{"Live", 5, 9, {{"A", 1}, {"B", 1}}}, {"Kept", 1, 2, {{"B", 1}}, true}}, "Kept", "Live"},
    {"he has put one back, and it is played",
     {{"Live", 1, 2, {{"B", 1}}, true}, {"Copy", 5, 9, {{"A", 1}, {"B", 1}}}, {"Third", 2, 5, {{"C", 1}}}},
     "Live",
     "Copy, Third"},
    {"it has won before, and a third one comes",
     {{"Live", 1, 2, {{"A", 1}, {"B", 1}}}, {"Beaten", 5, 9, {{"A", 1}}}, {"Third", 3, 5, {{"C", 1}}}},
     "Live",
     "Third"},
    {"an old version noted nothing, and is further", {{"Live", 1, 5, {{"A", 1}}}, {"Old", 2, 5, {}}}, "Old", "Live"},
    {"an old version noted nothing, and isn't", {{"Live", 2, 5, {{"A", 1}}}, {"Old", 1, 5, {}}}, "Live", ""},
};

TEST(SaveChoiceTest, TheFurthestGoesOnAndNothingIsLost)
{
    for (const ChoiceCase& tested : cases)
    {
        SCOPED_TRACE(tested.what);
        // A list, because the saves keep pointers to the models: a vector would move them as it
        // grows.
        std::list<UserCoreData> models;
        std::vector<FoundSave> saves;
        for (const TestedSave& save : tested.saves)
        {
            UserCoreData& model = models.emplace_back();
            model.cityArea = save.name;
            model.CityData.CityIndex = save.city;
            model.LastSavePlayTimeTicks = save.hours;
            for (const auto& [visit, times] : save.visits)
                model.NoteVisit(visit, times);
            saves.push_back({&model, save.isPutBack});
        }
        const SaveChoice choice = ChooseSave(saves);
        EXPECT_EQ(choice.goesOn.model->cityArea, tested.goesOn);
        EXPECT_EQ(Join(choice.lost, ", ", [](const FoundSave& save) { return save.model->cityArea; }), tested.lost);
    }
}
