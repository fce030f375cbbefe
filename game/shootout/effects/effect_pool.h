#pragma once

#include "game/framework/helpers/scene_object_recycler.h"

#include <map>

// Plays effects that come again and again: flashes, shells, bullets. Its children are those that are seen, and those
// that wait for their next turn.
class EffectPool final : public Component
{
public:
    static void Describe(Class<EffectPool>& c);

    SceneObject& Play(const std::string& effect, glm::vec3 position,
                      const glm::quat& rotation); // named by its template
    void Return(SceneObject& effect);

private:
    std::map<std::string, SceneObjectRecycler> pools;
};

// Ends its effect after a while: it goes back to its pool, or for good if it has none.
class ECdestroyMe final : public Component
{
public:
    static void Describe(Class<ECdestroyMe>& c);

protected:
    void OnEnable() override { timer = 0; } // one that comes again lives as long again
    void OnUpdate() override;

private:
    float timer = 0;
    float deathtimer = 10; // seconds
};
