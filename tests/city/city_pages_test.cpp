/*
 * Checks the content of the cities without playing them. One group casts rays from the shop fronts
 * towards the camera and finds what stands in between, once for each city page in the folder.
 * Another compares the people who join with the houses that can use their trade. The last spoils a
 * page in a known way, runs the city tool on it and expects the complaint to name the right line.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/ray.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/city/city_building.h"
#include "game/city/city_tables.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/idle_skills.h"
#include "game/missions/mission_tables.h"

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <set>

// The cities as their pages say, before anybody owns anything.
class CityPagesTest : public testing::TestWithParam<std::string>
{
protected:
    // A business, or something in the streets: what the part belongs to.
    const SceneObject* ThingOf(const SceneObject& part) const
    {
        // Climbs until the parent is the city itself or one of its two groups, so a lamp counts as
        // itself and not as all the streets. An object without a parent is returned as it is.
        const SceneObject* thing = &part;
        while (thing->Parent() && thing->Parent() != city.Get() && thing->Parent()->name != "Streets" &&
               thing->Parent()->name != "Town")
            thing = thing->Parent();
        return thing;
    }

    static bool IsHit(const Model& model, const Ray& ray)
    {
        const glm::mat4& place = model.GetObject().WorldMatrix();
        const Mesh& mesh = *model.GetMesh();
        // A ball around the mesh sorts out most models cheaply. The length of the cross product is
        // the distance from the ball's middle to the ray's line only if the direction has length
        // 1: with a middle 5 aside and a reach of 3, no triangle is looked at.
        const glm::vec3 middle = place * glm::vec4((mesh.low + mesh.high) * 0.5f, 1);
        const float reach = glm::distance(middle, glm::vec3(place * glm::vec4(mesh.high, 1)));
        if (glm::length(glm::cross(middle - ray.origin, ray.direction)) > reach)
            return false;
        for (size_t i = 0; i < mesh.indices.size(); i += 3)
        {
            auto corner = [&](size_t k)
            { return glm::vec3(place * glm::vec4(mesh.vertices[mesh.indices[i + k]].position, 1)); };
            const glm::vec3 a = corner(0);
            const glm::vec3 ab = corner(1) - a;
            const glm::vec3 ac = corner(2) - a;
            const glm::vec3 across = glm::cross(ray.direction, ac);
            const glm::vec3 up = glm::cross(ray.origin - a, ab);
            // The Möller–Trumbore test: u and v say where in the triangle the line passes, the
            // last term how far along the ray. Dividing by the signed size lets both faces count.
            // For a ray parallel to the triangle the size is 0, and the infinities or NaNs that
            // follow fail the comparisons.
            const float size = glm::dot(ab, across);
            const float u = glm::dot(ray.origin - a, across) / size;
            const float v = glm::dot(ray.direction, up) / size;
            if (u >= 0 && v >= 0 && u + v <= 1 && glm::dot(ac, up) / size > 0)
                return true;
        }
        return false;
    }

    // Made in this order and destroyed in reverse, so the city is let go before the world and the
    // loop.
    FrameLoop loop;
    World world;
    Ref<SceneObject> city = Templates::Get("cities/" + GetParam());
};

TEST_P(CityPagesTest, EveryShopFrontIsSeen)
{
    const Camera* eye = Templates::Get("city/camera")->FindAll<Camera>().at(0);
    // One direction for all points, taken from the way the camera looks and not from where it
    // stands.
    const glm::vec3 toEye = -eye->GetObject().Forward();
    const std::vector<Model*> models = city->FindAll<Model>();
    for (const CityBuilding* building : city->FindAll<CityBuilding>())
    {
        const SceneObject& stand = *building->GetObject().FindChild("Stand");
        std::map<const SceneObject*, std::set<int>> hidden; // which points, by what stands before them
        // Three points high on the front and three near the ground, further out, in the stand's
        // own space; its matrix turns them with the house.
        const std::array front{glm::vec3(-3, 3.4f, -4.5f), glm::vec3(0, 3.4f, -4.5f), glm::vec3(3, 3.4f, -4.5f),
                               glm::vec3(-3, 0.3f, -5.6f), glm::vec3(0, 0.3f, -5.6f), glm::vec3(3, 0.3f, -5.6f)};
        for (int i = 0; i < int(front.size()); ++i)
        {
            const Ray ray{stand.WorldMatrix() * glm::vec4(front[size_t(i)], 1), toEye};
            for (const Model* model : models)
            {
                const SceneObject* thing = ThingOf(model->GetObject());
                // A house may cover its own front. The set counts a point once even if several
                // models of one thing cover it.
                if (thing != &building->GetObject() && IsHit(*model, ray))
                    hidden[thing].insert(i);
            }
        }
        for (const auto& [thing, points] : hidden)
            EXPECT_LE(points.size(), 1u) << thing->name << " hides " << building->GetObject().name;
    }
}

static std::set<std::string> AllPages()
{
    // A folder is listed in no particular order; the set sorts the names, so the tests keep
    // theirs. A new page is tested as soon as it lies there, and its file name, being the test's
    // name, may hold only letters, digits and underscores.
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/content/cities"))
        if (file.path().extension() == ".city")
            names.insert(file.path().stem());
    return names;
}
INSTANTIATE_TEST_SUITE_P(, CityPagesTest, testing::ValuesIn(AllPages()), [](const auto& city) { return city.param; });

// A trade needs a house of its kind that takes its class.
static bool HelpsAt(const CharacterData& person, const BuildingMetadata& house)
{
    return person.unitClass == house.TargetStats &&
           std::ranges::any_of(person.idleCitySkillIds, [&](const std::string& id)
                               { return IdlePassiveCitySkillsService::DoesPassiveSkillAffectBuilding(id, house); });
}

// Whom a city's missions bring, and whom the end of the one before.
static std::vector<std::string> WhoJoinsIn(const std::vector<CitySettings>& cities, size_t index)
{
    std::vector<std::string> ids;
    // The first city has none before it, so only its missions bring people.
    if (index > 0)
        for (const auto& reward : cities[index - 1].Reward.newBriefcases)
            for (const CapoCardReward& cards : reward->OverrideContent->capoCards)
                ids.push_back(cards.capoId);
    for (const MissionRef& mission : MissionTables::Read(int(index), cities[index]).missions)
        if (mission->Reward.type == MissionReward::CapoCard)
            ids.push_back(mission->Reward.item);
    return ids;
}

TEST(CityTrades, WhoeverJoinsFindsAHouseForHisTrade)
{
    const std::vector<CitySettings> cities = CityTables::Load();
    const std::vector<CharacterRef> people = CharacterDataService::ReadCharacters("Capo_List");
    for (size_t i = 0; i < cities.size(); ++i)
    {
        const std::vector<std::string> joined = WhoJoinsIn(cities, i);
        EXPECT_FALSE(joined.empty()) << cities[i].Id;
        for (const std::string& id : joined)
        {
            const auto person = std::ranges::find(people, id, [](const CharacterRef& one) { return one->id; });
            ASSERT_NE(person, people.end()) << id;
            bool hasHouse = false;
            // Houses of earlier cities don't count: whoever joins must be of use here or further
            // on.
            for (size_t later = i; later < cities.size(); ++later)
                for (const BuildingMetadata& house : cities[later].Buildings)
                    hasHouse |= HelpsAt(**person, house);
            EXPECT_TRUE(hasHouse) << (*person)->characterName << " joins in " << cities[i].Id;
        }
    }

    for (size_t i = 3; i < cities.size(); ++i)
    {
        std::vector<BuildingMetadata> houses = cities[i].Buildings;
        std::erase_if(houses, [](const BuildingMetadata& house) { return house.PayoutInterval == 0; }); // the gunsmith
        const auto helped = std::ranges::count_if(houses,
                                                  [&](const BuildingMetadata& house) {
                                                      return std::ranges::any_of(people, [&](const CharacterRef& person)
                                                                                 { return HelpsAt(*person, house); });
                                                  });
        // More than half, without rounding: of 9 houses 5 must be helped, as 10 > 9, while 4 of 8
        // are too few.
        EXPECT_GT(size_t(helped) * 2, houses.size()) << cities[i].Id;
    }
}

// What a newcomer does wrong on a page is told with its line.
TEST(CityPageMistakes, AreToldWithTheirLine)
{
    const std::string page = *Content::ReadText("cities/little_harbour.city");
    // The process number keeps tests that run side by side from writing into one another's page.
    const std::string file = testing::TempDir() + "mistake" + std::to_string(getpid()) + ".city";
    auto complaint = [&](std::string_view from, std::string_view to)
    {
        std::string wrong = page;
        // Changes the first place where the text occurs. It has to occur, or replace throws.
        wrong.replace(wrong.find(from), from.size(), to);
        // The stream is a temporary and closes at the end of the line, so the page is complete
        // before the tool reads it.
        std::ofstream(file) << wrong;
        FILE* tool = popen(("LC_ALL=C python3 " SOURCE_FOLDER "/tools/city/cities.py " + file + " 2>&1").c_str(), "r");
        std::string text(500, ' ');
        text.resize(fread(text.data(), 1, text.size(), tool));
        pclose(tool);
        // Drops the path before ".city:". Without a complaint the search finds nothing, and the
        // limit makes that an empty text, where substr would throw.
        return text.substr(std::min(text.find(".city:"), text.size()));
    };
    const auto lineOf = [&](std::string_view part)
    {
        const size_t start = page.find(part) + part.starts_with('\n');
        return ".city:" + std::to_string(1 + std::count(page.begin(), page.begin() + long(start), '\n'));
    };

    // The unchanged page must pass, or the complaints below might not come from the mistakes.
    EXPECT_EQ(complaint("hour ", "hour "), "") << "nothing is wrong";
    for (auto [from, to, says] :
         {std::tuple("traffic ", "trafic ", ": nobody knows \"trafic\""),
          {"gulls", "seagulls", ": nobody knows \"seagulls\""},
          {"T V C ~ ~ ~", "T V C ~ ~", ": 9 blocks, but the first row of the map has 10"},
          {"T V C ~ ~ ~", "T V X ~ ~ ~", ": no business has the letter \"X\""},
          {"\"Pier Pharmacy\"  ", "\"Pier Farmacy\"  ", ": content/texts/Loc_Strings.tsv has no Building_PierFarmacy"},
          {"trade C Cafe", "trade C Coffee", ": there is no house \"Coffee\""},
          {"\nfight R", "\nfight C", ": Dockside Cafe is not won, but bought"},
          {"3/3 ", "3/boss ", ": this city has no boss"},
          {"2+ Milo", "2+ Milos", ": nobody knows the pay \"Milos\""},
          {"2x3 Regenerate", "1: 2x3 Regenerate", ": \"2x3\" and another mission have the number 1"},
          {"1 down  brick", "5 down  brick", ": a house has 0, 1 or 2 floors"},
          {"1 down  brick", "1 left  brick", ": a door is at the side right or down"}})
        EXPECT_TRUE(complaint(from, to).starts_with(lineOf(from) + says)) << complaint(from, to);
}
