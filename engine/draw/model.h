#pragma once

#include "engine/draw/material.h"
#include "engine/draw/model_design.h"
#include "engine/scene/live_component.h"
#include "engine/scene/navigation.h"

// Something to see in the world, built from a few shapes. It has a material of its own, whatever it shares with others;
// what is painted in the first of its paints takes the colour "paint1", and so on.
//     "Model": { "paint1": "brick", "floors": 3, "floorHeight": 2.5, "parts": [
//         { "size": [8, 2.5, 8], "paint": 1, "on": "Floors" },
//         { "kind": "Cylinder", "size": [0.6, 1, 0.6], "color": "ink", "on": "Top" }] }
class Model final : public LiveComponent<Model>, public Material, public SolidBody
{
public:
    static void Describe(Class<Model>& c);

    int floors = 1;
    float floorHeight = 3;
    int seed = 0; // decides which windows are lit
    bool castsShadow = true;
    bool receivesShadow = true;
    bool solid = true; // people walk on it and around it

    const Mesh* GetMesh() const;
    std::shared_ptr<const Mesh> BuildMesh() const;     // the same, for whoever keeps it
    void SetMesh(std::shared_ptr<const Mesh> newMesh); // one that code has made, instead of the parts
    void AddTriangles(std::vector<glm::vec3>& corners) const override;

private:
    std::shared_ptr<const ModelDesign> parts;
    mutable std::shared_ptr<const Mesh> mesh;
    mutable const ModelDesign* builtFrom = nullptr;
    mutable ModelDesign::Size builtSize;
};
