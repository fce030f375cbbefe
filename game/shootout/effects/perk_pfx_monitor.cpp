/*
 * Hangs particle effects on fighters and clears them away. Show picks who gets one, Create
 * restarts the one already there for the same SkillEffect or instantiates the template, and
 * OnUpdate lets a lasting one fade when its fighter no longer has the effect.
 */
#include "game/shootout/effects/perk_pfx_monitor.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/flash_limit.h"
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
    if (pfx.empty())
        return;
    // A list of the owner alone gets no wave; one with somebody else in it does, whether he is in
    // it or not.
    if (reached != std::vector{&owner} && FlashLimit::TryFlash(*owner.GetObject().Parent()))
        Create(pfx + "_team", owner);
    for (Actor_Shootout* fighter : reached)
        Create(pfx, *fighter, lasts && fighter->Attributes().Has(effect) ? &effect : nullptr);
}

void PerkPFXMonitor::Create(const std::string& pfx, Actor_Shootout& fighter, const SkillEffect* whileLasting)
{
    if (!fighter.Canvas())
        return;
    // Asked once before the search, because a restarted effect and a new one both need the answer.
    const bool flashes = FlashLimit::TryFlash(fighter.GetObject());
    // The same again: the one that is there begins anew, or just goes on.
    for (PerkPFXMonitor* other : fighter.GetObject().FindAll<PerkPFXMonitor>())
        if (whileLasting && other->effect.get() == whileLasting)
        {
            if (flashes)
                other->PlayAgain();
            return;
        }

    SceneObject& shown = Instantiate(pfx, &fighter.GetObject());
    if (!shown.Find<ParticleEffect>())
    {
        Log::Error("'" + pfx + "' has no particles");
        return shown.Destroy();
    }
    if (SceneObject* flash = shown.FindChild("Flash"))
        flash->SetActive(flashes);
    auto& monitor = shown.Add<PerkPFXMonitor>();
    monitor.fighter = &fighter;
    // Shares ownership, so the effect can still be compared in OnUpdate after others have let go
    // of it. It must itself be held by a shared_ptr.
    if (whileLasting)
        monitor.effect = whileLasting->shared_from_this();
    else
        for (ParticleEffect* particles : shown.FindAll<ParticleEffect>())
            particles->loops = false;
}

void PerkPFXMonitor::PlayAgain()
{
    if (SceneObject* flash = GetObject().FindChild("Flash"))
        flash->SetActive(true);
    GetObject().Need<ParticleEffect>().Play();
}

void PerkPFXMonitor::OnUpdate()
{
    auto& particles = GetObject().Need<ParticleEffect>();
    if (effect && !fighter->Attributes().Has(*effect))
    {
        particles.Stop();
        // From here on it counts as one that ends by itself, and the object stays until its last
        // particles are gone.
        effect = nullptr;
    }
    if (!effect && !particles.IsAlive())
        GetObject().Destroy();
}
