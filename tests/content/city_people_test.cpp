/*
 * Looks through every city template for people who stand in a thing or in each other, and reports
 * each case by name. CityPeople walks the tree of a city once, when it is built, and sorts it into
 * people, with the places where they stand or pass, and triangles, filed by squares of the ground.
 * Then it tests each place against the triangles of its square, and the people against each other.
 * Places and faces are divided by measure, so that they can be compared with the sizes of a
 * person. The tallest hat of the family has to be known before a city is read, since the height of
 * the family's members there depends on it.
 */
#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/draw/model.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/animator.h"
#include "engine/scene/path_walk.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/city/city_building_capos.h"

#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>

// People and things of a city in the measure of its models, who are 1.8 high with their hats.
static constexpr float measure = 70.0f / 18;
static constexpr float breadth = 0.33f; // from the middle to a shoulder
static constexpr float knee = 0.35f;    // one stands on what is lower

struct Passerby
{
    std::string name;
    std::vector<glm::vec3> way; // where he stands, or comes past
    float size;
    float height; // with hat and umbrella
};

// Leaves out the height: the sign tells on which side of a the direction b lies, seen from above.
static float Cross(glm::vec3 a, glm::vec3 b)
{
    return a.x * b.z - a.z * b.x;
}

// Seen from above, of a flat outline.
static bool Covers(const std::vector<glm::vec3>& outline, glm::vec3 point)
{
    // The point is inside if it lies on the same side of every edge, whichever way the outline
    // turns. For corners (0, 0), (2, 0), (0, 2) and the point (0.5, 0.5) the sides are 1, 2 and 1.
    // A point on an edge doesn't count, and an upright face covers nothing. An empty outline would
    // count as covering everything, so callers must rule that out.
    float least = 1e9f, most = -1e9f;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const float side = Cross(outline[(i + 1) % outline.size()] - outline[i], point - outline[i]);
        least = std::min(least, side);
        most = std::max(most, side);
    }
    return least > 1e-5f || most < -1e-5f;
}

// Measures to the nearest edge, so a point deep inside a large face is far away too. That is why
// ThingAt asks Covers as well.
static float Distance(const std::vector<glm::vec3>& outline, glm::vec3 point)
{
    auto flat = [](glm::vec3 place) { return glm::vec2(place.x, place.z); };
    float least = 1e9f;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const glm::vec2 from = flat(outline[i]), along = flat(outline[(i + 1) % outline.size()]) - from;
        const glm::vec2 way = flat(point) - from;
        // How far along the edge the nearest point lies, from 0 to 1. The lower bound keeps an
        // upright edge, which has no length from above, from dividing by zero.
        const float part = glm::clamp(glm::dot(way, along) / std::max(glm::dot(along, along), 1e-9f), 0.0f, 1.0f);
        least = std::min(least, glm::distance(way, along * part));
    }
    return least;
}

// What is left of it above a height, or below one.
static std::vector<glm::vec3> CutAt(const std::vector<glm::vec3>& outline, float height, float up)
{
    // With up at 1 the part above the height is left, with -1 the part below. An edge from y = 0
    // to y = 3 cut at 1 has over = -1 and next = 2, so the new corner lies a third of the way
    // along, at y = 1. A corner exactly at the height is kept and adds no second one.
    std::vector<glm::vec3> left;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const glm::vec3 a = outline[i], b = outline[(i + 1) % outline.size()];
        const float over = (a.y - height) * up, next = (b.y - height) * up;
        if (over >= 0)
            left.push_back(a);
        if (over * next < 0)
            left.push_back(glm::mix(a, b, over / (over - next)));
    }
    return left;
}

// The people of a city, and the things that they could stand in.
class CityPeople
{
public:
    // His family may work at each business, with hats as high as the tallest of them.
    CityPeople(const SceneObject& city, float tallest) : tallest(tallest) { Look(city); }

    size_t Count() const { return people.size(); }

    std::set<std::string> WhoStandsInAnything() const
    {
        // A set, because somebody who walks can meet the same thing at many places of his way.
        std::set<std::string> found;
        for (const Passerby& person : people)
        {
            for (glm::vec3 feet : person.way)
                if (const SceneObject* thing = ThingAt(feet, person))
                    found.insert(person.name + " stands in " + thing->Path());
            for (const Passerby& other : people)
                if (&other < &person && Meet(person, other))
                    found.insert(person.name + " stands in " + other.name);
        }
        return found;
    }

    // Counts from his own feet, in the units of the world matrix. AddPerson divides it by measure,
    // while the family's tallest is used as it is and multiplied by the scale of each spot.
    static float HeightOf(const SceneObject& person)
    {
        float top = 0;
        for (const Model* model : person.FindAll<Model>())
            if (const Mesh* mesh = model->GetMesh())
                top = std::max(top, (model->GetObject().WorldMatrix() * glm::vec4(mesh->high, 1)).y);
        return top - person.Position().y;
    }

private:
    void Look(const SceneObject& object)
    {
        if (object.name == "Blank" || object.name == "Top") // the same house of card, and its roof
            return;
        // Returns before his children are visited, or his own body would be filed as a thing that
        // he stands in.
        if (IsPerson(object))
            return AddPerson(object, WayOf(object));
        if (object.Find<PathWalk>()) // boats and birds
            return;
        if (const auto* model = object.Find<Model>())
            AddThing(*model);
        // These people are no objects in the tree; their places are read from the component's
        // fields.
        if (const auto* capos = object.Find<CityBuildingCapos>())
            AddCapos(*capos);
        for (const Ref<SceneObject>& child : object.Children())
            Look(*child);
    }

    // Known by his limbs, or by the name of his controller if he has no such parts.
    static bool IsPerson(const SceneObject& object)
    {
        const auto* animator = object.Find<Animator>();
        return (object.FindChild("Arm") && object.FindChild("LeftLeg")) ||
               (animator && animator->Controller() && animator->Controller()->name == "passerby");
    }

    static glm::vec3 Place(const SceneObject& parent, glm::vec3 local)
    {
        return glm::vec3(parent.WorldMatrix() * glm::vec4(local, 1)) / measure;
    }

    static std::vector<glm::vec3> Along(const SceneObject& parent, const Polyline& path)
    {
        std::vector<glm::vec3> way;
        // Steps of 0.2 in the parent's own units, before Place converts them. A path without
        // length gives no places at all.
        for (float at = 0; at < path.Length(); at += 0.2f)
            way.push_back(Place(parent, path.PointAt(at)));
        return way;
    }

    // He stands, walks, or comes out of a house and goes back: where he is indoors doesn't matter.
    static std::vector<glm::vec3> WayOf(const SceneObject& person)
    {
        // Dereferenced unchecked, so a person can't be the root of a template.
        const SceneObject& parent = *person.Parent();
        if (const auto* walk = person.Find<PathWalk>())
            return Along(parent, Polyline::Rounded(walk->points, walk->corner, true));
        // He may also be moved from outside, by a track of his parent's animator that names him.
        // The first such track in any clip is taken for his way.
        if (const auto* mover = parent.Find<Animator>(); mover && mover->Controller())
            for (const auto& [name, clip] : mover->Controller()->clips)
                for (const AnimationTrack& track : clip.tracks)
                    if (track.property && track.property->Name() == person.name + "/Object.position")
                    {
                        std::vector<glm::vec3> points;
                        for (const AnimationTrack::Key& key : track.keys)
                            points.emplace_back(key.value.numbers);
                        // The house is taken to be the object above the one with the animator.
                        return OutOfDoors(Along(parent, Polyline(points)), *parent.Parent());
                    }
        return {Place(parent, person.Local().position)};
    }

    static std::vector<glm::vec3> OutOfDoors(std::vector<glm::vec3> way, const SceneObject& house)
    {
        // In the house's own space: a place at z = -5 is kept, one at z = -4 counts as indoors and
        // is dropped. If all are dropped, his way is empty.
        static constexpr float front = -4.6f;
        const glm::mat4 toHouse = glm::inverse(house.WorldMatrix());
        // The places have been divided by measure already, so this has to be undone before the
        // matrix of the house applies.
        std::erase_if(way, [&](glm::vec3 feet) { return (toHouse * glm::vec4(feet * measure, 1)).z > front; });
        return way;
    }

    void AddPerson(const SceneObject& person, std::vector<glm::vec3> way)
    {
        // The length of the matrix's second column is his scale along his own height, with that of
        // all his parents in it.
        const float size = glm::length(glm::vec3(person.WorldMatrix()[1])) / measure;
        people.push_back({person.Path(), std::move(way), size, HeightOf(person) / measure});
    }

    void AddCapos(const CityBuildingCapos& capos)
    {
        const SceneObject& house = capos.GetObject();
        // dynamic_cast to a void pointer gives the address of the whole object, whichever base the
        // reference is to.
        const Json spots = capos.GetClass().WriteFields(dynamic_cast<const void*>(&capos))["spawnPoints"];
        for (size_t i = 0; i < spots.Elements().size(); ++i)
        {
            const Json& spot = spots.Elements()[i];
            const float size = float(spot["scale"].AsDouble());
            const auto way = FromJson<std::vector<glm::vec3>>(spot["Actor_City"]["deliveryPath"]);
            // Counted from 1 in the reports. Without a delivery path he stands at his spot,
            // otherwise he is looked for along the path outside the house.
            people.push_back({house.Path() + "/" + std::to_string(i + 1),
                              way.empty() ? std::vector{Place(house, FromJson<glm::vec3>(spot["position"]))}
                                          : OutOfDoors(Along(house, Polyline(way)), house),
                              size, size * tallest});
        }
    }

    void AddThing(const Model& model)
    {
        std::vector<glm::vec3> corners;
        model.AddTriangles(corners);
        for (size_t i = 0; i < corners.size(); i += 3)
        {
            const std::vector<glm::vec3> face{corners[i] / measure, corners[i + 1] / measure, corners[i + 2] / measure};
            // Widened by 0.495 on every side, because ThingAt looks only into the square under the
            // feet. So it also finds faces across the border that are within reach of a shoulder,
            // for people up to 1.5 in size.
            const glm::vec3 low = glm::min(face[0], glm::min(face[1], face[2])) - breadth * 1.5f;
            const glm::vec3 high = glm::max(face[0], glm::max(face[1], face[2])) + breadth * 1.5f;
            // high has the margin in it, so this leaves out whatever stays lower than 0.505.
            if (high.y < 1) // the ground
                continue;
            // Filed in every square that it touches. One from x = 1.8 to 2.1 is widened to 1.305
            // and 2.595 and goes into squares 0 and 1.
            for (int x = SquareOf(low.x); x <= SquareOf(high.x); ++x)
                for (int z = SquareOf(low.z); z <= SquareOf(high.z); ++z)
                    squares[{x, z}].push_back({&model.GetObject(), face});
        }
    }

    // Rounds down, not towards zero: -0.5 falls into square -1, or the squares on both sides of
    // zero would be one.
    static int SquareOf(float at) { return int(std::floor(at / 2)); }

    const SceneObject* ThingAt(glm::vec3 feet, const Passerby& person) const
    {
        const auto near = squares.find({SquareOf(feet.x), SquareOf(feet.z)});
        if (near == squares.end())
            return nullptr;
        const glm::vec3 middle = feet + glm::vec3(0.003f, 0, 0.007f); // on no edge between two faces
        std::map<const SceneObject*, int> above; // faces that look up, less those that look down: 1 is a lid over him
        for (const auto& [thing, face] : near->second)
        {
            // Only what lies between his knees and the top of his hat can be in his way.
            const std::vector<glm::vec3> part = CutAt(CutAt(face, feet.y + knee, 1), feet.y + person.height, -1);
            if (!part.empty() && (Covers(part, feet) || Distance(part, feet) < breadth * person.size))
                return thing;
            // A closed block that hangs over him adds 1 for its top and takes 1 off for its
            // underside, which makes 0. If he is inside it, only the top is above him and 1
            // remains.
            if (face[0].y > feet.y + person.height && Covers(face, middle))
                above[thing] += glm::cross(face[1] - face[0], face[2] - face[0]).y > 0 ? 1 : -1;
        }
        for (const auto& [thing, lids] : above)
            if (lids > 0)
                return thing;
        return nullptr;
    }

    static bool Meet(const Passerby& a, const Passerby& b)
    {
        // An empty way has no first place to compare, so this has to be asked first.
        if (a.way.empty() || b.way.empty() || glm::distance(a.way[0], b.way[0]) > 36) // nobody leaves his block
            return false;
        // Both shoulders together, 0.66 for two people of size 1. The distance includes the
        // height, so somebody well above another doesn't meet him.
        const float room = breadth * (a.size + b.size);
        // Every place is held against every other, whatever the time: two ways that cross count
        // even if the walkers would never be there together.
        for (glm::vec3 at : a.way)
            for (glm::vec3 other : b.way)
                if (glm::distance(at, other) < room)
                    return true;
        return false;
    }

    struct Face
    {
        // Not owned: the city must outlive the CityPeople made from it.
        const SceneObject* thing;
        std::vector<glm::vec3> corners;
    };

    float tallest;
    std::vector<Passerby> people;
    std::map<std::pair<int, int>, std::vector<Face>> squares;
};

static std::vector<Ref<SceneObject>> AllTemplates(const std::string& folder)
{
    std::vector<Ref<SceneObject>> all;
    // Templates are asked for by folder and name without the ending, so the ending is cut off the
    // file name here.
    for (const std::string& file : Content::List("templates/" + folder, ".json"))
        all.push_back(Templates::Get(folder + "/" + std::filesystem::path(file).stem().string()));
    return all;
}

TEST(CityPeopleTest, NobodyStandsInThingsOrInOthers)
{
    FrameLoop loop;
    World world;
    float tallest = 0;
    for (const Ref<SceneObject>& capo : AllTemplates("people/family"))
        tallest = std::max(tallest, CityPeople::HeightOf(*capo));
    for (const Ref<SceneObject>& city : AllTemplates("cities"))
    {
        const CityPeople people(*city, tallest);
        // If people were no longer recognized, there would be nobody left to stand in anything,
        // and the test would pass without having looked.
        EXPECT_GT(people.Count(), 50u) << city->name;
        for (const std::string& fault : people.WhoStandsInAnything())
            ADD_FAILURE() << fault;
    }
}
