#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/scene/polyline.h"
#include "engine/scene/scene_object.h"

// The sides of a tile: towards -x, +x, +z and -z.
ENUM(RoadDirections, None = 0, Left = 1, Right = 2, Up = 4, Down = 8, All = 15);
FLAGS(RoadDirections);

RoadDirections Opposite(RoadDirections side);
RoadDirections SideTowards(glm::vec3 from, glm::vec3 to); // the side of one place that looks to the other

// A way through a tile: in by one side, out by another.
struct RoadTileLanes
{
    static void Describe(Class<RoadTileLanes>& c);

    RoadDirections from = RoadDirections::None;
    RoadDirections to = RoadDirections::None;
    std::vector<glm::vec3> points; // around the tile's middle
    float corner = 0;              // how far from a point a car begins to turn
};

// A crossing of two streets with half of the way to the next ones: a square of 70 by 70. The tiles lie side by side;
// edge tiles lie around them and lead out of the city. Their templates have all lanes, so a scene only says where they
// are:
//     "Tile12": { "use": "roads/crossing", "position": [70, 0, 140] },
//     "Edge02": { "use": "roads/edge_x", "position": [-70, 0, 140] }     // "roads/edge_z" before and behind
class RoadTile : public Component
{
public:
    static void Describe(Class<RoadTile>& c);

    static constexpr float size = 70;

    std::vector<RoadTile*> adjacentRoadTiles; // to which cars can drive from here; the grid knows them

    // Its cell, counted from the place of its parent.
    int TileX() const { return Cell(GetObject().Local().position.x); }
    int TileY() const { return Cell(GetObject().Local().position.z); }
    bool IsEdge() const { return isEdge; }

    std::vector<glm::vec3> GetLane(RoadDirections from, RoadDirections to) const; // in the world; empty: there is none
    bool HasLaneConnection(RoadDirections side) const;                            // cars can come in from there

    bool HasPaperPFX() const { return bool(paperPFX); }
    void SetPaperPFXActive(bool active);

protected:
    void OnCreate() override; // takes its place in the grid

private:
    static int Cell(float place);

    bool isEdge = false;
    std::vector<RoadTileLanes> lanes;
    Ref<SceneObject> paperPFX; // litter that the wind drives about
};
