#include "game/shootout/actors/actor_appearance.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/templates.h"
#include "game/capos/character_data.h"
#include "game/shootout/actors/actor_loadout.h"

DESCRIBE(ActorApperance)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("artParent", &ActorApperance::artParent);
    c.Field("fadeDownDelay", &ActorApperance::fadeDownDelay);
}

SceneObject& ActorApperance::MakeFigure(const Capo& capo, const WeaponData& weapon, SceneObject& parent)
{
    Json::Members settings;
    if (!weapon.TemplateAddress.empty())
        settings = {{"holds", Json::Members{{"Gun", Json::Members{{"use", weapon.TemplateAddress}}}}}};
    return Instantiate(capo.GetCharacterData().address, settings, &parent);
}

void ActorApperance::Init(Actor_Base& actor, Capo& capo)
{
    if (artInstance)
        artInstance->Destroy();
    artInstance = &MakeFigure(capo, actor.Loadout().Weapon(), *artParent);
    anim = artInstance->FindInChildren<Animator>();
    muzzle = artInstance->FindInChildren("Gun");
}

bool ActorApperance::IsInCover() const
{
    return anim && anim->CurrentState().HasTag("Cover");
}

bool ActorApperance::IsLeavingCover() const
{
    return anim && anim->CurrentState().HasTag("CoverExit");
}

void ActorApperance::SetDead(bool dead, bool immediate)
{
    deathRoutine.Stop();
    if (immediate)
        return artParent->SetActive(!dead);
    deathRoutine = ShowLater(!dead);
}

Task<> ActorApperance::ShowLater(bool shown)
{
    co_await Delay(fadeDownDelay);
    artParent->SetActive(shown);
}

void ActorApperance::SetPaused(bool paused)
{
    if (anim)
        anim->speed = paused ? 0 : 1;
}
