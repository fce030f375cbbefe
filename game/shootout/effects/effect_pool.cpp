/*
 * Keeps one recycler for each effect name, made from its template the first time it is played.
 * Play writes that name on the object it hands out, and Return finds the recycler by it, so an
 * effect must keep its name until it is back. ECdestroyMe makes that return once its time is up.
 */
#include "game/shootout/effects/effect_pool.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"

DESCRIBE(EffectPool)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

SceneObject& EffectPool::Play(const std::string& effect, glm::vec3 position, const glm::quat& rotation)
{
    auto [pool, isNew] = pools.try_emplace(effect);
    if (isNew)
        pool->second = SceneObjectRecycler(Templates::Get(effect), GetObject());
    SceneObject& played = *pool->second.GetNew(position, rotation, GetObject());
    played.name = effect;
    return played;
}

void EffectPool::Return(SceneObject& effect)
{
    // Throws for a name that this pool has never played.
    pools.at(effect.name).Release(effect);
}

DESCRIBE(ECdestroyMe)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(deathtimer);
}

void ECdestroyMe::OnUpdate()
{
    timer += Time::Delta();
    if (timer < deathtimer)
        return;
    if (auto pool = GetObject().FindInParents<EffectPool>())
        pool->Return(GetObject());
    else
        GetObject().Destroy();
}
