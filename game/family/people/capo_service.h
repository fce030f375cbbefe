#pragma once

#include "engine/core/signal.h"
#include "game/family/people/capo_settings.h"
#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/quillton_behaviour.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/capo_events.h"
#include "game/ui/panels/panel_id.h"

struct BuildingMetadata;

// The people who walk about in the mansion. Its scene fills this in while it is shown.
class IMansionCapoActorManager : public ActiveInterface<IMansionCapoActorManager>
{
public:
    virtual void AddActorIfDoesntExist(Capo& capo) = 0;
    virtual void SetActorAsHired(Capo& capo) = 0;
    virtual void RemoveActor(Capo& capo) = 0;
};

// The player's people. They stand in the save; this makes, hires, heals and finds them.
class CapoService : public QuilltonBehaviour, public IServiceStandard
{
public:
    static void Describe(Class<CapoService>& c);

    using CapoRef = std::shared_ptr<Capo>;
    static std::vector<CapoRef>& HiredCapos();
    static std::vector<CapoRef>& UnhiredCapos();
    static int NumHiredCapos() { return int(HiredCapos().size()); }
    static bool HasFreeCapo(Capo::Stats unitClass);
    // He shows the player around.
    static bool IsTino(const Capo& capo) { return capo.characterDataId == "CapoData_001"; }
    const CapoSettings& Settings() const { return *settings; }

    // Makes somebody new, who isn't in any list yet. Without an id he is one whom the player doesn't have.
    CapoRef MakeCapo(Rarity rarity, int level = 1, const std::string& characterDataId = {});
    void HireCapo(const CapoRef& capo, bool saveCoreData = true);
    void MakeCandidate(Capo& capo); // he waits for the player, for a while
    // A level 1 capo who looks like this character.
    CapoRef GenerateCapoFromId(const std::string& characterId, bool hired, bool markIdAsUsed);
    void RevealCapo(const CapoRef& capo);
    void ClearAssignedCapos(); // from their patrols
    // The corrupt politician makes one class stronger for four hours, from this rarity on.
    static void ApplyPoliticianModifier(Rarity minRarity, Capo::Stats targetStats, float percentIncrease);

    // Those whom the player has (capo_queries.cpp); null when there is none
    CapoRef GetHiredCapo(int instanceGUID) const;
    CapoRef GetUnhiredCapo(int instanceGUID) const;
    CapoRef TryGetCapoData(std::string_view name) const; // hired ones first
    CapoRef GetCapoOfCharacter(std::string_view characterId) const;
    CapoRef GetCapoThatOwnsWeapon(std::string_view weaponName) const;
    CapoRef GetCapoThatOwnsPerk(PerkId perk) const;
    CapoRef GetCapoThatOwnsGear(std::string_view gearId) const;
    CapoRef GetCapoThatOwnsGift(std::string_view giftId) const;
    std::optional<DunmarrowCharacterData> GetCapoForNarrative() const;         // who speaks for the family
    std::array<CapoRef, 4> GetCaposAssignedToRoom(MansionRoomType room) const; // by slot

    // Who works at a business, by its id, and how many levels they have together. With enough it runs by itself.
    static std::vector<CapoRef> GetCaposAt(int buildingGUID);
    static int GetLevelsAt(int buildingGUID);
    static bool RunsByItself(const BuildingMetadata& building);

    struct CraftingInfo
    {
        bool canCraft = false;
        int cost = -1; // -1: he is hired, or nobody, or there is no card of him
    };
    CraftingInfo CanCraftCapo(const std::string& characterId) const;

    struct RankUpInfo
    {
        int cardsOwned = 0;
        int tokensOwned = 0;
        int cardCost = 0;
        int tokenCost = 0;
    };
    std::optional<RankUpInfo> GetRankUpInfo(const std::string& characterId) const; // none when he isn't hired

    // (capo_equipment.cpp) Whoever carries the item has it at the level that the player owns.
    void RefreshCapoWeaponLevel(const std::string& weaponName);
    void RefreshCapoPerkLevel(PerkId perk);

    // (capo_reveal.cpp) His dossier, for screens of other rooms. The player can leaf through the others.
    static void ShowDetails(PanelID dossier, const CapoRef& capo, std::vector<CapoRef> others = {});
    // Whoever joins without a reveal of his own waits until the player has nothing else before him.
    static void Introduce(const Capo& capo);
    void IntroduceNextCapo(); // at once

    // At the door (capo_arrivals.cpp) somebody waits now and then from the mansion's city on. Times are ticks.
    CapoRef GetNewUnhiredCapo(); // null when everybody is in the family
    void SpawnUnhiredCapo();
    void DespawnUnhiredCapo(size_t index);
    int GetHireCost(const Capo& capo) const; // gold
    bool HireForGold(const CapoRef& capo);   // false when he can't pay, or has hired him before
    void SpawnInitialCapos();
    void ResetCapoArrivalTimers();
    void CheckForNewCapoArrival(std::int64_t now); // once for each interval since the last look
    void CheckForCaposLeaving(std::int64_t now);

    // Jail (capo_arrests.cpp): from the second city on, a lost fight for a block brings the weakest of the team there
    // who has no business, as long as nobody else has time to serve there. He sits until he is picked up, once his time
    // is over or paid for.
    void ArrestAfterFight(const std::vector<int>& team); // by their ids
    static std::int64_t TicksInJail(const Capo& capo);   // that he has left
    static bool CanBePickedUp(const Capo& capo);         // he has served them, or somebody has paid
    static double GetBailCost(const Capo& capo);         // cash; 0 once he may go
    bool PayBail(Capo& capo);
    void PickUp(const CapoRef& capo); // from jail or hospital

    // Wounds (capo_health.cpp) are healed at once for gold, the first bad ones for nothing.
    double GetHealCost(const std::vector<CapoRef>& capos) const;           // 0 when they are well
    bool Heal(const std::vector<CapoRef>& capos, const std::string& what); // false when he can't pay, or needn't

    // Hospital
    Signal<const CapoRef&> onCapoReleased_Hospital; // and from jail
    void ReleaseCapoFromHospital(int instanceGUID); // throws when nobody has the id
    bool IsCapoFreeInHospital(const Capo& capo) const;

    void RefreshActors(); // in the mansion

    void InitEssentials() override;
    void InitFinal() override;
    void UpdateScript() override;

    std::vector<CapoRef> unrevealedCapos; // candidates whom the player hasn't seen

private:
    void OnUserLoggedIn();
    void OnUserLoggingOut();
    void CheckForCapoHospitalTime(std::int64_t now);
    void ReleaseCapoFromHospital(const CapoRef& capo);
    void SetFreeHospitalCapos();
    void WatchTheDoor(std::int64_t now);
    static bool IsAnyoneNew();          // or anything
    static CapoRef GetUntoldPrisoner(); // the player hasn't heard of his arrest, or that he may go
    void TellOfPrisoner();

    Ref<CapoSettings> settings;
    bool initialised = false;                   // from login to logout
    std::vector<CapoRef> freeHospitalFtueCapos; // whom the tutorial heals
};
