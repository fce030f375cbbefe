#pragma once

#include "engine/scene/animation_controller.h"
#include "game/records/loc_id.h"
#include "game/ui/motion/shader_data.h"

class ParticleEffect;

// What is seen and heard of a business when something happens to it. A property without a model of its own is animated
// on all surfaces of the house.
class BuildingEffects : public Component
{
public:
    static void Describe(Class<BuildingEffects>& c);

    void PlayShaderAnim_Bounce() { PlayShaderAnim(bounceShaderAnims); }
    void PlayShaderAnim_Purchase() { PlayShaderAnim(purchaseShaderAnims); }
    void PlayLevelUp();   // a flash and scraps of paper; of a row of quick ones, only some are seen (FlashLimit)
    void PlayMilestone(); // fireworks, and the people before the house cheer

    // What moves at the house and waits for it begins: "Car" stops at the door, or "Music" is heard.
    void Tell(AnimationName event) const;

    // While the income of the city is boosted, gold climbs the walls of what is the player's.
    void ShowBoost(bool isOwned);

    // A business greets whoever chooses it, and is heard while he looks at it, at most for as long as it is there.
    static std::string CleanUpAmbienceName(std::string text); // "Red Rock's Bar" is "RedRocksBar"
    void PlayAmbience(LocID buildingName);
    static void StopAmbience(LocID buildingName);

protected:
    void OnDisable() override;

private:
    std::vector<ShaderData> OnHouse(const std::vector<ShaderData>& properties) const;
    void PlayShaderAnim(const std::vector<ShaderData>& properties) { Run(PlayShaderAnims(OnHouse(properties))); }

    Ref<SceneObject> house;
    Ref<SceneObject> crowd; // before it
    std::vector<ShaderData> bounceShaderAnims;
    std::vector<ShaderData> purchaseShaderAnims;
    std::vector<ShaderData> levelUpShaderAnims;
    std::vector<ShaderData> incomeBoostShaderAnims; // they begin and end with what the house is without them
    Ref<ParticleEffect> levelUpPFX;
    Ref<ParticleEffect> milestonePFX;
    Ref<ParticleEffect> incomeBoostPFX;

    bool isBoosted = false;
    Task<> boostAnimation;
};
