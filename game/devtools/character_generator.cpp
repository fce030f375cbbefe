#include "game/devtools/character_generator.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "game/framework/helpers/random_picks.h"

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
