/*
 * Fills one UserCoreData in plain loops, with figures drawn from a single Random that has a fixed
 * seed. The order of the draws is therefore part of the result: one more call shifts the figures
 * drawn after it. Capos come before the cities because buildings refer to them by their GUIDs, and
 * the currencies come first because the totals and the cities copy them.
 */
#pragma once

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/records/boost.h"
#include "game/records/current_bundle_version.h"
#include "game/state/user_core_data.h"

// The state of a player who has been here for months: 50 capos, 400 items, 20 cities, about a megabyte of JSON. Always
// the same.
inline UserCoreData LateGameModel()
{
    // A fixed moment in ticks. The clock would make each model a different one.
    constexpr std::int64_t today = 638'000'000'000'000'000;
    constexpr int buildingsPerCity = 320;
    Random random(1);
    // The key type is deduced from the map and the list, so the same helper counts rarities and
    // briefcases.
    auto tally = [&]<class K>(OrderedMap<K, int>& counts, std::initializer_list<K> keys)
    {
        for (K key : keys)
            counts[key] = random.Int(1, 500);
    };
    auto rarities = {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary};

    UserCoreData model;
    model.version = CurrentBundleVersion::Version;
    model.TotalPlayTimeTicks = model.LastSavePlayTimeTicks = 90 * TimeSpan::ticksPerDay;
    model.TotalLogins = 270;
    model.AppCloseTime_Ticks = today;
    // 8.25e41 is far beyond a 64-bit integer, which ends near 9.2e18, and the last amount has a
    // fraction: both have to survive as floating-point numbers.
    model.Currency = {{CurrencyTypes::Soft, 8.25e41}, {CurrencyTypes::Hard, 1250}, {CurrencyTypes::Capo, 90'000.5}};
    model.CurrencyTotal = model.Currency;
    tally(model.characterShards, rarities);

    for (int i = 0; i < 50; ++i)
    {
        auto capo = std::make_shared<Capo>();
        capo->InstanceGUID = random.Int(1, 1 << 30);
        // Gives CapoData_010 to CapoData_059, with three digits throughout.
        capo->characterDataId = Format("CapoData_0{0}", 10 + i);
        capo->Level = random.Int(1, 100);
        capo->rankIndex = random.Int(0, 6);
        capo->Loyalty = random.Float(0, 1);
        capo->lastHealth = random.Float(0, 20'000);
        capo->lastHealthSetTime = today - random.Int(0, 1 << 30);
        // weapon0 to weapon49 are among the 100 weapons added below, and so are the gifts among
        // theirs: nobody carries what the player doesn't own.
        capo->EquippedWeapon = Capo::EquippedWeaponData{Format("weapon{0}", i), random.Int(1, 100)};
        capo->EquippedPerks[0] = {PerkId(random.Int(0, 32)), random.Int(1, 20)};
        capo->EquippedGiftIdentifier = Format("Gift_{0}", i);
        capo->IsRevealed = true;
        model.CapoCards[capo->characterDataId] = random.Int(0, 300);
        model.hiredCapos.push_back(capo);
    }

    // Adds 100 items with a level each. What differs by kind, the identifier and its cards, is
    // left to the function passed in.
    auto own = [&]<class Item>(std::vector<std::shared_ptr<Item>>& items, auto name)
    {
        for (int i = 0; i < 100; ++i)
        {
            items.push_back(std::make_shared<Item>());
            items.back()->levelIndex = random.Int(0, 100);
            name(*items.back(), i);
        }
    };
    // Names the item and uses the new name as the key of its cards in one go.
    own(model.weapons, [&](auto& weapon, int i) { model.WeaponCards[weapon.name = Format("weapon{0}", i)] = i; });
    own(model.gear, [&](auto& gear, int i) { model.GearCards[gear.id = Format("Gear_{0}", i)] = i; });
    own(model.gifts, [&](auto& gift, int i) { model.GiftCards[gift.id = Format("Gift_{0}", i)] = i; });
    // There are 100 perks but 32 ids, so later ones overwrite the cards: id 3 is set by 3, 35, 67
    // and 99 and ends with 99.
    own(model.perks, [&](auto& perk, int i) { model.PerkCardsById[perk.id = PerkId(i % 32)] = i; });

    // The last of the 20 cities, and so the one that CurrentCity gives below.
    model.CityData.CityIndex = 19;
    for (int index = 0; index < 20; ++index)
    {
        CityData& city = model.CityData.Data[index];
        city.HasSeenCity = true;
        city.CurrencySpent = model.Currency;
        tally(city.hiredCapos, rarities);
        tally(city.briefcasesOpened, {EBriefcaseType::Silver, EBriefcaseType::Gold});
        for (int mission = 0; mission < 40; ++mission)
            city.completeMissions.insert(Format("{0}_{1}", index, mission));
        // 20 cities with 320 buildings each make up to 6,400 entries, which is where much of the
        // size comes from.
        for (int i = 0; i < buildingsPerCity; ++i)
        {
            int id = random.Int(1 << 20, 1 << 30);
            BuildingData& building = city.BuildingData[id] =
                BuildingData(id, random.Int(1, 400), BuildingStates::Owned);
            // Goes round the 50 capos, so each of them works in six or seven buildings of a city.
            // The GUID is optional and was set above.
            building.Capos->push_back(*model.hiredCapos[i % 50]->InstanceGUID);
            building.StoredPayout = random.Float(0, 1e30f);
            building.IntervalProgress = random.Float(0, 60);
            building.HasBeenAutomated = true;
        }
    }
    auto progress = std::make_shared<CoinCollectProgress>();
    progress->CurrencyCollected = 1.5e40;
    progress->TotalCurrencyRequired = 4e40;
    // Missions 19_0 to 19_39 are complete, so this is the next one, with 1.5e40 of 4e40 collected.
    model.CityData.CurrentCity().activeMissions = {{"19_40", progress}};

    for (int room = 0; room < 14; ++room)
        model.mansionRooms[MansionRoomType(room)].level = random.Int(1, 20);
    model.boosts.push_back(std::make_shared<Boost>());
    model.boosts.back()->type = ToText(BoostType::CityIncome);
    model.boosts.back()->time = {today, TimeSpan::ticksPerHour};
    return model;
}
