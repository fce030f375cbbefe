/*
 * Decides which commercial and which speaker come next, and keeps both turns in the generic save
 * data, so that they go on after a restart. Each call moves its turn forward and stores it, so
 * call once for each showing.
 */
#include "game/ads/commercial.h"

#include "engine/core/content.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/framework/helpers/random_picks.h"
#include "game/state/generic_save_data.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/loc_struct.h"

#include <algorithm>

DESCRIBE(Commercial)
{
    c.Extends<Component>();
    FIELDS(picture, says, brand, line);
}

static std::vector<std::string> AllCommercials()
{
    std::vector<std::string> names = Content::List("templates/commercials", ".json");
    // "templates/commercials/AlibiClocks.json" has 38 characters; 23 from the tenth on give
    // "commercials/AlibiClocks", the name that Templates::Get and Wanted use.
    for (std::string& name : names)
        name = name.substr(10, name.size() - 15); // without "templates/" and ".json"
    return names;
}

// New ones first, then whatever was seen longest ago.
const Commercial& Programme::Next()
{
    static const std::string seenKey = "SeenCommercials"; // the last one at the end
    const std::string saved = GenericSaveData::GetString(seenKey, "");
    const auto names = Split(saved, '|');
    std::vector<std::string> seen(names.begin(), names.end());
    std::vector<std::string> left = AllCommercials();
    // Names whose files are gone must leave first, or the front of the list could be a commercial
    // that no longer exists.
    std::erase_if(seen, [&](const std::string& name) { return std::ranges::count(left, name) == 0; });
    std::erase_if(left, [&](const std::string& name) { return std::ranges::count(seen, name) > 0; });
    std::string next = std::exchange(Wanted, "");
    if (next.empty())
        next = left.empty() ? seen.front() : UvUtils::GetRandom(left);
    // Taken out before it is added, a name stands here once, and the oldest stays in front: A|B|C
    // shows A and saves B|C|A.
    std::erase(seen, next);
    seen.push_back(next);
    GenericSaveData::SetString(seenKey, Join(seen, "|", std::identity()));
    return Templates::Get(next)->Need<Commercial>();
}

std::string Programme::NextSpeaker()
{
    static const std::string lastKey = "LastSpeaker";
    const auto& people = SaveGameService::SaveData().hiredCapos;
    if (people.empty())
        return "";
    const std::string last = GenericSaveData::GetString(lastKey, "");
    // Starts at the front when the last speaker is unknown or was the end of the list. Somebody
    // alone speaks every time.
    auto next = std::ranges::find(people, last, [](const auto& capo) { return capo->characterDataId; });
    if (next == people.end() || ++next == people.end())
        next = people.begin();
    GenericSaveData::SetString(lastKey, (*next)->characterDataId);
    return (*next)->IconAddress();
}
