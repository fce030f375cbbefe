#pragma once

#include "engine/draw/mesh.h"

#include <span>

// A primitive of the paper model. It stands on its lower side's middle: a box of height 3 at 0 reaches from 0 to 3.
struct Shape
{
    enum class Kind
    {
        Box,      // cut takes off its four upright edges, taper narrows its top
        Cylinder, // taper narrows its top: 1 is a cone
        Sphere,
        Wedge,  // a box whose top slopes down to the front
        Plane,  // lies on the ground, seen from above
        Wall,   // stands upright, seen from the front
        Awning, // hangs out to the front in stripes of two colours
        Pencil  // a dashed outline on a wall
    };

    Kind kind = Kind::Box;
    glm::vec3 at{0};
    glm::vec3 size{1};
    glm::vec3 turn{0}; // degrees around x, y and z
    glm::vec3 color{1};
    glm::vec3 second{1}; // the other stripes
    float glow = 0;
    float cut = 0;
    float taper = 0;
    float line = 0.03f; // how thick a pencil draws
    int sides = 12;     // of what is round; stripes of an awning
    int paint = 0;      // see MeshVertex
};

void AddShape(Mesh& mesh, const Shape& shape);
Mesh BuildMesh(std::span<const Shape> shapes);

// A band of the given width along points on the ground: streets, kerbs, paths.
void AddBand(Mesh& mesh, std::span<const glm::vec3> points, float width, glm::vec3 color, float dash = 0,
             float gap = 0);
