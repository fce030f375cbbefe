#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "game/framework/helpers/random_picks.h"

#include <glm/vec3.hpp>

// Invents people, to see which heads, hats and clothes suit each other: it lends them those of everybody there is. Each
// one more stands beside the last, and the camera goes along.
//     ./play --scene tests/scenes/looks.json
class CharacterGenerator : public Component
{
public:
    static void Describe(Class<CharacterGenerator>& c);

    void GenerateTestCharacter();

protected:
    void OnStart() override;

private:
    glm::vec3 spacingDirection{1, 0, 0};
    glm::vec3 currentPos{0};

    std::vector<Json> people; // their figures, as templates/people/family has them
};

DESCRIBE(CharacterGenerator)
{
    c.Extends<Component>();
    FIELDS(spacingDirection);
    c.Operation("GenerateTestCharacter", &CharacterGenerator::GenerateTestCharacter);
}

void CharacterGenerator::OnStart()
{
    for (const std::string& path : Content::List("templates/people/family", ".json"))
        people.push_back(Content::ReadJson(path));
    UvUtils::Shuffle(people);
    for (int i = 0; i < 7; ++i) // as many as are seen at a time
        GenerateTestCharacter();
}

// Somebody for whom the test is true.
template <class Test>
static const Json& AnyOf(const std::vector<Json>& people, Test test)
{
    std::vector<const Json*> fitting;
    for (const Json& person : people)
        if (test(person))
            fitting.push_back(&person);
    return *UvUtils::GetRandom(fitting);
}

static bool WearsHat(const Json& person)
{
    return !person["hatParts"].Elements().empty();
}

// The head has the skin of neck and hands, and a hat only if its hair was cut for one.
void CharacterGenerator::GenerateTestCharacter()
{
    const Json& body = people[GetObject().Children().size() % people.size()];
    const Json& head = AnyOf(people, [&](const Json& person) { return person["skin"] == body["skin"]; });
    const Json& hat = AnyOf(people, [&](const Json& person) { return WearsHat(person) == WearsHat(head); });
    Json::Members look{{"head", head["head"]}, {"hatParts", hat["hatParts"]}};
    for (const char* part : {"skin", "coat", "trousers", "chest", "headSize"})
        look.emplace_back(part, body[part]);
    Instantiate("people/person", look, &GetObject()).SetLocalPosition(currentPos);
    currentPos += spacingDirection;
    SceneObject& eye = Camera::Main()->GetObject();
    eye.SetPosition(eye.Position() + spacingDirection);
}
