#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"
#include "engine/loop/task.h"
#include "game/debts/debt_collector_service.h"
#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/quillton_behaviour.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/loc_id.h"
#include "game/records/mansion_records.h"
#include "game/state/mansion_settings.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <glm/vec2.hpp>
#include <optional>

struct ShootoutResult;

ENUM(MansionRoomState, Locked, // until the player reaches its city
     Unlockable,               // by a tap
     Unlocked);

// The house while it is loaded. Its scene fills this in.
class IMansionScene : public ActiveInterface<IMansionScene>
{
public:
    virtual void UpdateScene() = 0;
    virtual void ApplyShootoutResults(const ShootoutResult& result) = 0; // of a debt
    virtual void SelectRoom(MansionRoomType room) = 0;                   // as if he had tapped it
    virtual bool ClearSelection() = 0;                                   // false when none was selected
    virtual void SetCameraInputsActive(bool active) = 0;
    virtual Task<> RefreshSingleRoom(MansionRoomType room) = 0;
    virtual Task<> UpgradeFlow(MansionRoomType room, bool isFirstPurchase) = 0; // shows the level that it has gained
};

// The rules of the mansion's rooms: when they open, what they make day and night, and what better furniture costs.
// Rooms stand in the save (mansionRooms), and their settings in MansionSettings. Each change is saved before anybody
// hears of it.
class MansionService : public QuilltonBehaviour, public IServiceStandard, public ICameraInput, public IRoseGarden
{
public:
    static void Describe(Class<MansionService>& c);

    using Room = MansionRoomSettings; // ask for it at each use: settings may be replaced at a login

    const MansionSettings& Settings() const { return *mansionSettings; }
    const Room* FindRoomById(MansionRoomType type) const { return mansionSettings->FindRoom(type); }
    static LocID GetRoomName(MansionRoomType type);
    static const MansionRoomData* GetRoomData(MansionRoomType type); // null when he doesn't have it

    // Which rooms are open
    static MansionRoomState GetRoomUnlockedState(const Room& room);
    bool IsRoomUnlocked(MansionRoomType type) const;      // he has it, whatever his city
    bool IsRoomReadyToUnlock(MansionRoomType type) const; // he has the one before it
    bool IsNextRoomToUnlock(MansionRoomType type) const;
    bool IsRoomAwaitingFirstCollection(MansionRoomType type) const;
    int GetArtStateIndex(const Room& room) const;            // for MansionRoomSettings::GetArtAddress
    bool IsAtVisualUpgradeMilestone(const Room& room) const; // its last level made it look richer
    void UnlockRoom(const Room& room);                       // one that is Unlockable

    // What they make. A room goes on until it is full, also while the game is closed.
    double GetCurrencyPerMinuteForRoom(const Room& room) const;
    double GetNextCurrencyPerMinuteForRoom(const Room& room) const; // with its next level
    double GetMaxGenerationTimeMins(const Room& room) const;
    double GetRoomTimeSinceCurrencyClaimMins(const Room& room) const;
    double GetRoomCurrentCurrency(const Room& room) const; // what waits there
    bool HasSomethingToCollect(const Room& room) const;    // for a tap on its bubble
    double GetRoomMaxCurrency(const Room& room) const;
    float GetRoomCurrencyNormalisedProgress(const Room& room) const; // 1 is full
    LocStruct WhenIsFull(const Room& room) const;                    // "Full in 30 min"
    LocStruct WhenGardenIsFull() const override;
    void CollectRoomCurrency(const Room& room, std::optional<glm::vec2> from = {}); // flies from this pixel

    // What a visit is worth now, for the HUD: rooms to open, rooms that are full, somebody who is back.
    int CountWaiting() const;

    // Furniture. Each level costs silver coins and takes its time, which gold saves.
    int GetRoomLevel(const Room& room) const;                   // where it has a list of levels, its place there
    int GetMaxLevelForRoom(const Room& room) const;             // 0 where there are none
    int GetNextLevelRequirementForRoom(const Room& room) const; // a level, or a city's number
    double GetUpgradeCost(const Room& room) const;
    double GetUpgradeTimeMinutes(const Room& room) const;
    int GetUpgradeSkipCost(const Room& room) const;
    double GetUpgradeMinutesLeft(const Room& room) const;
    bool CanUpgrade(const Room& room) const;           // whoever has the money
    bool StartUpgrade(const Room& room);               // false when he hasn't
    bool SkipUpgrade(const Room& room);                // false when he can't pay, or nobody works
    void CompleteUpgrade(const Room& room);            // it has one level more
    void CompleteUpgrade(const Room& room, int level); // or this one

    // Four people hold a meeting in a room.
    using Attendees = std::array<std::shared_ptr<Capo>, 4>;
    bool StartMeeting(const Room& room, const Attendees& capos, double cost); // false when somebody or money is missing

    // Experience (mansion_levels.cpp). Nothing awards it yet.
    static int CurrentXp();
    float CurrentProgress() const { return GetLevelProgressFromXp(CurrentXp()); }
    float GetLevelProgressFromXp(double xp) const; // levels, and the part of the next one
    void AwardXp(int xp);
    bool IsRewardReadyForClaim() const;
    static bool IsLevelRewardClaimed(int levelIndex);
    static void LevelRewardClaimed(int levelIndex); // in their order, else it throws
    int GetMansionPerkUnlockLevel(PerkId perk) const;
    Signal<int> OnXpChanged; // with what was awarded

    // The screen that a tap on the room opens. Most have none.
    static PanelID GetPanelOfRoom(const Room& room);
    void ShowPanelOfRoom(const Room& room) const;

    // The house
    static bool SceneActive() { return IMansionScene::Active; }
    void UpdateScene(); // once a frame while the player is there: only then work in a room ends
    void ClearCameraFocus();
    void SetCameraInputsActive(bool active) override;

    void InitEssentials() override;
    void InitFinal() override {}
    void UpdateScript() override;

private:
    void OnUserLoggedIn();

    Ref<MansionSettings> mansionSettings;
};
