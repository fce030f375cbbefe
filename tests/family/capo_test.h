#pragma once

#include "engine/core/text.h"
#include "engine/loop/time.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/records/play_session.h"
#include "game/state/csv_loader.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// Somebody new has come into the city, with what everybody begins with.
class NewPlayerTest : public GameTest
{
protected:
    NewPlayerTest() { EnterCity(); }
    ~NewPlayerTest() override { CSVLoader::ResetLoadedCSVs(); }

    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static void OwnBusiness() // before that, cash buys nothing else
    {
        Save().CityData.CurrentCity().BuildingData.try_emplace(1, 1, 1, BuildingStates::Owned);
    }

    // A table in place of the shipped one, from its column ids on.
    static void SetTable(const std::string& name, const std::string& rows)
    {
        const std::string blankLine(std::count(rows.begin(), rows.begin() + rows.find('\n'), ','), ',');
        CSVLoader::AssignRemoteCSVs(name, "title" + blankLine + "\ntags" + blankLine + "\n" + rows);
    }
};

// Somebody without a family and without belongings.
class CapoTest : public NewPlayerTest
{
protected:
    CapoTest()
    {
        SaveGameService::ReplaceSaveData({});
        Save().TotalLogins = 1; // else he would count as never let in, and his game would not be kept
        PlaySession::Begin();
    }

    static CapoService& Capos() { return Service::Get<CapoService>(); }
    static std::shared_ptr<Capo> Hire(const std::string& characterId, int level = 1)
    {
        auto capo = Capos().GenerateCapoFromId(characterId, true, true);
        capo->Level = level;
        return capo;
    }
};
