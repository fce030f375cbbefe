#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/loc_id.h"
#include "game/shootout/shootout_data.h"
#include "game/ui/texts/loc_struct.h"

// The numbers are rows of "DebtCollector_Master". The last one has no end.
ENUM(DebtCollectorStage, Alleyway, Restaurant, Warehouse, AlleywayV2, Casino, Backstreets, VegasStrip, BackstreetsV2,
     Repeating);

// A stretch of the ladder, which belongs to one debtor.
struct DebtCollectorStageData
{
    std::string Id;      // the table of its fights
    std::string VideoId; // a template: his room with him in it
    LocID debtorName;
    LocID bookEntry; // what the book of debts says of him
    std::vector<ShootoutData> ShootoutOrder;

    std::vector<const ShootoutData*> UniqueShootouts(DebtCollectionType type) const;
};

// Where the roses grow that settled debts bring: the mansion knows.
class IRoseGarden : public ActiveInterface<IRoseGarden>
{
public:
    virtual LocStruct WhenGardenIsFull() const = 0;
};

// The ladder of debts. The player stands at one of them, DebtCollectorIndex of his save, which only a won fight and a
// run of instant fights move on. First come the stages, each with a fixed list of fights; then those of the last stage
// take turns for ever.
class DebtCollectorService : public Object, public IServiceStandard, public IDebtLadder
{
public:
    static void Describe(Class<DebtCollectorService>& c);

    struct Place
    {
        DebtCollectorStage stage{};
        int shootoutIndex = 0; // in the stage
    };
    Place GetStageData(int ladderIndex) const;
    int GetStageStartIndex(DebtCollectorStage stage) const;
    // How many debts its row shows: the last stage shows as many as the one before.
    int CountOf(DebtCollectorStage stage) const;
    const DebtCollectorStageData& StageOf(int ladderIndex) const { return Stage(GetStageData(ladderIndex).stage); }
    std::string NameOf(int ladderIndex) const; // "1 - 5"; the last stage goes on counting where the one before ends

    // The fight for this debt, the same for everybody who asks. Its place in the stage makes the rivals' guns stronger.
    ShootoutData GetShootout(int ladderIndex) const override;
    LocID DebtorOf(int ladderIndex) const override { return StageOf(ladderIndex).debtorName; }

    void MovePlayerTo(int ladderIndex); // for developers: this debt is next

    // Decides so many fights from the player's debt on by power alone, up to the first defeat. Counts and pays nothing.
    int RunInstantFight(int shootoutsToFight) const;

    // Again when other tables have arrived. What can't be read whole leaves everything as it was, and the log says why.
    void LoadAllDebtCollectorCSVs();

    void InitEssentials() override;
    void InitFinal() override {}

private:
    const DebtCollectorStageData& Stage(DebtCollectorStage stage) const; // an empty one when there is none
    const ShootoutData* FindRepeating(int shootoutIndex) const;

    std::vector<DebtCollectorStageData> stages; // by number
    std::array<int, 2> bossPattern{};           // every so-manyth of the last stage is a Thug, or else a Hard_Thug
};
