#include "game/state/save_choice.h"

#include <algorithm>

// Saves in which nobody noted what was done tell by their progress alone.
bool HasAllOf(const UserCoreData& save, const UserCoreData& other)
{
    return other.Visits.empty() ? UserCoreData::CompareProgress(&save, &other) >= 0 : save.Continues(other);
}

static const FoundSave& FindFurthest(const std::vector<FoundSave>& saves)
{
    const auto putBack = std::ranges::find(saves, true, &FoundSave::isPutBack);
    if (putBack != saves.end())
        return *putBack;
    const FoundSave* furthest = &saves.back();
    for (size_t i = saves.size() - 1; i-- > 0;)
        if (UserCoreData::CompareProgress(saves[i].model, furthest->model) >= 0)
            furthest = &saves[i];
    return *furthest;
}

SaveChoice ChooseSave(const std::vector<FoundSave>& saves)
{
    SaveChoice choice{.goesOn = FindFurthest(saves)};
    const UserCoreData& chosen = *choice.goesOn.model;
    UserCoreData known; // the visits in it and in all that are lost: of two copies of a game one is enough
    known.NoteVisitsOf(chosen);
    for (const FoundSave& save : saves)
        if (save.model != &chosen && !HasAllOf(chosen, *save.model) && !known.Continues(*save.model))
        {
            choice.lost.push_back(save);
            known.NoteVisitsOf(*save.model);
        }
    return choice;
}
