#pragma once

#include "engine/scene/component.h"
#include "game/city/city_missions.h"
#include "game/framework/services/service_kinds.h"
#include "game/missions/mission_tables.h"
#include "game/records/card_events.h"
#include "game/records/city_data.h"
#include "game/records/shootout_result.h"

#include <glm/vec2.hpp>
#include <optional>

// The missions of the city that the player is in. Each of its cards shows one at a time, and goes on with the next once
// its reward is claimed. Which of them run, how far they are and which are done stands in the save alone.
class MissionService : public Component, public IServiceStandard, public ICityMissions
{
public:
    static void Describe(Class<MissionService>& c);

    // Those that run
    int MaxConcurrentMissionCount() const { return int(cards.size()); }
    MissionRef GetActiveMissionForPool(int pool) const; // null when the card has nothing left
    std::vector<MissionRef> GetActiveMissions() const;
    bool IsMissionActive(const Mission& mission) const;
    bool AreRequirementsMet(const Mission& mission) const; // its reward waits
    Mission::Progress GetProgress(const Mission& mission) const;

    // Grants the reward, and puts the next mission in its place. False when it isn't waiting: it was claimed a moment
    // ago, for instance. One that can't be granted stays, and the log names it.
    // The reward flies to its counter from the place, in pixels, if there is one.
    bool ClaimMission(const Mission& mission, std::optional<glm::vec2> from = {});

    // The whole city
    int CompleteMissionCount() const; // of those that the tables know
    int TotalMissions() const { return int(city.missions.size()); }
    Tally GetTally() const override;
    bool HasCompletedRequiredMissions() const override { return CompleteMissionCount() >= city.required; }
    bool HasCompletedMission(const std::string& id) const override; // all of a city that was left are done
    bool IsUpgradeMissionMet() const override;
    BundleRevealData PaidInLastCity() const override;
    // Whether it is so now, whatever a running mission has counted. Of any city, for lessons.
    bool IsMissionConditionMet(const std::string& id) const;

    // For developers
    void DEBUG_CompleteAllMissions(bool areMet) { areAllMet = areMet; } // whatever they ask for, from now on
    bool AreAllMet() const { return areAllMet; }
    void DEBUG_ClaimAllMissions(); // of this city, one after the other
    void DEBUG_RestartMissions();  // of this city

    void InitEssentials() override;
    void InitFinal() override;

protected:
    void OnUpdate() override;

private:
    struct Card
    {
        MissionRef mission;
        double shown = 0; // how far it was in the last frame
    };

    void LoadCityMissions();
    void RefillActiveMissions();
    MissionRef FindNext(int pool) const; // null when the card has nothing left
    void Start(Card& card, const MissionRef& mission);
    void Watch(Card& card);
    bool Pay(Card& card, std::optional<glm::vec2> from = {});
    void PayAllThatIsMet();
    void Count(Mission::Deed deed, double amount, CurrencyTypes currency = CurrencyTypes::Soft, int buildingGuid = 0);
    void Report(const Mission& mission, std::string status);
    bool IsPromised(const std::string& characterId) const; // by a mission that is left, or by the whole city

    void OnCurrencyAdded(CurrencyTypes type, double amount) { Count(Mission::Deed::CurrencyAdded, amount, type); }
    void OnCurrencyRemoved(CurrencyTypes type, double amount) { Count(Mission::Deed::CurrencyRemoved, amount, type); }
    void OnShootoutResult(const ShootoutResultEvent& fight);
    void OnBriefcaseOpen(const BriefcaseOpenEvent& opened);

    CityMissions city;
    int cityIndex = -1; // whose missions these are; -1: nobody is logged in
    std::vector<Card> cards;
    bool areAllMet = false;
};
