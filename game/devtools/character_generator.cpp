#include "engine/core/ordered_map.h"
#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "game/framework/helpers/random_picks.h"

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

DESCRIBE(CharacterGenerator)
{
    c.Extends<Component>();
    FIELDS(colors, spacingDirection);
    c.Operation("GenerateTestCharacter", &CharacterGenerator::GenerateTestCharacter);
}

void CharacterGenerator::OnStart()
{
    for (int i = 0; i < 7; ++i) // as many as are seen at a time
        GenerateTestCharacter();
}

void CharacterGenerator::GenerateTestCharacter()
{
    Json::Members look;
    for (const auto& [part, choice] : colors)
        look.emplace_back(part, UvUtils::GetRandom(choice));
    Instantiate("people/person", look, &GetObject()).SetLocalPosition(currentPos);
    currentPos += spacingDirection;
    SceneObject& eye = Camera::Main()->GetObject();
    eye.SetPosition(eye.Position() + spacingDirection);
}
