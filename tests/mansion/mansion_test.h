/*
 * Gives the tests a player in the city for whom the mansion, its rooms and its operations ask for
 * city level 1 only, with short ways to his save, balances and clock. The doors are opened by
 * editing the cached settings, not the save. So the destructor clears that cache for the next
 * test, and whoever starts the game again must call OpenAll again.
 */
#pragma once

#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/mansion/house/mansion_scene.h"
#include "game/mansion/mansion_operation.h"
#include "game/mansion/mansion_service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// A player whose mansion is open, with every room that it will ever have.
class MansionTest : public GameTest
{
protected:
    MansionTest()
    {
        RunUntil([&] { return IsInCity(); });
        OpenAll();
        // What is given once he has had.
        Save().ftueFlags = FTUEFlags::freeFurnitureSkip | FTUEFlags::freeMansionOperationSkip;
    }
    ~MansionTest() override { SettingsAssets::ClearCache(); }

    // Until the next start
    static void OpenAll()
    {
        auto settings = SettingsAssets::Get<MansionSettings>();
        settings->mansionUnlockLevel = 1;
        for (MansionRoomSettings& room : settings->roomSettings)
            room.cityLevelRequired = 1;
        for (MansionOperation& operation : SettingsAssets::Get<MansionOperationSettings>()->mansionOperations)
            operation.CityLevel = 1;
    }

    void Enter()
    {
        EventManager::Fire(LoadMansionEvent{}, std::string("test"));
        RunUntil([&] { return StatePath() == "Mansion.Mansion" && !IsCurtainDown(); });
    }
    static bool IsCurtainDown() { return Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::Loading); }
    static MansionScene& House() { return *World::Current().Find<MansionScene>(); }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static MansionService& Mansion() { return Service::Get<MansionService>(); }
    static const MansionRoomSettings& Room(MansionRoomType type) { return *Mansion().FindRoomById(type); }
    // A reference into the save; for a type without a record, the index adds one.
    static MansionRoomData& Record(MansionRoomType type) { return Save().mansionRooms[type]; }
    static double Balance(CurrencyTypes currency) { return CurrencyService::GetCurrency(currency); }
    static void Give(CurrencyTypes currency, double amount)
    {
        Service::Get<CurrencyService>().SetCurrency(currency, amount);
    }
    static DateTime Now() { return Service::Get<TimeService>().TimeUTC(); }
    // Minutes below 0 set the clock back. The short run afterwards lets the game see the new time.
    void Wait(double minutes)
    {
        Service::Get<TimeService>().SkipTime(TimeSpan::FromMinutes(minutes), false);
        Run(0.05);
    }
    // New places all share one Capo, the first of those hired or a fresh one, so a change to one
    // shows in all of them. A smaller count sends the last ones away.
    static void HireCapos(int count)
    {
        Save().hiredCapos.resize(size_t(count),
                                 Save().hiredCapos.empty() ? std::make_shared<Capo>() : Save().hiredCapos.front());
    }
};
