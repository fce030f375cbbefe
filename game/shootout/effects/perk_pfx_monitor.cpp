#include "game/shootout/effects/perk_pfx_monitor.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/templates.h"
#include "game/shootout/actors/actor_shootout.h"

DESCRIBE(PerkPFXMonitor)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void PerkPFXMonitor::Show(const std::string& pfx, Actor_Shootout& owner, const std::vector<Actor_Shootout*>& reached,
                          const SkillEffect& effect, bool lasts)
{
    for (Actor_Shootout* fighter : reached)
        Create(pfx, *fighter, lasts && fighter->Attributes().Has(effect) ? &effect : nullptr);
    if (reached != std::vector{&owner})
        Create(pfx.empty() ? "" : pfx + "_team", owner);
}

void PerkPFXMonitor::Create(const std::string& pfx, Actor_Shootout& fighter, const SkillEffect* whileLasting)
{
    if (pfx.empty() || !fighter.Canvas())
        return;
    // The same again: the one that is there begins anew.
    for (PerkPFXMonitor* other : fighter.GetObject().FindAll<PerkPFXMonitor>())
        if (whileLasting && other->effect.get() == whileLasting)
            return other->GetObject().Need<ParticleEffect>().Play();

    SceneObject& shown = Instantiate(pfx, &fighter.GetObject());
    if (!shown.Find<ParticleEffect>())
    {
        Log::Error("'" + pfx + "' has no particles");
        return shown.Destroy();
    }
    auto& monitor = shown.Add<PerkPFXMonitor>();
    monitor.fighter = &fighter;
    if (whileLasting)
        monitor.effect = whileLasting->shared_from_this();
    else
        for (ParticleEffect* particles : shown.FindAll<ParticleEffect>())
            particles->loops = false;
}

void PerkPFXMonitor::OnUpdate()
{
    auto& particles = GetObject().Need<ParticleEffect>();
    if (effect && !fighter->Attributes().Has(*effect))
    {
        particles.Stop();
        effect = nullptr;
    }
    if (!effect && !particles.IsAlive())
        GetObject().Destroy();
}
