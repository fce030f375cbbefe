#include "engine/core/errors.h"
#include "engine/core/number_text.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/missions/mission.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>
#include <cmath>
#include <map>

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
    return pay.type >= MissionReward::CapoCard && EnumFromText<Rarity>(pay.item);
}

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
        pay.type = moneyInReports.contains(name)     ? MissionReward::Currency
                   : name.starts_with("CapoData_")   ? MissionReward::CapoCard
                   : WeaponService::TryGetByID(name) ? MissionReward::WeaponCard
                                                     : MissionReward::PerkCard;
        pay.Read(Format("[{0}|{1}]", name, group.back()));
    }
    return contents;
}

void MissionPay::Read(std::string_view cell)
{
    if (type == MissionReward::FixedBriefcase)
    {
        contents = ReadContents(cell);
        item = "Gold";
        quantity = 1;
        return;
    }
    const std::vector<std::string> values = CSVLoader::SplitCSVByGroups(cell).front();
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
    case MissionReward::PerkCard:
        if (!IsAnyOfRarity(*this))
            ItemOf<PerkId>(*this);
        break;
    default: // people and guns are looked for when it is paid
        break;
    }
}

template <class Reward>
static Reward CardsOf(const MissionPay& pay)
{
    Reward reward;
    reward.quantity = int(pay.quantity);
    reward.isRandom = IsAnyOfRarity(pay);
    reward.rarity = EnumFromText<Rarity>(pay.item).value_or(Rarity::Common);
    return reward;
}

// Money

// Cash and roses are told in minutes: of what the city earns by now, and of debts.
static double AmountOfMoney(const MissionPay& pay)
{
    if (pay.item == "Soft")
        return std::nearbyint(CityIncome::CurrencyPerMinute * pay.quantity);
    if (pay.item == "Capo")
        return Service::Get<RewardService>().GetShootoutRewards_Roses_DC() * pay.quantity;
    return pay.quantity;
}

static CardRef FindMoney(const MissionPay& pay)
{
    return Service::Get<CurrencyService>().GetCurrencyCard(ItemOf<CurrencyTypes>(pay));
}

static void GrantMoney(const MissionPay& pay)
{
    const auto currency = ItemOf<CurrencyTypes>(pay);
    const double amount = AmountOfMoney(pay);
    Service::Get<CurrencyService>().AddCurrency(currency, amount);
    if (currency == CurrencyTypes::Hard)
        EventManager::FireGuarded(HardCurrencyEvent{pay.item, "Source", int(amount), "Gameplay", "Mission"},
                                  "a mission");
    else
        EventManager::FireGuarded(SoftCurrencyEvent{pay.item, "Source", amount, "Gameplay", "Mission"}, "a mission");
}

// Everything else

static CardRef FindCase(const MissionPay& pay)
{
    return std::make_shared<BriefcaseRewardData>(ItemOf<EBriefcaseType>(pay));
}

static void GrantCases(const MissionPay& pay)
{
    InventoryService::Briefcases cases;
    for (int i = 0; i < int(pay.quantity); ++i)
        cases.push_back(RewardBundles::MakeBriefcase(ItemOf<EBriefcaseType>(pay)));
    Service::Get<InventoryService>().AddBriefcase(cases);
}

static CardRef FindToken(const MissionPay& pay)
{
    return std::make_shared<CapoToken>(ItemOf<Rarity>(pay));
}

static void GrantTokens(const MissionPay& pay)
{
    Service::Get<InventoryService>().AddCharacterShard(ItemOf<Rarity>(pay), int(pay.quantity));
}

static CardRef FindPerson(const MissionPay& pay)
{
    const CharacterData* person = Service::Get<CharacterDataService>().FindInTables(pay.item);
    return person ? std::make_shared<CharacterData>(*person) : nullptr;
}

static CapoCardReward CardsOfPerson(const MissionPay& pay)
{
    auto cards = CardsOf<CapoCardReward>(pay);
    cards.capoId = pay.item;
    return cards;
}

static CardRef FindWeapon(const MissionPay& pay)
{
    return WeaponService::TryGetByID(pay.item);
}

static WeaponCardReward CardsOfWeapon(const MissionPay& pay)
{
    auto cards = CardsOf<WeaponCardReward>(pay);
    if (!cards.isRandom)
        cards.weaponId = WeaponService::TryGetByID(pay.item)->Key();
    return cards;
}

static CardRef FindPerk(const MissionPay& pay)
{
    return PerkService::TryGet(ItemOf<PerkId>(pay));
}

static PerkCardReward CardsOfPerk(const MissionPay& pay)
{
    auto cards = CardsOf<PerkCardReward>(pay);
    if (!cards.isRandom)
        cards.id = ItemOf<PerkId>(pay);
    return cards;
}

template <auto cardsOf>
static void GrantCards(const MissionPay& pay)
{
    Service::Get<InventoryService>().AddCards(cardsOf(pay));
}

// A case that opens into what the mission says. Nobody knows it as long as something in it is unknown.
static CardRef FindFixedCase(const MissionPay& pay)
{
    const bool isKnown =
        std::ranges::all_of(pay.contents, [](const MissionPay& part) { return part.Visual().CardDetails != nullptr; });
    return isKnown ? FindCase(pay) : nullptr;
}

static void GrantFixedCase(const MissionPay& pay)
{
    FixedBriefcaseRewards contents;
    for (const MissionPay& part : pay.contents)
        if (part.type == MissionReward::Currency)
            contents.currencies.push_back({ItemOf<CurrencyTypes>(part), part.quantity});
        else if (part.type == MissionReward::CapoCard)
            contents.capoCards.push_back(CardsOfPerson(part));
        else if (part.type == MissionReward::WeaponCard)
            contents.weaponCards.push_back(CardsOfWeapon(part));
        else
            contents.perkCards.push_back(CardsOfPerk(part));
    auto briefcase = RewardBundles::MakeBriefcase(ItemOf<EBriefcaseType>(pay));
    briefcase->OverrideContent = std::make_shared<BundleRevealData>(RewardBundles::Make(contents));
    Service::Get<InventoryService>().AddBriefcase({briefcase});
}

struct PayKind
{
    MissionReward type;
    std::string_view name;              // for the reports
    CardRef (*card)(const MissionPay&); // null when nobody knows it
    void (*grant)(const MissionPay&);
};

static const PayKind& KindOf(const MissionPay& pay)
{
    static const PayKind kinds[] = {
        {MissionReward::Currency, "", FindMoney, GrantMoney},
        {MissionReward::Briefcase, "briefcase", FindCase, GrantCases},
        {MissionReward::FixedBriefcase, "fixedBriefcase", FindFixedCase, GrantFixedCase},
        {MissionReward::CapoToken, "capoToken", FindToken, GrantTokens},
        {MissionReward::CapoCard, "capoCard", FindPerson, GrantCards<CardsOfPerson>},
        {MissionReward::WeaponCard, "weaponCard", FindWeapon, GrantCards<CardsOfWeapon>},
        {MissionReward::PerkCard, "perkCard", FindPerk, GrantCards<CardsOfPerk>},
    };
    return *std::ranges::find(kinds, pay.type, &PayKind::type); // Read has refused all others
}

RewardObject MissionPay::Visual() const
{
    if (IsAnyOfRarity(*this))
        return {nullptr, quantity};
    return {KindOf(*this).card(*this), type == MissionReward::Currency ? AmountOfMoney(*this) : quantity};
}

static const UI_ConstantSettings::RarityConstants& RarityOf(const MissionPay& pay, const CardRef& card)
{
    const Rarity rarity = card ? card->CardRarity() : EnumFromText<Rarity>(pay.item).value_or(Rarity::Common);
    return Constants().rarities.at(size_t(rarity));
}

std::string MissionPay::Icon() const
{
    if (CardRef card = Visual().CardDetails)
        return card->IconAddress();
    const auto& rarity = RarityOf(*this, nullptr);
    return type == MissionReward::CapoCard     ? rarity.genericCardCapo
           : type == MissionReward::WeaponCard ? rarity.genericCardWeapon
                                               : rarity.genericCardPerk;
}

void MissionPay::Grant() const
{
    const PayKind& kind = KindOf(*this);
    if (!IsAnyOfRarity(*this) && !kind.card(*this))
        throw ArgumentError(Format("nobody knows '{0}'", item));
    EventManager::FireGuarded(RewardEvent{"Mission", ForReports()}, "a mission");
    kind.grant(*this);
}

// Its values: how much, when it isn't one; how rare, for cards and tokens; and the name.
LocStruct MissionPay::Description() const
{
    const RewardObject visual = Visual();
    LocStruct description(text);
    auto& values = description.locSubstrings;
    if (visual.Quantity != 1)
        values.push_back(UvUtils::AbbreviatedString(visual.Quantity));
    if (type >= MissionReward::CapoToken)
        values.push_back(RarityOf(*this, visual.CardDetails).locId);
    auto person = std::dynamic_pointer_cast<const CharacterData>(visual.CardDetails);
    if (person)
        values.push_back(person->CharacterName());
    else if (visual.CardDetails)
        values.push_back(visual.CardDetails->NameLocId());
    // Somebody can join only once.
    if (person && InventoryService::IsItemCrafted(*person))
        description.locId = "Mission_Reward_Cards";
    return description;
}

std::string MissionPay::ForReports() const
{
    if (type == MissionReward::Currency)
        return Format("{0}={1}", moneyInReports.at(item), ToText(AmountOfMoney(*this), "E"));
    if (type == MissionReward::Briefcase)
        return "briefcase=" + item;
    if (type == MissionReward::FixedBriefcase)
    {
        std::string report = Format("fixedBriefcase={0},", item);
        for (const MissionPay& part : contents)
            if (part.type == MissionReward::Currency)
                report += Format(",{0}={1}", part.item, ToText(part.quantity, "E"));
        return report;
    }
    return Format("{0}={1}", KindOf(*this).name, int(quantity));
}
