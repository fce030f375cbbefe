#pragma once

#include "game/family/things/perk_data.h"
#include "game/shootout/actors/actor.h"

class Actor_Shootout;

// The perks that a fighter has brought. Their energy grows while he fights; once it is full, somebody may fire them.
class ActorPerk : public Component, public IActorComponent
{
public:
    static void Describe(Class<ActorPerk>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    bool ShouldUpdate() const override;
    void UpdateComponent() override;

    virtual bool IsPerkEquipped() const { return !perks.empty(); }
    bool IsCharged() const;           // all of them
    virtual bool IsPerkReady() const; // and there is somebody whom one would help or harm
    virtual float NormalisedPerkCharge() const;
    float NormalisedPerkDurationRemaining() const; // of the one that works longest; 0 when none is at work
    virtual void UI_TriggerClicked();              // fires them, ready or not, unless it would be in vain
    void AddMaxEnergyPercent(size_t index, float share, float delay);

    // One of them in this fight
    struct PerkInstance
    {
        std::shared_ptr<const PerkData> perk;
        std::shared_ptr<const SkillEffect> effect; // none: it does nothing
        float energyRequired = 0;
        double energyCurrent = 0;
        double timeEnd = 0; // of its work, by the fight's clock

        bool IsReady() const { return energyCurrent >= energyRequired; }
        bool IsActive() const;
        float NormalisedPerkCharge() const;
    };
    const std::vector<PerkInstance>& Perks() const { return perks; }

protected:
    Ref<Actor_Shootout> fighter;

private:
    void Charge();
    bool IsWorthFiring(const PerkInstance& perk) const;
    void Activate(PerkInstance& perk);
    Task<> AddEnergyLater(size_t index, float share, float delay);

    std::vector<PerkInstance> perks;
    bool wasReady = false; // in the last frame
};

// A boss has no cards: he throws something at everybody, whenever he is ready to.
class ActorPerk_Boss : public ActorPerk
{
public:
    static void Describe(Class<ActorPerk_Boss>& c);

    void Init(Actor_Base& actor, Capo& capo) override;
    void UpdateComponent() override;

    bool IsPerkEquipped() const override { return true; }
    bool IsPerkReady() const override { return energyCurrent >= RequiredEnergy(); }
    float NormalisedPerkCharge() const override;
    void UI_TriggerClicked() override;

private:
    float RequiredEnergy() const;
    Task<> BossUsePerk();

    double energyCurrent = 0; // seconds since he threw the last one
    std::string explosivePfx;
};
