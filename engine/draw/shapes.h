#pragma once

#include "engine/core/enum_names.h"
#include "engine/draw/mesh.h"

#include <span>

// One of the simple shapes that buildings, cars, hats and people are made of. It stands on the middle of its
// lower side; its front looks along -z, to a camera that wasn't turned.
struct Shape
{
    MEMBER_ENUM(Kind, Box, Cylinder, Sphere,
                Wedge,   // a box whose top slopes down to the front, to the part `taper` of its height
                Plane,   // lies flat and is seen from above
                Wall,    // stands upright and is seen from the front: signs, doors, and windows in rows and columns
                Pencil,  // the dashed outline of a wall
                Awning); // hangs from its upper back edge to the front, in stripes of two colours

    Kind kind = Kind::Box;
    glm::vec3 at{0};
    glm::vec3 size{1};
    glm::vec3 turn{0}; // degrees around x, y and z
    glm::vec3 color{1};
    glm::vec3 second{0.2f, 0.24f, 0.32f}; // of dark windows, and of every other stripe
    float glow = 0;                       // 1 shines by itself
    int paint = 0;                        // see MeshVertex

    float cut = 0;   // takes off the upright edges of a box
    float taper = 0; // narrows the top of a box or a cylinder; 1 ends in a point
    int sides = 12;  // of what is round

    int columns = 1; // of windows, or stripes
    int rows = 1;
    float gap = 0.5f; // the part of a column and a row that stays free between windows
    float lit = 1;    // the part of the windows that has light; others are dark
    int seed = 0;     // which ones
    float line = 0.03f;
    float dash = 0.12f; // 0 draws through
};

void AddShape(Mesh& mesh, const Shape& shape);

// A band along points on the ground, seen from above: streets, kerbs and, with dashes, lane markings.
struct Band
{
    float width = 1;
    glm::vec3 color{1};
    float dash = 0; // 0 is without gaps
    float gap = 0;
};
void AddBand(Mesh& mesh, std::span<const glm::vec3> points, const Band& band);
