// Opens all cases that eight cities give to 500 players, who take each star as soon as they can: eight_cities
// It tells how many people they have after each city, and the stars of their best eight. It ends with 1 where that is
// far from the plan.
#include "engine/core/log.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/services/service.h"
#include "game/program/program.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>

// What one city gives, and what should come of it. The three counts are cases that are opened
// there one by one; people and stars are compared with the averages over all players.
struct CityPlan
{
    std::vector<std::string> byName; // twenty cards of each; the last one for the completed city
    int silver, gold, diamond;
    double people, stars; // that it should come to
};

// The position in the table is the index of the city, from 0, while the printed table counts from
// 1. Names must be spelled exactly as in the character data, or IdOf ends the program.
static const CityPlan plans[] = {
    {{"Poppy Rusk", "Milo Penn", "Otis Pike", "Gus Hollow", "Dot Lark", "Percy Vane"}, 2, 1, 0, 9, 1.1},
    {{"Rocco Fenn", "Sal Brandt", "Etta Bloom", "Dex Harrow", "Ivo Thorn"}, 7, 1, 0, 16, 1.7},
    {{"Nick Tallow", "Vera Lanza", "Dino Brass", "Lena Voss", "Orson Vale"}, 10, 1, 0, 22, 2.4},
    {{"Sabine Onyx", "Ada Quill"}, 16, 1, 2, 26, 3.2},
    {{"Magnus Boone", "Rex Solano"}, 18, 1, 2, 29, 3.6},
    {{"Nonna Bice", "Aldo Graves"}, 20, 1, 2, 31, 4.0},
    {{"Amos Reed", "Cyrus Alder"}, 20, 1, 2, 32, 4.2},
    {{}, 22, 1, 2, 32, 4.5},
};
static constexpr int players = 500;

// Ends with 2 for an unknown name, so that a mistake in the table can be told from a result far
// from the plan, which ends with 1.
static std::string IdOf(const std::string& name)
{
    for (const CharacterRef& character : Service::Get<CharacterDataService>().GetAllCharacters())
        if (character->characterName == name)
            return character->id;
    std::fprintf(stderr, "Nobody is called %s\n", name.c_str());
    std::exit(2);
}

// A capo may have cards enough for several stars at once, so he is asked again after each. The
// loop relies on UpgradeStars to make CanRankUp false in the end.
static void TakeStars()
{
    for (const auto& capo : CapoService::HiredCapos())
        while (capo->CanRankUp())
            capo->UpgradeStars();
}

// A rankIndex of 0 counts as one star. The sum is always divided by eight, so a small family is
// marked down for its empty places.
static double StarsOfBestEight()
{
    std::vector<int> stars;
    for (const auto& capo : CapoService::HiredCapos())
        stars.push_back(capo->rankIndex + 1);
    std::ranges::sort(stars, std::greater());
    // Cuts off all but the best eight, or fills up with zeros: five people with two stars each
    // come to 10 / 8 = 1.25.
    stars.resize(8);
    double sum = 0;
    for (int each : stars)
        sum += each;
    return sum / 8;
}

int main()
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-eight-cities";
    Log::Capture quiet;
    Program program(ProgramOptions{.headless = true, .dataFolder = folder});
    // Services come into being while the program steps, so it runs until the one for cases is
    // there.
    while (!Service::TryGet<BriefcaseService>())
        program.Step(1.0 / 60);
    // Five hundred lives are played on the save in memory; none of them needs to reach the disk.
    SaveGameService::SetSaveGameToDiskEnabled(false);

    constexpr size_t cities = std::size(plans);
    double people[cities] = {}, stars[cities] = {};
    auto& cases = Service::Get<BriefcaseService>();
    auto& inventory = Service::Get<InventoryService>();
    for (int player = 0; player < players; ++player)
    {
        // Once for each player and not for each city: his people and cards stay with him through
        // all eight.
        SaveGameService::ReplaceSaveData({});
        inventory.AddCards<CharacterData>("CapoData_001", 20); // everybody begins with him
        for (size_t city = 0; city < cities; ++city)
        {
            const CityPlan& plan = plans[city];
            // Must come before the cases are opened, so that they are drawn for a player who is in
            // this city.
            SaveGameService::SaveData().CityData.CityIndex = int(city);
            for (const std::string& name : plan.byName)
                inventory.AddCards<CharacterData>(IdOf(name), 20);
            // The plan's silver and diamond cases are Leather and Platinum in this enumeration.
            // The first element is written as std::pair because the type of the other two is taken
            // from it.
            for (auto [type, count] : {std::pair(EBriefcaseTypes::Leather, plan.silver),
                                       {EBriefcaseTypes::Gold, plan.gold},
                                       {EBriefcaseTypes::Platinum, plan.diamond}})
                for (int i = 0; i < count; ++i)
                {
                    // One at a time, with the stars taken in between, so each draw meets the
                    // family as the last one left it. The stars from the named cards are taken
                    // after the first case too.
                    cases.OpenBriefcase(type, 1);
                    TakeStars();
                }
            // Each player adds a 500th of his result, so the sums are averages as soon as the last
            // one is done.
            people[city] += double(CapoService::NumHiredCapos()) / players;
            stars[city] += StarsOfBestEight() / players;
        }
    }

    bool isAsPlanned = true;
    std::printf("city  people (plan)  stars of the best eight (plan)\n");
    for (size_t city = 0; city < cities; ++city)
    {
        const CityPlan& plan = plans[city];
        // With 9 people and 1.1 stars planned, averages from 8 to 10 people and from 0.8 to 1.4
        // stars are good.
        const bool isGood = std::abs(people[city] - plan.people) <= 1 && std::abs(stars[city] - plan.stars) <= 0.3;
        // Remembers a miss and goes on, so that the table is printed to its end.
        isAsPlanned &= isGood;
        std::printf("%4zu  %6.1f (%2.0f)    %4.2f (%.1f)%s\n", city + 1, people[city], plan.people, stars[city],
                    plan.stars, isGood ? "" : "  far from the plan");
    }
    std::filesystem::remove_all(folder);
    return isAsPlanned ? 0 : 1;
}
