/*
 * Writes and reads the progress of a mission through a pointer to its base. WriteValue looks up
 * the object's own type in Kinds, lets that entry write the members and puts a "$type" tag in
 * front; ReadValue cuts the condition out of the tag, finds the entry by it and makes the object.
 * Both directions share the one table, so a new kind needs a DESCRIBE and a line in Kinds. The
 * conditions there stand in saves: whoever changes one cuts off the progress that was saved under
 * it.
 */
#include "game/records/mission_progress.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

#include <algorithm>
#include <typeindex>

DESCRIBE(CoinCollectProgress)
{
    // The members' names are the keys in the save, so renaming one changes what is looked for in
    // old saves.
    FIELDS(CurrencyCollected, TotalCurrencyRequired);
}

DESCRIBE(CoinSpendProgress)
{
    FIELDS(CurrencySpent, TotalCurrencyRequired);
}

DESCRIBE(ShootoutWinProgress)
{
    FIELDS(winsAccumulated);
}

DESCRIBE(CapoHireProgress)
{
    FIELDS(caposAccumulated);
}

DESCRIBE(BriefcaseOpenProgress)
{
    FIELDS(briefcasesAccumulated);
}

DESCRIBE(BuildingCoinCollectFromProgress)
{
    FIELDS(incomeCollected);
}

DESCRIBE(CollectMansionXPProgress)
{
    FIELDS(collectedXp);
}

DESCRIBE(EquipCapoPerksProgress)
{
    FIELDS(equipped);
}

DESCRIBE(EquipCapoWeaponsProgress)
{
    FIELDS(equipped);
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
    // The lambdas capture nothing, so they convert to plain function pointers. The cast in the
    // second holds because WriteValue picks the entry by the object's exact type.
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
    // The cut at "+Data" comes first, or the last dot would be the one in "Dunmarrow.PlayMode".
    // Where neither '.' nor '+' is left, npos + 1 is 0 and the text stays whole.
    tag = tag.substr(0, tag.find("+Data"));
    return tag.substr(tag.find_last_of(".+") + 1);
}

class TaggedProgress final : public PlainType<std::shared_ptr<MissionProgress>>
{
public:
    std::string Name() const override { return "the progress of a mission"; }

    Json WriteValue(const std::shared_ptr<MissionProgress>& value) const override
    {
        if (!value)
            return Json::NewObject();
        const MissionProgress& progress = *value;
        // typeid gives the type of the object and not of the base, since MissionProgress has a
        // virtual destructor. The match is exact: a class derived from a listed kind would not be
        // found.
        auto kind = std::ranges::find(Kinds(), std::type_index(typeid(progress)), &ProgressKind::type);
        if (kind == Kinds().end())
        {
            Log::Error(Format("The progress of a mission is lost: its kinds lack {0}", typeid(progress).name()));
            // The same as for no progress, so the mission reads back without any.
            return Json::NewObject();
        }
        Json json = kind->write(progress);
        std::string tag = Format("Missions.{0}+Data, Dunmarrow.PlayMode", kind->condition);
        json.All().emplace(json.All().begin(), "$type", tag);
        return json;
    }

    bool ReadValue(std::shared_ptr<MissionProgress>& value, const Json& json, ValueReader& reader) const override
    {
        // Cleared first, so that no earlier progress survives a tag that is empty or unknown.
        value = nullptr;
        const std::string& tag = json["$type"].AsText();
        std::string_view condition = ConditionOf(tag);
        // Older builds write a record without members for conditions that count nothing.
        if (tag.empty() || condition.starts_with("StaticConditionBase"))
            return true;
        // An unknown condition is reported to the reader and leaves value null, but the result is
        // still true.
        auto kind = std::ranges::find(Kinds(), condition, &ProgressKind::condition);
        if (kind != Kinds().end())
            value = kind->read(json, reader);
        else
            reader.Problem(json, Format("'{0}' is no known progress of a mission", tag));
        return true;
    }
};

const ValueType& TaggedMissionProgress()
{
    static const TaggedProgress type;
    return type;
}
