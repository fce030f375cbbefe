/*
 * Plays what is seen and heard of a business: shader animations on its house, particles, animator
 * triggers and sounds. The one-off effects run and are forgotten, while the boost is a lasting
 * state: ShowBoost compares it with isBoosted and acts only on a change. Sounds are found by name,
 * built from the building's English name.
 */
#include "game/city/building_effects.h"

#include "engine/draw/flash_limit.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/sound/sound.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/ui/texts/loc_manager.h"

DESCRIBE(BuildingEffects)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(house, crowd, bounceShaderAnims, purchaseShaderAnims, levelUpShaderAnims, incomeBoostShaderAnims, levelUpPFX,
           milestonePFX, incomeBoostPFX);
}

std::vector<ShaderData> BuildingEffects::OnHouse(const std::vector<ShaderData>& properties) const
{
    // Without a house the properties are used as they are, each with its own model.
    return house ? OnAllModels(*house, properties) : properties;
}

static void TellAll(const SceneObject& place, AnimationName event)
{
    for (Animator* animator : place.FindAll<Animator>(false))
        if (animator->ParameterType(event) == AnimationParameterType::Trigger)
            animator->SetTrigger(event);
}

void BuildingEffects::PlayLevelUp()
{
    // When the flash is refused, the paper is left out along with it.
    if (!FlashLimit::TryFlash(GetObject()))
        return;
    PlayShaderAnim(levelUpShaderAnims);
    levelUpPFX->Play();
}

void BuildingEffects::PlayMilestone()
{
    milestonePFX->Play();
    TellAll(*crowd, "Greet");
}

void BuildingEffects::Tell(AnimationName event) const
{
    TellAll(*house, event);
}

void BuildingEffects::OnDisable()
{
    boostAnimation = {};
    // Forgetting the boost here lets the next ShowBoost start it anew; otherwise it would see no
    // change and return early.
    isBoosted = false;
}

void BuildingEffects::ShowBoost(bool isOwned)
{
    const bool boosted = isOwned && (Service::Get<BoostService>().IsBoostActive(BoostType::CityIncome) ||
                                     Service::Get<BoostService>().IsBoostActive(BoostType::IAP_BuildingIncome));
    if (boosted == isBoosted)
        return;
    isBoosted = boosted;
    if (boosted)
    {
        incomeBoostPFX->Play();
        boostAnimation = PlayShaderAnims(OnHouse(incomeBoostShaderAnims));
        return;
    }
    incomeBoostPFX->Stop();
    // The task is let go before the properties are put back to their start, as it may have been
    // anywhere in its course.
    boostAnimation = {};
    for (const ShaderData& property : OnHouse(incomeBoostShaderAnims))
        property.RefreshShader(property.ValueAt(0, 1));
}

std::string BuildingEffects::CleanUpAmbienceName(std::string text)
{
    // Only spaces and apostrophes go, so "Tony's Deli-Shop" becomes "TonysDeli-Shop". The names of
    // the sounds must be written the same way.
    std::erase_if(text, [](char letter) { return letter == ' ' || letter == '\''; });
    return text;
}

static std::string EnglishName(LocID buildingName)
{
    // English is asked for whatever language the player uses, so that the sound names stay the
    // same.
    return BuildingEffects::CleanUpAmbienceName(LocManager::GetTextViaLocHashID(buildingName, LocLanguages::English));
}

void BuildingEffects::PlayAmbience(LocID buildingName)
{
    Sound::Play("SEL_" + EnglishName(buildingName));
    // The greeting has no place, but the ambience is heard from the building. StopAmbience must
    // build the same "AMB_" name to end it.
    Sound::PlayAt("AMB_" + EnglishName(buildingName), &GetObject());
}

void BuildingEffects::StopAmbience(LocID buildingName)
{
    Sound::Stop("AMB_" + EnglishName(buildingName), 2);
}
