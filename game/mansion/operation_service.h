#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/services/service_kinds.h"
#include "game/mansion/mansion_operation.h"
#include "game/records/mansion_records.h"
#include "game/ui/texts/loc_struct.h"

#include <glm/vec2.hpp>
#include <optional>

ENUM(OperationState, Locked, Unlocked, InProgress, Completed);

// Somebody or something that fits a place of a quest.
struct OperationCandidate
{
    CardRef card; // a capo, a weapon or a perk
    int level = 1;
    std::optional<int> outOn; // the operation that has it now
    bool isBusy = false;      // out, or in jail
};

// What became of a quest, for the reports.
struct OperationEvent
{
    MEMBER_ENUM(Action, Initialised, Started, Completed, Claimed);
    Action ActionType = Action::Initialised;
    int OperationNumber = 1;
    int QuestNumber = 1;
    int RepeatingQuestNumber = 0;
    std::vector<OperationRequirement> Requirements;
    BundleRevealData Reward;
};

// The mansion's operations: people, weapons and perks go on quests, which take their time and pay when they are back.
// Whoever is out works and fights on meanwhile. Operations and quests go by their index; how far each has come stands
// in the save (mansionOperationProgress).
// Who can go is found in operation_staff.cpp.
class OperationService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<OperationService>& c);

    using Staff = std::vector<CardRef>; // by place

    const std::vector<MansionOperation>& Operations() const { return settings->mansionOperations; }
    OperationState GetState(int operation) const;
    int CountIn(OperationState state) const;

    // The quest to be done now
    const MansionOperationQuest& GetQuest(int operation) const;
    int GetQuestNumber(int operation) const;     // from 1; that of the last main quest once all are done
    std::string WhichQuest(int operation) const; // "2/3"; nothing for those that repeat
    bool IsRepeating(int operation) const;
    BundleRevealData GetReward(int operation) const;
    std::vector<RewardObject> GetPromise(int operation) const; // as screens show it
    double GetMinutesLeft(int operation) const;
    LocStruct WhenIsBack(int operation) const; // "Back in 30 min"
    int GetSkipCost(int operation) const;      // gold

    // Whoever and whatever the player has for it, the best that are free first. Those whose level is too low are there.
    std::vector<OperationCandidate> GetCandidates(const OperationRequirement& place) const;
    Staff FindStaff(int operation) const; // the best that are free; none when somebody or something is missing
    Staff GetStaff(int operation) const;  // of the running quest; null for whatever is gone

    // What the player does
    void Launch(int operation, const Staff& staff);
    bool Skip(int operation); // false when he can't pay; the first one of the lesson is free
    // What they have brought flies to its counter from the place, in pixels, if there is one.
    std::vector<RewardObject> Claim(int operation, std::optional<glm::vec2> from = {});

    // For a commercial
    double GetAdSkipMinutes() const;
    void SkipByAd(int operation);

    void QueryOperationProgress(); // once a frame in the mansion: tells of one quest that has ended

    void InitEssentials() override;
    void InitFinal() override;

private:
    struct Place // in its list. Behind the end, when the tables have lost it
    {
        const std::vector<MansionOperationQuest>& quests;
        int index;
    };
    Place FindQuest(int operation) const;

    static MansionOperationData& Record(int operation);
    static MansionOperationQuestProgress& Progress(int operation);
    void FitRecords();                   // to the tables
    bool FitRecord(int operation);       // false when nothing new was drawn
    bool DrawWhatRepeats(int operation); // false when all of it was drawn before
    int DrawRepeatingQuest(int operation) const;
    BundleRevealData GetRepeatingReward(int operation) const;
    bool IsPromised(const std::string& characterId) const; // for a main quest that he can do in the cities so far
    OperationEvent Report(int operation, OperationEvent::Action action) const;

    Ref<MansionOperationSettings> settings;
};
