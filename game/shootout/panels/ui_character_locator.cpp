/*
 * Keeps one figure standing at a place on a stage, and builds a new one only when the person or
 * the name of his gun changes. Refresh remembers what is shown, swaps the figure and poses it
 * through StandGuard, which also runs whenever the component is enabled, with or without a figure.
 */
#include "game/shootout/panels/ui_character_locator.h"

#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "engine/ui/image.h"
#include "game/family/things/weapon_data.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(UI_CharacterLocator)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(isRival, landing, dust, classSign);
}

void UI_CharacterLocator::Refresh(const std::shared_ptr<Capo>& capo)
{
    const std::shared_ptr<const WeaponData> weapon = capo ? capo->GetWeaponData() : nullptr;
    const std::string weaponName = weapon ? weapon->Name : "";
    // The gun is compared as well as the man, so the same capo with another gun gets a new figure,
    // while a repeated call changes nothing.
    if (capo == shownCapo && weaponName == shownWeapon)
        return;
    shownCapo = capo;
    shownWeapon = weaponName;
    if (figure)
        figure->GetObject().Destroy();
    figure = capo ? &ActorApperance::MakeFigure(*capo, *weapon, GetObject(), isRival) : nullptr;
    StandGuard();
    if (classSign)
    {
        const Capo::Stats unitClass = capo ? capo->UnitClass() : Capo::Stats::None;
        classSign->GetObject().SetActive(unitClass != Capo::Stats::None);
        if (unitClass != Capo::Stats::None)
            classSign->SetPicture(Constants().attributes[size_t(unitClass)].diamondIcon);
    }
    if (figure && landing)
    {
        landing->Play();
        dust->Play();
    }
}

// With folded arms, or his gun on the shoulder.
void UI_CharacterLocator::StandGuard()
{
    if (!figure)
        return;
    figure->anim->SetBool("Guarding", true);
    figure->anim->SetFloat("WeaponType", float(shownCapo->GetWeaponData()->WeaponType));
    figure->anim->Play("Guarding", 7, 0.5f);
}
