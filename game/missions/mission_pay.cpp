/*
 * Reads what a mission pays from its cell, and turns it into a bundle that can be shown, reported
 * or paid. Read checks the cell against the type, which must be set before; Reward builds the
 * bundle, and Visual, Icon, Description and Grant start from that. Cash and roses are kept in
 * minutes and become an amount each time somebody asks, but the money in a fixed case is a plain
 * amount. Names of people and guns aren't checked on reading, so Grant does it before it pays.
 */
#include "engine/core/errors.h"
#include "engine/core/number_text.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/missions/mission.h"
#include "game/records/global_state.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/hud.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>
#include <cmath>
#include <map>

// Read calls this for the check alone and drops the result; Reward uses the member.
template <NamedEnum T>
static T ItemOf(const MissionPay& pay)
{
    if (auto member = EnumFromText<T>(pay.item))
        return *member;
    throw ArgumentError(Format("nobody knows '{0}'", pay.item));
}

// Cards may be of anything of a rarity.
static bool IsAnyOfRarity(const MissionPay& pay)
{
    // Leans on the order of MissionReward: CapoCard and all behind it are cards. Tokens come
    // before it, so they don't count here although their item is a rarity.
    return pay.type >= MissionReward::CapoCard && EnumFromText<Rarity>(pay.item);
}

// Also the list of what may be paid: Read refuses a currency without an entry, and ReadContents
// tells money from cards by it.
static const std::map<std::string_view, std::string_view> moneyInReports = {
    {"Soft", "cash"},         {"Hard", "gold"},
    {"Capo", "capoCurrency"}, {"Weapon", "weaponCurrency"},
    {"Perk", "perkCurrency"}, {"Mansion", "mansionCurrency"}};

// "[Soft|500]/[CapoData_003|20]": money, and cards of people, guns and perks.
static std::vector<MissionPay> ReadContents(std::string_view cell)
{
    std::vector<MissionPay> contents;
    for (const std::vector<std::string>& group : CSVLoader::SplitCSVByGroups(cell))
    {
        const std::string name(Trim(group.front()));
        MissionPay& pay = contents.emplace_back();
        // The cell of a case names no types, so the name decides, and the order matters: perks are
        // what is left over. An unknown name therefore ends as a perk card, and Read then throws
        // for it.
        pay.type = moneyInReports.contains(name)     ? MissionReward::Currency
                   : name.starts_with("CapoData_")   ? MissionReward::CapoCard
                   : WeaponService::TryGetByID(name) ? MissionReward::WeaponCard
                                                     : MissionReward::PerkCard;
        // Put back into the form of a single reward, so the contents go through the same checks as
        // any other.
        pay.Read(Format("[{0}|{1}]", name, group.back()));
    }
    return contents;
}

void MissionPay::Read(std::string_view cell)
{
    // The cell lists the contents here, so item and quantity are set by hand: one case of the type
    // Gold, which Reward needs for its look-up.
    if (type == MissionReward::FixedBriefcase)
    {
        contents = ReadContents(cell);
        item = "Gold";
        quantity = 1;
        return;
    }
    const std::vector<std::string> values = CSVLoader::SplitCSVByGroups(cell).front();
    // Exactly a name and an amount above zero. Further groups of the cell are ignored.
    if (values.size() != 2 || !TryParseInvariantCulture::Double(values[1], quantity) || !(quantity > 0))
        throw ArgumentError(Format("'{0}' is no reward", cell));
    item = Trim(values[0]);
    switch (type)
    {
    case MissionReward::Currency:
        if (!moneyInReports.contains(item))
            throw ArgumentError(Format("nobody is paid in '{0}'", item));
        break;
    case MissionReward::Briefcase:
        ItemOf<EBriefcaseType>(*this);
        break;
    case MissionReward::CapoToken:
        ItemOf<Rarity>(*this);
        break;
    // Either a rarity, for any perk of it, or one perk by its name.
    case MissionReward::PerkCard:
        if (!IsAnyOfRarity(*this))
            ItemOf<PerkId>(*this);
        break;
    default: // people and guns are looked for when it is paid
        break;
    }
}

// Money

// Cash and roses are told in minutes: of what the city earns by now, and of debts.
static double AmountOfMoney(const MissionPay& pay)
{
    // 30 minutes at 200 a minute pay 6000. Cash is rounded to a whole number; roses are passed on
    // as they come out.
    if (pay.item == "Soft")
        return std::nearbyint(CityIncome::CurrencyPerMinute_NonZero * pay.quantity);
    if (pay.item == "Capo")
        return Service::Get<RewardService>().GetShootoutRewards_Roses_DC() * pay.quantity;
    return pay.quantity;
}

// Of one thing, or of any of a rarity: then of one that he lacks.
template <class Reward, class Key>
static std::vector<Reward> CardsOf(const MissionPay& pay, Key Reward::*key, const Key& id)
{
    // The key is a pointer to the member that holds the id, so one function serves people, guns
    // and perks. The quantity loses its fraction. When the item names one thing, the rarity is
    // left at Common.
    Reward cards;
    cards.quantity = int(pay.quantity);
    cards.isRandom = cards.isNew = IsAnyOfRarity(pay);
    cards.rarity = EnumFromText<Rarity>(pay.item).value_or(Rarity::Common);
    cards.*key = id;
    return {cards};
}

static BundleRevealData ContentOf(const MissionPay& fixedCase)
{
    BundleRevealData content;
    // Money goes past AmountOfMoney on purpose of the cell's meaning: "[Soft|500]" in a case is
    // 500 cash, not 500 minutes of it.
    for (const MissionPay& part : fixedCase.contents)
        RewardBundles::Merge(content, part.type == MissionReward::Currency
                                          ? RewardBundles::Money(ItemOf<CurrencyTypes>(part), part.quantity)
                                          : part.Reward());
    return content;
}

// Built anew on each call and not kept, so the cash follows the income: two calls at different
// times may give different amounts.
BundleRevealData MissionPay::Reward() const
{
    BundleRevealData reward;
    switch (type)
    {
    case MissionReward::Currency:
        return RewardBundles::Money(ItemOf<CurrencyTypes>(*this), AmountOfMoney(*this));
    case MissionReward::Briefcase:
        return RewardBundles::Cases(ItemOf<EBriefcaseType>(*this), int(quantity));
    case MissionReward::FixedBriefcase:
        return RewardBundles::FixedCase(ItemOf<EBriefcaseType>(*this), ContentOf(*this));
    case MissionReward::CapoToken:
        reward.capoTokens[ItemOf<Rarity>(*this)] = int(quantity);
        break;
    case MissionReward::CapoCard:
        reward.capoCards = CardsOf(*this, &CapoCardReward::capoId, item);
        break;
    case MissionReward::WeaponCard:
    {
        // There is no weapon for a rarity or an unknown name; the item itself then stands in as
        // the id.
        const WeaponService::ItemRef weapon = WeaponService::TryGetByID(item);
        reward.weaponCards = CardsOf(*this, &WeaponCardReward::weaponId, weapon ? weapon->Key() : item);
        break;
    }
    case MissionReward::PerkCard:
        reward.perkCards = CardsOf(*this, &PerkCardReward::id, EnumFromText<PerkId>(item).value_or(PerkId::None));
        break;
    }
    return reward;
}

RewardObject MissionPay::Visual() const
{
    // The first promised thing stands for the whole reward. When nothing is promised, the card is
    // null, which Grant takes as the sign of an unknown item.
    const std::vector<RewardObject> promise = RewardService::Promise(Reward());
    return promise.empty() ? RewardObject{nullptr, quantity} : promise.front();
}

// The card's own rarity goes first, then the one that the item names, then Common.
static const UI_ConstantSettings::RarityConstants& RarityOf(const MissionPay& pay, const CardRef& card)
{
    const Rarity rarity = card ? card->CardRarity() : EnumFromText<Rarity>(pay.item).value_or(Rarity::Common);
    return Constants().rarities.at(size_t(rarity));
}

std::string MissionPay::Icon() const
{
    if (const CardRef card = Visual().CardDetails)
        return card->IconAddress();
    // Without a card to show, the picture is a general one of its kind; whatever is neither gun
    // nor perk gets that of a person.
    const CardRewardType kind = type == MissionReward::WeaponCard ? CardRewardType::Weapon
                                : type == MissionReward::PerkCard ? CardRewardType::Perk
                                                                  : CardRewardType::Capo;
    return AnyCard(kind, Rarity::Common).IconAddress();
}

void MissionPay::Grant(std::optional<glm::vec2> from) const
{
    // Each part of a fixed case must come back as a promise. If three are listed and two come
    // back, one of them is unknown, and nothing is paid at all.
    const bool isWhole =
        type != MissionReward::FixedBriefcase || RewardService::Promise(ContentOf(*this)).size() == contents.size();
    // Both checks come before Pay, since MissionService takes an exception to mean that nothing
    // was given and leaves the mission claimable.
    if (!Visual().CardDetails || !isWhole)
        throw ArgumentError(Format("nobody knows '{0}'", item));
    Service::Get<RewardService>().Pay(Reward(), {.name = "Mission", .from = from, .received = ForReports()});
}

// Its values: how much, when it isn't one; how rare, for cards and tokens; and the name.
LocStruct MissionPay::Description() const
{
    const RewardObject visual = Visual();
    LocStruct description(text);
    auto& values = description.locSubstrings;
    if (visual.Quantity != 1)
        values.push_back(UvUtils::AbbreviatedString(visual.Quantity));
    // Again by the order of MissionReward: tokens and the three kinds of cards have a rarity to
    // tell.
    if (type >= MissionReward::CapoToken)
        values.push_back(RarityOf(*this, visual.CardDetails).locId);
    auto person = std::dynamic_pointer_cast<const CharacterData>(visual.CardDetails);
    // A person is named even when he was picked by rarity. A gun or perk picked that way isn't.
    if (person || (visual.CardDetails && !IsAnyOfRarity(*this)))
        values.push_back(NameOf(*visual.CardDetails));
    // Somebody can join only once.
    if (person && InventoryService::IsItemCrafted(*person))
        description.locId = "Mission_Reward_Cards";
    return description;
}

std::string MissionPay::ForReports() const
{
    // The amount as of now, not the minutes, so the report agrees with what Reward would pay at
    // this moment.
    if (type == MissionReward::Currency)
        return Format("{0}={1}", moneyInReports.at(item), ToText(AmountOfMoney(*this), "E"));
    if (type == MissionReward::Briefcase)
        return "briefcase=" + item;
    if (type == MissionReward::FixedBriefcase)
    {
        std::string report = Format("fixedBriefcase={0},", item);
        // Just the money of the case is listed, in plain amounts as ContentOf pays it; cards are
        // left out.
        for (const MissionPay& part : contents)
            if (part.type == MissionReward::Currency)
                report += Format(",{0}={1}", part.item, ToText(part.quantity, "E"));
        return report;
    }
    static const std::map<MissionReward, std::string_view> names = {{MissionReward::CapoToken, "capoToken"},
                                                                    {MissionReward::CapoCard, "capoCard"},
                                                                    {MissionReward::WeaponCard, "weaponCard"},
                                                                    {MissionReward::PerkCard, "perkCard"}};
    // The types without a name in this map have returned above; a new type needs an entry, or at()
    // throws.
    return Format("{0}={1}", names.at(type), int(quantity));
}
