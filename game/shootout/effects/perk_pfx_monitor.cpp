#include "game/shootout/effects/perk_pfx_monitor.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/templates.h"
#include "game/shootout/fight_clock.h"

DESCRIBE(PerkPFXMonitor)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
}

void PerkPFXMonitor::Create(SceneObject& owner, const std::string& effect, float seconds)
{
    if (effect.empty())
        return;
    SceneObject& shown = Instantiate(effect, &owner);
    if (!shown.Find<ParticleEffect>())
    {
        Log::Error("'" + effect + "' has no particles");
        return shown.Destroy();
    }
    shown.Add<PerkPFXMonitor>().endsAt = seconds > 0 ? FightClock::Now() + seconds : 0;
}

void PerkPFXMonitor::OnUpdate()
{
    auto& particles = GetObject().Need<ParticleEffect>();
    if (endsAt > 0 && FightClock::Now() >= endsAt)
    {
        particles.Stop();
        endsAt = 0;
    }
    if (endsAt == 0 && !particles.IsAlive())
        GetObject().Destroy();
}
