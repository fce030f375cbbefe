/*
 * Makes an actor's figure, shows or hides it, and answers what its Animator is doing. Init chooses
 * between an unseen figure, one with a weapon and one without, hangs it below artParent and looks
 * for its gun. MakeFigure builds on MakeUnarmedFigure, and both work without an actor. SetDead
 * switches artParent at once or after a delay, and SetPaused halts the Animator and later restores
 * its speed.
 */
#include "game/shootout/actors/actor_appearance.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/templates.h"
#include "engine/ui/screen.h"
#include "game/family/people/character_data.h"
#include "game/shootout/actors/actor_loadout.h"
#include "game/shootout/fight_clock.h"

DESCRIBE(ActorApperance)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(artParent, DeathHideParticles, fadeDownDelay, armed, isRival);
}

// In place of the clothes of a people/person.
static const Json::Members strangersClothes = {
    {"coat", "crimson"},
    {"trousers", "ink"},
    {"chest", Json::NewArray()},
    {"children", Json::Members{{"Body/Chest/Coat", Json::Members{{"use", "people/strangers_coat"}}},
                               {"Body/Chest/Head/Scarf", Json::Members{{"use", "people/strangers_scarf"}}}}}};

CharacterArt& ActorApperance::MakeUnarmedFigure(const Capo& capo, SceneObject& parent, bool isRival)
{
    const CharacterData& character = capo.GetCharacterData();
    // All bits of Player have to be set. Such a character gets other clothes as a rival, so that
    // he isn't taken for one of the player's own.
    const bool isStranger = isRival && (character.type & CharacterType::Player) == CharacterType::Player;
    return Instantiate(character.address, isStranger ? strangersClothes : Json::Members(), &parent)
        .Need<CharacterArt>();
}

CharacterArt& ActorApperance::MakeFigure(const Capo& capo, const WeaponData& weapon, SceneObject& parent, bool isRival)
{
    // A weapon without a model is logged, and the figure is returned with empty hands.
    CharacterArt& art = MakeUnarmedFigure(capo, parent, isRival);
    if (weapon.TemplateAddress.empty())
        Log::Error(Format("The weapon '{0}' has no model", weapon.Name));
    else
        Instantiate(weapon.TemplateAddress, art.gunBone.Get());
    return art;
}

void ActorApperance::Init(Actor_Base& actor, Capo& capo)
{
    // Init may be called again, with another weapon for example; the earlier figure has to go or
    // two would stand there.
    if (art)
        art->GetObject().Destroy();
    // Where nobody looks, his movements still take their time.
    if (!Screen::IsSeen())
        art = &Instantiate("people/unseen", artParent.Get()).Need<CharacterArt>();
    else if (armed)
        art = &MakeFigure(capo, actor.Loadout().Weapon(), *artParent, isRival);
    else
        art = &MakeUnarmedFigure(capo, *artParent, isRival);
    // Looked up anew after each choice, since the earlier gun went with its figure.
    gun = art->GetObject().FindInChildren<Weapon_Base>();
}

bool ActorApperance::IsInCover() const
{
    return Anim() && Anim()->CurrentState().HasTag("Cover");
}

bool ActorApperance::IsLeavingCover() const
{
    return Anim() && Anim()->CurrentState().HasTag("CoverExit");
}

bool ActorApperance::IsGettingUp() const
{
    static constexpr int revive = AnimationHash("Revive"), layer = 3;
    // The trigger counts as well as the state: between Revive() setting it and the Animator
    // entering the state, he would otherwise seem not to be getting up.
    return Anim() && (Anim()->Get(revive) || Anim()->CurrentState(layer).Is(revive));
}

void ActorApperance::Hold(std::string_view address, const Ref<SceneObject>& hand)
{
    // He holds one prop at a time.
    DestroyProp();
    prop = &Instantiate(address, hand.Get());
}

void ActorApperance::DestroyProp()
{
    if (prop)
        prop->Destroy();
}

void ActorApperance::SetDead(bool dead, bool immediate)
{
    // A change that still waits is dropped first. Otherwise somebody revived within the delay
    // would be hidden when it ends.
    deathRoutine.Stop();
    if (immediate)
        Show(!dead);
    else
        deathRoutine = ShowLater(!dead);
}

Task<> ActorApperance::ShowLater(bool shown)
{
    // Waits by the fight's clock, and shows or hides him only then.
    co_await FightClock::Wait(fadeDownDelay);
    Show(shown);
}

void ActorApperance::Show(bool shown)
{
    // Switches the parent and leaves the figure itself in place. The particles play when he
    // appears as well as when he vanishes.
    artParent->SetActive(shown);
    if (DeathHideParticles)
        DeathHideParticles->Play();
}

void ActorApperance::SetPaused(bool paused)
{
    // The saved speed exists just while he is paused. A second pause must stop here, or it would
    // save 0 and he would never move again; a second resume would have nothing to restore. A speed
    // of 1.5 is saved, set to 0, and put back as 1.5.
    if (!Anim() || paused == speedBeforePause.has_value())
        return;
    if (paused)
        speedBeforePause = std::exchange(Anim()->speed, 0.0f);
    else
        Anim()->speed = *std::exchange(speedBeforePause, std::nullopt);
}
