/*
 * Measures how the player's state is saved and how tables are read. One benchmark does the bare
 * steps of a save by hand and another goes through the game's own profile, so that the two can be
 * compared. The tables come from one generator; they are parsed whole in one benchmark and asked
 * for single cells in the other.
 */
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
#include "game/state/csv_data.h"
#include "game/state/data_manager.h"
#include "game/state/hashed_dict.h"
#include "tests/state/late_game_model.h"

#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>
#include <zlib.h>

static const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-benchmark";

// What a save costs at least: JSON, the usual compression, encryption, flush. The one below may take half as long
// again.
static void BareSave(benchmark::State& state)
{
    UserCoreData model = LateGameModel();
    std::string key = Bytes::Sha256("key"), vector = Bytes::Md5("vector");
    std::filesystem::create_directories(folder);
    for (auto _ : state)
    {
        std::string text = model.ToSaveText();
        // Room for the worst case. compress2 replaces size with the length it really used, and the
        // resize cuts off the rest, which would otherwise be encrypted and written as well.
        uLongf size = compressBound(text.size());
        std::string zipped(size, '\0');
        compress2(reinterpret_cast<Bytef*>(zipped.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
                  text.size(), Z_BEST_SPEED);
        zipped.resize(size);
        std::string bytes = Bytes::Encrypt(zipped, key, vector, Bytes::PaddingMode::PKCS7);
        int file = open((folder + "/bare").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        // fsync waits for the disk, where write alone may return once the system has the bytes in
        // memory. If open fails it gives -1, on which write fails too, so this test covers both.
        if (write(file, bytes.data(), bytes.size()) < 0 || fsync(file) < 0)
            state.SkipWithError("can't write");
        close(file);
    }
}
// Real time, because waiting for the disk takes hardly any processor time.
BENCHMARK(BareSave)->Unit(benchmark::kMillisecond)->UseRealTime();

static void SaveALateGame(benchmark::State& state)
{
    UserCoreData model = LateGameModel();
    Files::SetDataFolder(folder);
    HashedDict::ReadState("", LoadResult::Error);
    auto profile = DataManager::Instance()->GetProfile();
    for (auto _ : state)
    {
        HashedDict::SetString("CoreData", model.ToSaveText());
        profile->WriteKey("SaveData", HashedDict::GetState());
        if (!profile->SaveProfile())
            state.SkipWithError("can't save");
    }
    DataManager::Unload();
}
BENCHMARK(SaveALateGame)->Unit(benchmark::kMillisecond)->UseRealTime();

static std::string Table(int rows)
{
    std::string text = "Weapons,,,,,,,,,\ntext,number,number,number,number,number,number,text,text,text\n"
                       "Id,Damage,Range,Base Cost,Cost Growth,Reload Time,Level,Icon,Template,Name\n";
    // The row number fills several columns: row 3 begins with weapon_3,3,2.5 and ends with
    // WEAPON_NAME_3.
    for (int i = 0; i < rows; ++i)
        text += Format("weapon_{0},{0},2.5,1000,1.07,3,{0},S_Icn_Weapon_{0},Weapons/Tommy/{0},WEAPON_NAME_{0}\n", i);
    return text;
}

static void ReadATableOf500Rows(benchmark::State& state)
{
    std::string text = Table(500);
    std::vector<std::string> faults;
    for (auto _ : state)
        benchmark::DoNotOptimize(CSVData("Weapons", text, faults).RowCount());
}
BENCHMARK(ReadATableOf500Rows)->Unit(benchmark::kMicrosecond);

static void LookUpACell(benchmark::State& state)
{
    std::vector<std::string> faults;
    CSVData table("Weapons", Table(500), faults);
    // 97 and 500 share no factor, so the lookups jump about and visit all 500 rows before one
    // repeats: 97, 194, 291, 388, 485, 82.
    int row = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(table.TryGetColumnValue("costgrowth", row = (row + 97) % 500));
}
BENCHMARK(LookUpACell);
