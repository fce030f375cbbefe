// The shelf "Today only": what lies there, what it costs, and how long it stays.
#include "engine/scene/settings_assets.h"
#include "game/family/cards/ui_inventory_item_briefcase_result.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/state/time_service.h"
#include "game/store/timed_store.h"
#include "game/store/timed_store_settings.h"
#include "tests/backend/remote_value.h"
#include "tests/store/store_screen_test.h"

#include <set>

// Reads the shelf from the store panel and the offers from TimedStore, and shapes both through the
// settings and the save. A purchase takes two steps, Ask on a tile and then Accept on the panel
// that opens. Goods once drawn stay until a refresh, a new day or another city, so a test that
// changes the pools must cause one of these before it looks.
class TimedStoreTest : public StoreScreenTest
{
protected:
    // The tests write into the shared settings asset; clearing the cache keeps their pools from
    // reaching the next test.
    ~TimedStoreTest() override { SettingsAssets::ClearCache(); }

    static TimedStoreItemSettings& Settings() { return *SettingsAssets::Get<TimedStoreItemSettings>(); }
    static std::string Path(const std::string& part) { return "Window/Content/Counter/Goods/Today/" + part; }
    static bool IsSeen(const std::string& part) { return Part(UIPanelIds::Store, Path(part)).IsActiveInTree(); }
    // Tiles out of use remain as inactive children, so an index here counts active tiles only. The
    // list is a snapshot and must be fetched again after the shelf changes.
    static std::vector<Ref<SceneObject>> Tiles()
    {
        std::vector<Ref<SceneObject>> tiles;
        for (const Ref<SceneObject>& tile : Part(UIPanelIds::Store, Path("Items")).Children())
            if (tile->IsActive())
                tiles.push_back(tile);
        return tiles;
    }
    static std::string Text(const SceneObject& tile, const char* path)
    {
        const SceneObject* part = tile.FindChild(path);
        // A hidden label may still hold words, so only a visible one is read. The empty result
        // also tells that a tile shows no amount.
        return part->IsActiveInTree() ? part->Need<Label>().Text() : "";
    }
    static std::string Shelf() // as he sees it
    {
        std::string words;
        for (const auto& tile : Tiles())
            words += Text(*tile, "Name") + Text(*tile, "Amount/Text") + " " + Text(*tile, "Buy/Row/Was") + " " +
                     Text(*tile, "Buy/Row/Amount") + ", ";
        return words;
    }
    void OpenStore()
    {
        if (!IsOpen(UIPanelIds::Store))
            Press(UIPanelIds::HUD, "Navigation/Store");
    }
    void CloseStore()
    {
        Panels().GoBackFromAll();
        Run(0.5);
        EXPECT_FALSE(IsOpen(UIPanelIds::Store));
    }
    void OpenRooms()
    {
        for (MansionRoomType room : {MansionRoomType::Garden, MansionRoomType::Armory, MansionRoomType::Library})
            Save().mansionRooms[room].level = 1;
    }
    void Ask(const SceneObject& tile)
    {
        // Clicks the button itself and only raises the question; the price is taken in Accept.
        tile.FindChild("Buy")->Need<Button>().Click();
        Run(0.5);
    }
    void Accept()
    {
        Press(UIPanelIds::Purchase, "Window/Content/Buttons/Accept");
        // Goods that are revealed open one of two panels, which takes several clicks to leave; for
        // the others both loops end at once. The limit of 20 keeps a panel that won't close from
        // holding the test for good.
        for (PanelID reveal : {UIPanelIds::ItemOpening, UIPanelIds::ItemOpening_Equipment})
            for (int taps = 0; IsOpen(reveal) && taps < 20; ++taps)
            {
                Panels().GetPanel(reveal).GetObject().Need<Button>().Click();
                Run(1);
            }
    }
    void WaitForMidnight()
    {
        Service::Get<TimeService>().SkipTime(Service::Get<TimeService>().TimeUntilMidnight(), false);
        Run(0.5);
    }
};

// All that he has of what the shelf sells, by the names that he reads
static std::map<std::string, double> Holdings()
{
    std::map<std::string, double> belongings;
    const UserCoreData& save = SaveGameService::SaveData();
    // Hard currency is what he pays with, so it is left out and a purchase shows as pure gain.
    for (const auto& [type, amount] : save.Currency)
        if (type != CurrencyTypes::Hard)
            belongings[ToText(type)] = amount;
    for (const auto& [rarity, count] : save.characterShards)
        belongings[ToText(rarity) + " tokens"] = count;
    for (const auto& [type, count] : save.briefcasesTotal)
        belongings[ToText(type) + " case"] = count;
    // One lambda serves people, weapons and perks, as each type names its own key member. For
    // something he already owns, the cards it cost to make are added to those left: a cost of 10
    // with 3 cards over counts as 13. So cards that turn into the thing itself don't vanish from
    // the sum.
    auto addCards = [&]<class Item>(const Item& item)
    {
        const auto& key = item.*Item::kind.key;
        const int made = FindInstance<Item>(key) ? InventoryService::GetCraftingInfo<Item>(key)->cost : 0;
        belongings[NameOf(item).SubString()] = InventoryService::GetCardCount<Item>(key) + made;
    };
    for (const CharacterRef& person : Service::Get<CharacterDataService>().GetAllCharacters())
        addCards(*person);
    for (const auto& weapon : ItemCatalogue<WeaponData>::All())
        addCards(*weapon);
    for (const auto& perk : ItemCatalogue<PerkData>::All())
        addCards(*perk);
    return belongings;
}

static std::string Gain(const std::map<std::string, double>& before)
{
    std::string gain;
    // A name that wasn't there before counts as 0. Any difference is written, a loss too, so an
    // unexpected change spoils the comparison with a single expected gain.
    for (const auto& [name, amount] : Holdings())
        if (const double more = amount - (before.contains(name) ? before.at(name) : 0); more != 0)
            gain += name + "+" + UvUtils::AbbreviatedString(more);
    return gain;
}

TEST_F(TimedStoreTest, EachThingIsWhatItIsCalledAndCostsWhatStandsThere)
{
    // A product that isn't found is passed over when the shelf is drawn, so a misspelled name
    // would go unnoticed without this check.
    for (const TimedStorePool& pool : Settings().timedStoreItems)
        for (const auto* items : {&pool.ItemPool_Primary, &pool.ItemPool_Secondary, &pool.ItemPool_Tertiary})
            for (const TimedStorePoolItem& item : *items)
                EXPECT_TRUE(HardCurrencyProduct::Find(item.Product)) << item.Product;
    GoToCity(5);
    OpenRooms();
    // These goods are called something else on their tiles than the currency they bring. The map
    // gives the name that Holdings uses; for all other goods the tile's own name will do.
    const std::map<std::string, std::string> currencies{{"CashFor12Hours", "Soft"},     {"CashFor4Hours", "Soft"},
                                                        {"SomeSilverCoins", "Mansion"}, {"SomeRoses", "Capo"},
                                                        {"Components", "Weapon"},       {"Coffee", "Perk"}};
    // Works on a copy for city 5, which has index 4. All three pools are joined into the first and
    // its limit is raised to 100, so that chance leaves nothing out and all 19 goods lie there
    // together.
    TimedStorePool all = *Settings().GetPoolDataAtCityIndex(4);
    all.ItemPool_Primary.insert(all.ItemPool_Primary.end(), all.ItemPool_Secondary.begin(),
                                all.ItemPool_Secondary.end());
    all.ItemPool_Primary.insert(all.ItemPool_Primary.end(), all.ItemPool_Tertiary.begin(), all.ItemPool_Tertiary.end());
    all.ItemPool_Secondary = all.ItemPool_Tertiary = {};
    Settings().timedStoreItems = {all};
    Settings().totalConcurentItems_PrimaryPool = 100;
    TimedStore::StartNewDay();
    OpenStore();
    ASSERT_EQ(Tiles().size(), 19u);
    for (size_t i = 0; i < 19; ++i)
    {
        // Filled up before each purchase, so the price paid is simply 1000 less what remains.
        Set(CurrencyTypes::Hard, 1000);
        Set(CurrencyTypes::Soft, 0);
        Run(1.1); // amounts are looked at again
        const SceneObject& tile = *Tiles()[i];
        const auto before = Holdings();
        // Relies on tiles and saved items standing in the same order.
        const std::string product = Save().TimedStoreItems[i].name;
        const std::string name = currencies.contains(product) ? currencies.at(product) : Text(tile, "Name");
        const std::string amount = Text(tile, "Amount/Text");
        const std::string price = Text(tile, "Buy/Row/Amount");
        Ask(tile);
        EXPECT_EQ(Balance(CurrencyTypes::Hard), 1000);
        Accept();
        // The amount on a tile brings its own plus sign, just as Gain writes it. No amount means a
        // single piece, so the name alone is expected with "+1".
        const std::string gain = Gain(before), expected = name + (amount.empty() ? "+1" : amount);
        if (name.ends_with("case")) // opened at once: he also has what was in it
            EXPECT_NE(gain.find(expected), gain.npos) << gain;
        else
            EXPECT_EQ(gain, expected);
        EXPECT_EQ(ToText(1000 - Balance(CurrencyTypes::Hard)), price) << name;
        EXPECT_TRUE(tile.FindChild("Sold")->IsActiveInTree()) << name;
        EXPECT_FALSE(tile.FindChild("Buy")->IsActiveInTree()) << name;
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TimedStoreTest, OnlyWhatHeDidNotHaveIsNew)
{
    using Card = UI_InventoryItemBriefcaseResult;
    GoToCity(3);
    const std::string known = "CapoData_010", stranger = "CapoData_011";
    auto& capos = Service::Get<CapoService>();
    // Hired before any cards are bought, so that the first person counts as owned and the second
    // doesn't.
    capos.HireCapo(capos.MakeCapo(Rarity::Common, 1, known));
    for (const auto& [person, status] :
         {std::pair(known, Card::OwnedStatus::Owned), std::pair(stranger, Card::OwnedStatus::NewlyOwned)})
    {
        Set(CurrencyTypes::Hard, 1);
        RewardBundle cards;
        cards.CapoCards = {{{{100}}, person}};
        // The product only lends its purchase: cost and contents are given here, so what is
        // revealed are the cards of the chosen person and not cash.
        HardCurrencyProduct::Find("CashFor4Hours")->Purchase({.cost = 1, .bundle = cards});
        Press(UIPanelIds::Purchase, "Window/Content/Buttons/Accept");
        RunUntil([] { return IsOpen(UIPanelIds::ItemOpening); });
        Run(1);
        EXPECT_EQ(Panels().GetPanel(UIPanelIds::ItemOpening).GetObject().FindAll<Card>().front()->Status(), status);
        Panels().GoBackFromAll();
        Run(1);
    }
}

TEST_F(TimedStoreTest, ItStaysUntilMidnightOrTheNextCity)
{
    GoToCity(2);
    OpenStore();
    // In city 2 the shelf isn't shown yet; in city 3 it holds six goods.
    EXPECT_FALSE(IsSeen("Title"));
    CloseStore();
    GoToCity(3);
    OpenStore();
    ASSERT_EQ(Tiles().size(), 6u);
    Set(CurrencyTypes::Hard, 1000);
    // One good is sold before the game starts again, so that the sold mark is tested along with
    // goods and prices.
    Ask(*Tiles()[3]);
    Accept();
    const std::string shelf = Shelf();
    Start();
    Enter();
    Run(1);
    OpenStore();
    EXPECT_EQ(Shelf(), shelf);
    EXPECT_TRUE(Tiles()[3]->FindChild("Sold")->IsActiveInTree());

    // What the game no longer knows makes place for other goods.
    CloseStore();
    Save().TimedStoreItems[0].name = "Unheard-of";
    OpenStore();
    EXPECT_EQ(Tiles().size(), 6u);

    // Whoever is asked before midnight and answers after it buys nothing of yesterday's.
    Ask(*Tiles()[5]);
    Accept();
    Set(CurrencyTypes::Hard, 1000);
    Ask(*Tiles()[0]);
    ASSERT_TRUE(IsOpen(UIPanelIds::Purchase));
    WaitForMidnight();
    EXPECT_FALSE(IsOpen(UIPanelIds::Purchase));
    for (const auto& tile : Tiles())
        EXPECT_FALSE(tile->FindChild("Sold")->IsActiveInTree());
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 1000);

    // Two of these goods need rooms that he lacks, and the 0 keeps the third from being drawn in
    // their place. So two of the six places stay empty and 4 tiles are left.
    Settings().timedStoreItems[1].ItemPool_Primary = {{"SomeRoses", 1}, {"Components", 1}, {"CashFor4Hours", 0}};
    // Uses up the free change while still in city 3; otherwise its absence in city 4 would prove
    // nothing.
    Press(UIPanelIds::Store, Path("Free"));
    CloseStore();
    GoToCity(4);
    OpenStore();
    EXPECT_EQ(Tiles().size(), 4u) << "he has no Garden yet, and no Armory";
    EXPECT_FALSE(IsSeen("Free")) << "the new city is no new day";
    OpenRooms();
    // Opening the rooms doesn't touch the shelf already drawn, so other goods are asked for. The
    // balance is still 1000, enough to pay for them.
    Press(UIPanelIds::Store, Path("Paid"));
    EXPECT_EQ(Tiles().size(), 6u);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TimedStoreTest, OtherGoodsAreFreeOnceADayAndThenDearer)
{
    GoToCity(3);
    OpenStore();
    // Paid changes cost 10, 20, 30 and 40. From 95 that leaves 85, 65 and 35, which is 5 short of
    // the fourth; from 100 the fourth leaves 60, and after it no more are offered that day.
    Set(CurrencyTypes::Hard, 95);
    Press(UIPanelIds::Store, Path("Free"));
    for (double rest : {85, 65, 35})
    {
        Run(1.5); // he reads the price
        // The price rises with the first tap, and the next three follow within a second, before he
        // can have read the new one. They must therefore buy nothing. Press would wait 0.4 after
        // each tap, so the pointer is used directly.
        for (int tap = 0; tap < 4; ++tap)
        {
            Pointer::Tap(Part(UIPanelIds::Store, Path("Paid")));
            Run(0.2);
        }
        EXPECT_EQ(Balance(CurrencyTypes::Hard), rest) << "only what he has read";
    }
    const std::string shelf = Shelf();
    Press(UIPanelIds::Store, Path("Paid"));
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 35) << "he lacks 5";
    EXPECT_EQ(Shelf(), shelf);
    // Lacking the money raises a question, which has to be answered before the store can be
    // pressed again.
    Answer("No");
    Set(CurrencyTypes::Hard, 100);
    Press(UIPanelIds::Store, Path("Paid"));
    EXPECT_EQ(Balance(CurrencyTypes::Hard), 60);
    EXPECT_FALSE(IsSeen("Paid"));
    WaitForMidnight();
    EXPECT_TRUE(IsSeen("Free"));
}

// What the store always has is there for less, and other goods are others.
TEST_F(TimedStoreTest, ItIsWorthALookEachDay)
{
    GoToCity(5);
    OpenRooms();
    Set(CurrencyTypes::Hard, 1e5);
    auto rateOf = [](const RewardObject& thing, double price) { return price / thing.Quantity; };
    // The draw is random, so thirty days are tried, each with its first shelf and the one after a
    // refresh. The set lives for one day: goods may return on another day, but not on the second
    // shelf.
    for (int day = 0; day < 30; ++day)
    {
        TimedStore::StartNewDay();
        std::set<std::string> goods;
        for (int shelf = 0; shelf < 2; ++shelf)
        {
            for (const TimedStoreOffer& offer : TimedStore::Offers())
            {
                const RewardObject thing = offer.Promise();
                EXPECT_TRUE(goods.insert(offer.product->id).second) << offer.product->id << " is there again";
                for (const char* id :
                     {"CashFor4Hours", "CashFor24Hours", "SilverCoins", "Roses", "Components", "Coffee"})
                {
                    const HardCurrencyProduct& always = *HardCurrencyProduct::Find(id);
                    const RewardObject other = always.rewardBundle.Promise().value();
                    // Amounts differ between shelf and store, so like is compared with like by the
                    // price of one piece: 20 for 4 makes 5 each and beats 30 for 5, which makes 6.
                    if (thing.CardDetails->Equals(other.CardDetails.get()))
                    {
                        EXPECT_LT(rateOf(thing, offer.price), rateOf(other, always.hardCurrencyCost)) << id;
                    }
                }
                if (offer.product->id.ends_with("Case"))
                {
                    // The discount is a factor on the price, so 1 would mean no reduction at all.
                    EXPECT_LT(offer.discount, 1) << "the counter has it, too";
                }
            }
            // Runs after both passes, so the second refresh of a day has to be paid; the large
            // balance is there for that. Its shelf is never looked at, as a new day begins next.
            EXPECT_TRUE(TimedStore::Refresh());
        }
    }
}

TEST_F(TimedStoreTest, WhatWasDrawnStaysAndIsSoldOnceWhateverTheTeamChanges)
{
    GoToCity(3);
    // As the only good in the first pool, it is sure to be the front offer.
    Settings().timedStoreItems[0].ItemPool_Primary = {{"CashFor4Hours", 1}};
    TimedStore::StartNewDay();
    // In the first pass the good is unsold and is bought, although the value changes to 1 before
    // the purchase. In the second pass, with the value at 1 from the start, the same good must lie
    // there, now sold, and the pass ends early.
    for (const char* value : {"0", "1"})
    {
        const RemoteValue cash("hc_price_instant_cash_12hour", value);
        const TimedStoreOffer first = TimedStore::Offers().front();
        EXPECT_EQ(first.product->id, "CashFor4Hours");
        EXPECT_EQ(first.isSold, value == std::string("1"));
        if (first.isSold)
            continue;
        Set(CurrencyTypes::Hard, 100);
        const RemoteValue meanwhile("hc_price_instant_cash_12hour", "1");
        TimedStore::Offers().front().Buy();
        Run(0.5);
        Accept();
        EXPECT_TRUE(TimedStore::Offers().front().isSold);
    }
    TimedStore::StartNewDay();
    const RemoteValue cash("hc_price_instant_cash_12hour", "1");
    // Only a new draw heeds the value: the same pool entry now yields another product.
    EXPECT_EQ(TimedStore::Offers().front().product->id, "CashFor12HoursAlways");
}

// Cards of somebody who has all his stars are no use to anybody.
TEST_F(TimedStoreTest, WhoeverNeedsNoMoreCardsIsNotThere)
{
    GoToCity(3);
    Settings().timedStoreItems[0].ItemPool_Tertiary = {{"RarePerson", 1}, {"RareGun", 1}, {"Unheard-of", 1}};
    const auto people =
        Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player, Rarity::Rare);
    // All but the last person get far more cards than their stars can take, so RarePerson can only
    // mean the last one.
    for (const CharacterRef& person : people)
        if (person != people.back())
            Save().CapoCards[person->id] = 10000;
    TimedStore::StartNewDay();
    OpenStore();
    // Six places less the unknown product. Once the last person has his cards as well, RarePerson
    // drops out too and 4 remain.
    ASSERT_EQ(Tiles().size(), 5u);
    EXPECT_NE(Shelf().find(people.back()->CharacterName().SubString()), std::string::npos) << Shelf();
    Save().CapoCards[people.back()->id] = 10000;
    // What was drawn stays even when it is no longer needed, so the change shows only after a
    // refresh.
    Press(UIPanelIds::Store, Path("Free"));
    EXPECT_EQ(Tiles().size(), 4u) << Shelf();
}

TEST_F(TimedStoreTest, WhoeverWillJoinForNothingIsSoldOnlyWhenNobodyElseIsLeft)
{
    GoToCity(3);
    Settings().timedStoreItems[0].ItemPool_Tertiary = {{"RarePerson", 1}};
    auto& cast = Service::Get<CharacterDataService>();
    const std::string other = cast.GetAllCharactersOfType(CharacterType::Player, Rarity::Rare).back()->id;
    bool isPromisedToo = false;
    // True means that the person will join for nothing. Both variables are held by reference, so
    // setting the flag later changes the answer without a second registration.
    cast.AddPromises([&](const std::string& id) { return id != other || isPromisedToo; });
    // Ten draws in a row must find the one person not promised, which chance would hardly manage.
    // Once everybody is promised, the good must still be there rather than leave its place empty.
    for (int day = 0; day < 10; ++day)
    {
        TimedStore::StartNewDay();
        EXPECT_EQ(TimedStore::Offers().back().bundle.CapoCards.at(0).capoId, other);
    }
    isPromisedToo = true;
    TimedStore::StartNewDay();
    EXPECT_EQ(TimedStore::Offers().back().product->id, "RarePerson");
}

TEST_F(TimedStoreTest, TokensAreThereAsLongAsAStarNeedsThem)
{
    GoToCity(3);
    Settings().timedStoreItems[0].ItemPool_Secondary = {{"RareTokens", 1}};
    auto isThere = []
    {
        // Each question needs a new day, because the shelf would otherwise keep its earlier draw.
        TimedStore::StartNewDay();
        return UvUtils::Exists(TimedStore::Offers(),
                               [](const TimedStoreOffer& offer) { return offer.product->id == "RareTokens"; });
    };
    int& tokens = Save().characterShards[Rarity::Rare];
    // The need is measured from an empty stock, so this must come before MissingTokens. If 50 were
    // missing, the good would be there at 49 and gone at 50.
    tokens = 0;
    tokens = InventoryService::MissingTokens(Rarity::Rare) - 1;
    EXPECT_TRUE(isThere());
    ++tokens;
    EXPECT_FALSE(isThere());

    tokens = 0;
    auto& capos = Service::Get<CapoService>();
    for (const auto& person :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player, Rarity::Rare))
    {
        // Asked before each person is raised to the highest rank, so even the last one without all
        // his stars must keep the tokens on the shelf.
        EXPECT_TRUE(isThere());
        const auto known = capos.GetCapoOfCharacter(person->id);
        // Somebody he already has is raised in place; anybody else is made, raised and only then
        // hired, so nobody is hired twice.
        const auto capo = known ? known : capos.MakeCapo(Rarity::Rare, 1, person->id);
        capo->rankIndex = capos.Settings().GetMaxRankUpgrades(Rarity::Rare);
        if (!known)
            capos.HireCapo(capo);
    }
    EXPECT_FALSE(isThere()) << "everybody has all his stars";
}
