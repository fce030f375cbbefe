#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string_view>

// How the surface of a mesh is drawn. Rules and content reach each value by its name as well.
struct Material
{
    glm::vec4 color{1};  // "_Color"
    float opacity = 1;   // "_Transparency": 0 is unseen
    float intensity = 1; // "_OverallColorIntensity": 0 is black
    float glow = 1;      // "_GP1EmissiveStrength01": how strongly its glowing faces shine
    float highlight = 0; // "_Gameplay1Value": draws the eye to it
    std::array<glm::vec3, 6> paints{glm::vec3(1), glm::vec3(1), glm::vec3(1), glm::vec3(1), glm::vec3(1), glm::vec3(1)};

    // Both give none for a name that no surface has.
    float* FindNumber(std::string_view name);
    float* FindColor(std::string_view name); // the first of three channels
};
