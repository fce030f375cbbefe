#pragma once

#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"

#include <glm/vec3.hpp>
#include <string>
#include <vector>

// Invents people, to see which colours suit whom. Each one more stands beside the last, and the camera goes along.
//     ./play --scene tests/scenes/looks.json
class CharacterGenerator : public Component
{
public:
    static void Describe(Class<CharacterGenerator>& c);

    void GenerateTestCharacter();

protected:
    void OnStart() override;

private:
    OrderedMap<std::string, std::vector<std::string>> colors; // of each part that "people/person" offers
    glm::vec3 spacingDirection{1, 0, 0};
    glm::vec3 currentPos{0};
};
