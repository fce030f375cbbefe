#include "game/records/mission_progress.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

#include <algorithm>
#include <typeindex>

DESCRIBE(CoinCollectProgress)
{
    c.Field("CurrencyCollected", &CoinCollectProgress::CurrencyCollected);
    c.Field("TotalCurrencyRequired", &CoinCollectProgress::TotalCurrencyRequired);
}

DESCRIBE(CoinSpendProgress)
{
    c.Field("CurrencySpent", &CoinSpendProgress::CurrencySpent);
    c.Field("TotalCurrencyRequired", &CoinSpendProgress::TotalCurrencyRequired);
}

DESCRIBE(ShootoutWinProgress)
{
    c.Field("winsAccumulated", &ShootoutWinProgress::winsAccumulated);
}

DESCRIBE(CapoHireProgress)
{
    c.Field("caposAccumulated", &CapoHireProgress::caposAccumulated);
}

DESCRIBE(BriefcaseOpenProgress)
{
    c.Field("briefcasesAccumulated", &BriefcaseOpenProgress::briefcasesAccumulated);
}

DESCRIBE(BuildingCoinCollectFromProgress)
{
    c.Field("incomeCollected", &BuildingCoinCollectFromProgress::incomeCollected);
}

DESCRIBE(CollectMansionXPProgress)
{
    c.Field("collectedXp", &CollectMansionXPProgress::collectedXp);
}

DESCRIBE(EquipCapoPerksProgress)
{
    c.Field("equipped", &EquipCapoPerksProgress::equipped);
}

DESCRIBE(EquipCapoWeaponsProgress)
{
    c.Field("equipped", &EquipCapoWeaponsProgress::equipped);
}

// A kind of progress, and the condition that its tag names.
struct ProgressKind
{
    std::string_view condition;
    std::type_index type;
    std::shared_ptr<MissionProgress> (*read)(const Json& json, ValueReader& reader);
    Json (*write)(const MissionProgress& progress);
};

template <class T>
static ProgressKind Kind(std::string_view condition)
{
    return {condition, typeid(T),
            [](const Json& json, ValueReader& reader) -> std::shared_ptr<MissionProgress>
            {
                auto progress = std::make_shared<T>();
                FromJson(*progress, json, reader);
                return progress;
            },
            [](const MissionProgress& progress) { return ToJson(static_cast<const T&>(progress)); }};
}

// The only kinds that a save can name.
static const std::vector<ProgressKind>& Kinds()
{
    static const std::vector<ProgressKind> kinds = {
        Kind<CoinCollectProgress>("CoinCollect"),
        Kind<CoinSpendProgress>("CoinSpend"),
        Kind<ShootoutWinProgress>("ShootoutWin"),
        Kind<CapoHireProgress>("CapoHire"),
        Kind<BriefcaseOpenProgress>("BriefcaseOpen"),
        Kind<BuildingCoinCollectFromProgress>("BuildingCoinCollectFrom"),
        Kind<CollectMansionXPProgress>("CollectMansionXP"),
        Kind<EquipCapoPerksProgress>("EquipCapoPerks"),
        Kind<EquipCapoWeaponsProgress>("EquipCapoWeapons"),
    };
    return kinds;
}

// "CoinCollect" of "Missions.CoinCollect+Data, Dunmarrow.PlayMode". Older builds had their classes elsewhere.
static std::string_view ConditionOf(std::string_view tag)
{
    tag = tag.substr(0, tag.find("+Data"));
    return tag.substr(tag.find_last_of(".+") + 1);
}

using ProgressPointer = std::shared_ptr<MissionProgress>;

std::string ValueTypeFor<ProgressPointer>::Name() const
{
    return "the progress of a mission";
}

Json ValueTypeFor<ProgressPointer>::Write(const void* value) const
{
    auto& progress = *static_cast<const ProgressPointer*>(value);
    if (!progress)
        return Json::NewObject();
    const MissionProgress& record = *progress;
    auto kind = std::ranges::find(Kinds(), std::type_index(typeid(record)), &ProgressKind::type);
    if (kind == Kinds().end())
    {
        Log::Error(Format("The progress of a mission is lost: {0} is missing from its kinds", typeid(record).name()));
        return Json::NewObject();
    }
    Json json = kind->write(*progress);
    json.All().emplace(json.All().begin(), "$type", Format("Missions.{0}+Data, Dunmarrow.PlayMode", kind->condition));
    return json;
}

void ValueTypeFor<ProgressPointer>::Read(void* value, const Json& json, ValueReader& reader) const
{
    auto& progress = *static_cast<ProgressPointer*>(value);
    progress = nullptr;
    const Json* tag = json.Find("$type");
    std::string_view condition = tag ? ConditionOf(tag->AsText()) : "";
    if (!tag || condition.starts_with("StaticConditionBase")) // older builds write one for those that count nothing
        return;
    auto kind = std::ranges::find(Kinds(), condition, &ProgressKind::condition);
    if (kind == Kinds().end())
        return reader.Problem(*tag, Format("'{0}' is no known progress of a mission", tag->AsText()));
    Json members = json;
    members.Remove("$type");
    progress = kind->read(members, reader);
}

void ValueTypeFor<ProgressPointer>::Copy(void* to, const void* from, const ObjectCopies&) const
{
    *static_cast<ProgressPointer*>(to) = *static_cast<const ProgressPointer*>(from);
}
