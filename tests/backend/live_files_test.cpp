/*
 * Puts files into a local folder that stands for the server, starts the game and checks which
 * figures are in force. A file passes through the server's list, the download and the tables or
 * settings, where LimitOfCash and MinutesPerCapo read it. The test folder outlives a start, so a
 * second start in the same test meets the save and the downloads of the first. Some tests put
 * their own answer in front of the usual one to delay, break or record it. Such an answer refers
 * to locals of the test, so the usual one has to be put back before they end.
 */
#include "engine/core/content.h"
#include "engine/device/files.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/remote_asset_download_service.h"
#include "game/backend/remote_config_service.h"
#include "game/backend/resources_api.h"
#include "game/backend/server_service.h"
#include "game/city/city_overview_service.h"
#include "game/city/corrupt_politician.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/start/game_settings.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/server/live_files.h"
#include "game/state/csv_loader.h"
#include "game/state/currency_service.h"
#include "game/state/remote_settings_service.h"
#include "game/state/time_service.h"
#include "tests/program/game_test.h"

// What lies in the folder "Live" changes the game.
class LiveFilesTest : public GameTest
{
protected:
    const std::string build = Format("Production/{0}/", CurrentBundleVersion::Version); // what this one reads
    void Put(const std::string& path, std::string_view text) { Files::Write(folder + "/Outside/Live/" + path, text); }
    void Take(const std::string& path) { Files::Delete(folder + "/Outside/Live/" + path); }
    void StartInCity()
    {
        Start();
        RunUntil([&] { return IsInCity(); });
        Run(0.5);
    }

    // Stops much earlier than StartInCity, as soon as one service is complete and the save is
    // there. So a test sees what is in force before the later steps of the start.
    void StartUntilLogin()
    {
        Start();
        RunUntil(
            []
            {
                // The provider doesn't exist yet in the first frames after Start, so it is asked
                // for before its services are.
                return ServiceProvider::Instance() && !ServiceProvider::Instance()->CompletedServices().empty() &&
                       Service::TryGet<SaveGameService>();
            });
    }

    static float MinutesPerCapo() { return SettingsAssets::Get<OfflineEarningsSettings>()->minutesPerCapo; }
    // Reads the limit in the first row, which has to be that of CITY_FREE_CASH, because AdList
    // changes this one. The table is static so that it outlives the call, and the next call
    // replaces it: use the result before calling again.
    static std::string_view LimitOfCash()
    {
        static std::optional<CSVData> table;
        table = CSVLoader::TryGetCSV("Ad_List");
        return table->TryGetColumnValue("limit", 0).value();
    }
    // Gives the shipped table with another limit for free cash. "CITY_FREE_CASH," has 15
    // characters, so the digit after it is replaced. This relies on a shipped limit of 3.
    static std::string AdList(int limit)
    {
        std::string text = Content::ReadText("tables/Ad_List.csv").value();
        return text.replace(text.find("CITY_FREE_CASH,3") + 15, 1, std::to_string(limit));
    }
    static std::string CityList(int startingCash) // of the first city
    {
        std::string text = Content::ReadText("tables/City_List.csv").value();
        // Replaces the first ",120," in the table, five characters with both commas, so 500 gives
        // ",500,". The first city's starting cash has to be the first such value.
        return text.replace(text.find(",120,"), 5, Format(",{0},", startingCash));
    }
};

TEST_F(LiveFilesTest, AFigureChangesWithTheNextStartAndReturnsWithTheOneAfterThat)
{
    // The remark after the closing brace belongs to the test: a file with such a comment still has
    // to be read.
    Put(build + "OfflineEarningsSettings.json", R"({ "minutesPerCapo": 20 } // more for everybody)");
    Put(build + "Ad_List.csv", AdList(5));
    // Lies in the folder of another version. If it were read, the limit would be 6 instead of 5.
    Put("Production/1.4.0/Ad_List.csv", AdList(6));
    Put(build + "JudgeSettings.json", R"({ "PercentIncrease": 80 })");
    Put("values.json", R"({ "values": { "difficulty_mission_cash_multiplier": 0.8 } })");
    StartInCity();
    EXPECT_EQ(MinutesPerCapo(), 20);
    EXPECT_EQ(SettingsAssets::Get("JudgeSettings").As<PoliticianData>()->PercentIncrease, 80);
    EXPECT_EQ(LimitOfCash(), "5");
    EXPECT_EQ(RemoteConfigService::Multiplier("difficulty_mission_cash_multiplier"), 0.8);
    EXPECT_EQ(log.Errors(), "");

    // With the files gone, the next start has to return to the shipped figures and not keep what
    // it downloaded before. A multiplier that nobody sets is 1.
    std::filesystem::remove_all(folder + "/Outside/Live");
    StartInCity();
    EXPECT_EQ(MinutesPerCapo(), 15);
    EXPECT_EQ(LimitOfCash(), "3");
    EXPECT_EQ(RemoteConfigService::Multiplier("difficulty_mission_cash_multiplier"), 1);
}

TEST_F(LiveFilesTest, AGroupGetsItsOwnFiles)
{
    Put(build + "Ad_List.csv", AdList(5));
    Put(build + "AB Tests/Beta/Ad_List.csv", AdList(8));
    // A share of 100 puts everybody into the group, so the test doesn't depend on chance. The
    // group's value and file win over the general ones: 2 over 1, and 8 over 5.
    Put("values.json",
        R"({ "values": { "roses": 1 }, "groups": { "Beta": { "share": 100, "values": { "roses": 2 } } } })");
    StartInCity();
    EXPECT_EQ(RemoteConfigService::SplitTestName(), "Beta");
    EXPECT_EQ(RemoteConfigService::Number("roses", 0), 2);
    EXPECT_EQ(LimitOfCash(), "8");

    StartUntilLogin(); // his group is known
    // Already at this early point the group's file is in force, not the general one with 5.
    EXPECT_EQ(LimitOfCash(), "8");
}

TEST_F(LiveFilesTest, AServerThatIsSlowOrFailsOnceTakesNobodyOutOfHisGroup)
{
    Put(build + "Ad_List.csv", AdList(5));
    Put(build + "AB Tests/Beta/Ad_List.csv", AdList(8));
    Put("values.json", R"({ "groups": { "Beta": { "share": 100 } } })");
    double seconds = 2; // until it answers; below 0 it fails
    Http::LocalAnswer usual;
    // AnswerHere returns the answer that was there before, and the new one passes messages on to
    // it. It is captured by reference because it gets its value only after the lambda is made.
    usual = Http::AnswerHere(LiveFiles::address,
                             [&](Http::Message message) -> Task<HttpResponse>
                             {
                                 HttpResponse response;
                                 response.error = "The server answered with status 500";
                                 // Only what is asked after the login is slow, so the start gets
                                 // as far as usual before it has to wait.
                                 if (ServerService::UserLoggedIn())
                                     co_await Delay(seconds);
                                 if (seconds >= 0)
                                 {
                                     const Task<HttpResponse> answer = usual(message);
                                     response = co_await answer;
                                 }
                                 co_return response;
                             });
    StartInCity();
    // The answer that names his group is still on its way, so the general file holds. Ten seconds
    // later the group's has taken its place.
    EXPECT_EQ(LimitOfCash(), "5");
    Run(10);
    EXPECT_EQ(LimitOfCash(), "8");

    // Now every request fails, before the login too. The start after this one has to know his
    // group all the same.
    seconds = -1;
    StartInCity();
    Http::AnswerHere(LiveFiles::address, usual);
    StartUntilLogin();
    EXPECT_EQ(LimitOfCash(), "8");
}

TEST_F(LiveFilesTest, AllFilesComeIntoForceAtOnce)
{
    StartInCity();
    Put(build + "Ad_List.csv", AdList(5));
    Put(build + "City_List.csv", CityList(500));
    Put(build + "OfflineEarningsSettings.json", R"({ "minutesPerCapo": 20 })");
    double seconds = 0; // each file takes longer than the one before
    Http::LocalAnswer usual;
    usual = Http::AnswerHere(LiveFiles::address,
                             [&](Http::Message message) -> Task<HttpResponse>
                             {
                                 // Only tables and settings are delayed, by 0.2, 0.4 and 0.6
                                 // seconds for the three files. The list and the values come at
                                 // once.
                                 if (message.url.ends_with(".csv") || message.url.ends_with("Settings.json"))
                                     co_await Delay(seconds += 0.2);
                                 const Task<HttpResponse> answer = usual(message);
                                 const HttpResponse response = co_await answer;
                                 co_return response;
                             });
    std::vector<size_t> changes;
    // Notes how many names each event carries, so the list shows both the number of events and
    // their size.
    EventManager::Listen<RemoteTablesEvent>([&](const RemoteTablesEvent& changed)
                                            { changes.push_back(changed.names.size()); });
    // Asks for the files in the middle of the game, without a new start.
    EventManager::Fire(RemoteConfigFetchedEvent{}, std::string("test"));
    // Counts how many of two files are in force. 0 is before and 2 after the change, while 1 would
    // be a mixture, which no frame may show.
    auto inForce = [] { return (LimitOfCash() == "5") + (MinutesPerCapo() == 20); };
    for (int frame = 0; frame < 120; ++frame)
    {
        Step();
        EXPECT_NE(inForce(), 1);
    }
    Http::AnswerHere(LiveFiles::address, usual);
    EXPECT_EQ(inForce(), 2);
    // One event with three names, not three events with one each.
    EXPECT_EQ(changes, std::vector<size_t>{3});
}

TEST_F(LiveFilesTest, WhoeverSignsInSecondPlaysWithoutTheFirstOnesFiles)
{
    Put(build + "Ad_List.csv", AdList(5));
    Put(build + "AB Tests/Beta/Ad_List.csv", AdList(8));
    // The group has a city list but the build has none, so the shipped starting cash of 120 has to
    // return when the group is left.
    Put(build + "AB Tests/Beta/City_List.csv", CityList(500));
    Put(build + "AB Tests/Beta/OfflineEarningsSettings.json", R"({ "minutesPerCapo": 20 })");
    Put("values.json", R"({ "groups": { "Beta": { "share": 100 } } })");
    StartInCity();
    StartInCity(); // his group is known
    const auto& cities = Service::Get<CityOverviewService>();
    ASSERT_EQ(cities.CurrentCitySettings().StartingCash, 500);

    // Without groups, the next one to sign in belongs to none.
    Put("values.json", "{}");
    std::vector<std::string> heard;
    EventManager::Listen<RemoteTablesEvent>([&](const RemoteTablesEvent& changed)
                                            { std::ranges::copy(changed.names, std::back_inserter(heard)); });
    ServerService::SignInAs("Somebody else");
    EventManager::Fire(BootBackToLoginEvent{}, std::string("test"));
    // The event needs a frame to take effect. Without it the wait below could end at once in the
    // city that is being left.
    Step();
    RunUntil([&] { return IsInCity(); });
    ServerService::SignInAs("");
    EXPECT_EQ(cities.CurrentCitySettings().StartingCash, 120);
    EXPECT_EQ(MinutesPerCapo(), 15);
    // The services learn of files that are taken away just as they do of new ones. The event names
    // them in lower case.
    EXPECT_TRUE(std::ranges::count(heard, "city_list.csv"));
    Run(1);
    // The list for everybody still holds for the second one. Only the group's, with 8, is gone.
    EXPECT_EQ(LimitOfCash(), "5");
}

TEST_F(LiveFilesTest, AStartThatFailsWithFilesIsFollowedByTwoWithoutThem)
{
    Put(build + "Ad_List.csv", AdList(5));
    Start();
    // The time is enough for the files to come into force but not to reach the city, which is what
    // makes a start count as failed. The two checks after it make sure of both.
    Run(0.5);
    EXPECT_EQ(LimitOfCash(), "5");
    ASSERT_FALSE(IsInCity());
    Start(); // and this one doesn't count
    Run(0.5);
    // Two starts with the shipped 3, then the same file gets another chance.
    for (const char* limit : {"3", "3", "5"})
    {
        StartInCity();
        EXPECT_EQ(LimitOfCash(), limit);
    }

    // A changed file is tried at once, and its start fails again. If the next one still waited, it
    // would show 3 instead of 4.
    Put(build + "Ad_List.csv", AdList(6));
    Start();
    Run(0.5);
    Put(build + "Ad_List.csv", AdList(4)); // mended: there is nothing to wait for
    StartInCity();
    EXPECT_EQ(LimitOfCash(), "4");
}

TEST_F(LiveFilesTest, WhoeverHasNoBusinessCanAlwaysBuyTheFirstOne)
{
    auto canBuy = []
    {
        const auto& city = Service::Get<CityOverviewService>();
        const double price = city.GetUnlockCost(city.CurrentCitySettings().Buildings.front());
        return CurrencyService::CanAfford(CurrencyTypes::Soft, price);
    };
    // 12 is less than the first business costs, so the game has to raise his cash for him to be
    // able to buy it.
    Put(build + "City_List.csv", CityList(12));
    StartInCity();
    EXPECT_TRUE(canBuy());
    Put("values.json", R"({ "values": { "economy_change_city_first_building_unlock_multiplier": 10 } })");
    StartInCity();
    // The multiplier raises the price of the first business, and his cash follows: ten times the
    // 50 that it costs without the multiplier.
    EXPECT_EQ(CurrencyService::SoftCurrency(), 500);

    std::filesystem::remove_all(folder + "/Outside/Live"); // a save from when such a figure was harmful
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 12);
    // The start reads the save, so the 12 has to be written first.
    SaveGameService::SaveGame();
    StartInCity();
    // He gets what the first business costs, 50, and not the shipped starting cash of 120.
    EXPECT_EQ(CurrencyService::SoftCurrency(), 50);
}

TEST_F(LiveFilesTest, TheLogSaysWhyAFileIsNotTaken)
{
    // Both files hold the same, so only their names can make the difference between the two
    // messages: the first is known to the game but closed to changes, the second is unknown.
    Put(build + "LayerSettings.json", R"({ "layers": [] })");
    Put(build + "LairSettings.json", R"({ "layers": [] })");
    StartInCity();
    EXPECT_TRUE(log.Has(Severity::Error, "LayerSettings.json isn't taken: it can't be changed from outside"));
    EXPECT_TRUE(log.Has(Severity::Error, "LairSettings.json isn't taken: the game has nothing of this name"));
}

TEST_F(LiveFilesTest, WithoutFilesNobodyWaits)
{
    Start();
    // The provider has to exist before one can listen to it, and the listener has to be there
    // before the service is complete.
    while (!ServiceProvider::Instance())
        Step();
    // Starts above the allowed 0.1, so the test also fails if the service never reports.
    float seconds = 1;
    ServiceProvider::Instance()->OnServiceInitEssentialsComplete.Add(
        [&](Object& service, float took)
        {
            if (dynamic_cast<RemoteSettingsService*>(&service))
                seconds = took;
        });
    RunUntil([&] { return IsInCity(); });
    EXPECT_LT(seconds, 0.1);
}

TEST_F(LiveFilesTest, NoFileLeavesTheFolderOrTheServer)
{
    const std::string good = LiveFiles::address + ("Dunmarrow/" + build + "Ad_List.csv");
    // Each case has one thing wrong: the first two a location outside the folder, the last two an
    // address that isn't the server's. The other half is good, so each check is tested alone.
    for (const auto& [location, url] :
         {std::pair<std::string, std::string>{"../SaveData/default.data/" + build + "Ad_List.csv", good},
          {"/tmp/" + build + "Ad_List.csv", good},
          {"Dunmarrow/" + build + "Ad_List.csv", "https://api.localhost.example/live/Ad_List.csv"},
          {"Dunmarrow/" + build + "Ad_List.csv", "file:///etc/passwd"}})
    {
        Json file = Json::Members{{"location", location}, {"size", 10}, {"lastModified", "1"}, {"url", url}};
        Json list = Json::NewObject();
        list.Set("data", Json::Array{file});
        EXPECT_TRUE(ResourcesAPI::ReadList(list.Dump()).empty()) << location << url;
        file.Set("location", "Dunmarrow/" + build + "Ad_List.csv");
        file.Set("url", good);
        list.Set("data", Json::Array{file});
        // The same entry with both halves good is taken. So it was the one bad half that emptied
        // the list, not the size or the date.
        EXPECT_EQ(ResourcesAPI::ReadList(list.Dump()).size(), 1u);
    }
}

TEST_F(LiveFilesTest, AServerThatFailsOrKeepsSilentStopsNobody)
{
    Put(build + "Ad_List.csv", AdList(5));
    bool isBroken = true, isSilent = false;
    Http::LocalAnswer usual;
    usual = Http::AnswerHere(LiveFiles::address,
                             [&](Http::Message message) -> Task<HttpResponse>
                             {
                                 if (isSilent)
                                     co_await Delay(1e9);
                                 const bool isFile = message.url.ends_with(".csv");
                                 HttpResponse response;
                                 response.error = "The server answered with status 500";
                                 // While it is broken only the tables fail. The list still comes,
                                 // so the game knows of a file that it can't get.
                                 if (!isBroken || !isFile)
                                 {
                                     const Task<HttpResponse> answer = usual(message);
                                     response = co_await answer;
                                 }
                                 co_return response;
                             });
    StartInCity();
    EXPECT_EQ(LimitOfCash(), "3");
    isBroken = false; // what failed is asked for again
    StartInCity();
    EXPECT_EQ(LimitOfCash(), "5");
    isSilent = true;
    StartInCity();
    // The file was downloaded by the start before, but without an answer from the server the
    // shipped limit holds.
    EXPECT_EQ(LimitOfCash(), "3");
    Http::AnswerHere(LiveFiles::address, usual);
}

TEST_F(LiveFilesTest, WhatADeveloperUploadsHoldsFromTheNextStartOn)
{
    StartInCity();
    std::vector<std::string> headers;
    Http::LocalAnswer usual;
    usual = Http::AnswerHere(LiveFiles::address,
                             [&](Http::Message message)
                             {
                                 // Keeps the headers of the last request only, and copies them
                                 // before the message is moved on.
                                 headers = message.headers;
                                 return usual(std::move(message));
                             });
    // The token is in the environment only while the upload runs.
    setenv("DUNMARROW_UPLOAD_TOKEN", "open sesame", 1);
    const auto settings = SettingsAssets::Get<OfflineEarningsSettings>();
    settings->minutesPerCapo = 25;
    const Task<bool> upload = ResourcesAPI::UploadFile({.FilePath = "Assets/Settings/OfflineEarningsSettings.asset",
                                                        .Settings = settings,
                                                        .VersionNumber = std::string(CurrentBundleVersion::Version),
                                                        .ReleaseEnvironment = EReleaseEnvironment::Production});
    Run(0.1);
    unsetenv("DUNMARROW_UPLOAD_TOKEN");
    Http::AnswerHere(LiveFiles::address, usual);
    // The 25 is still in memory. It is taken back here so that it can only come from the uploaded
    // file after the next start.
    settings->ReturnToShipped();
    EXPECT_TRUE(upload.Result());
    EXPECT_EQ(headers, std::vector<std::string>{"api: open sesame"});
    // The token goes to the server in a header, but no line of the log may show it.
    EXPECT_TRUE(
        std::ranges::none_of(log.Lines(), [](const auto& line) { return line.text.find("sesame") != line.text.npos; }));
    // An upload lands under "_Sandboxes", in a "Settings" folder and as JSON, not under the path
    // of the asset. The next start reads it from there.
    EXPECT_TRUE(std::filesystem::exists(folder + "/Outside/Live/_Sandboxes/" + build +
                                        "Settings/OfflineEarningsSettings.json"));
    StartInCity();
    EXPECT_EQ(MinutesPerCapo(), 25);

    // A path that climbs out of the folder is refused: the upload ends with false instead of
    // writing over the save.
    const Task<bool> outside = ResourcesAPI::UploadFile("../../SaveData/default.data", "default.data", "gone");
    Run(0.1);
    EXPECT_FALSE(outside.Result());
    Take("_Sandboxes/" + build + "Settings/OfflineEarningsSettings.json");
    StartInCity();
    EXPECT_EQ(MinutesPerCapo(), 15);
}

TEST_F(LiveFilesTest, FilesThatAreOutOfDateAreDownloadedAnew)
{
    Put(build + "Ad_List.csv", AdList(5));
    StartInCity();
    EXPECT_TRUE(ResourcesAPI::GetOutOfDateFiles().empty());
    Put(build + "Ad_List.csv", AdList(4));
    // A change on the server is noticed only when the list is fetched again. Nobody waits for the
    // task, so the game runs on for a moment to let it finish.
    ResourcesAPI::GetItemList().Forget();
    Run(0.1);
    EXPECT_EQ(ResourcesAPI::GetOutOfDateFiles().size(), 1u);
    const Task<> update = ResourcesAPI::UpdateOutOfDateFiles();
    Run(0.1);
    EXPECT_TRUE(update.IsDone());
    EXPECT_TRUE(ResourcesAPI::GetOutOfDateFiles().empty());
}

TEST_F(LiveFilesTest, AStartDownloadsTheFoldersOfTheFilter)
{
    Put(build + "AB Tests/Beta/Ad_List.csv", AdList(8)); // he is in no group
    Put("Production/1.4.0/Ad_List.csv", AdList(6));
    Put("Staging/1.5.0/Ad_List.csv", AdList(7));
    // Looks into the folder of the downloads, which shows what was fetched whether or not it is in
    // force.
    auto isHere = [&](const std::string& path)
    { return std::filesystem::exists(folder + "/ResourcesAPI_Data/Dunmarrow/" + path); };
    StartInCity();
    EXPECT_FALSE(isHere(build + "AB Tests/Beta/Ad_List.csv")) << "nobody asks for it";

    Start();
    // Set between Start and the first frames that follow, before the files are asked for. Only the
    // folder "AB Tests" is expected to come: the first entry is for another environment, "Nowhere"
    // doesn't exist, and "Staging" isn't part of Production though it is named there.
    SettingsAssets::Get<ResourcesFilter>()->filters = {
        {"Staging", {"Dunmarrow/Production/1.4.0"}},
        {"Production", {"Dunmarrow/Nowhere", "Dunmarrow/" + build + "AB Tests", "Dunmarrow/Staging"}}};
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(isHere(build + "AB Tests/Beta/Ad_List.csv"));
    EXPECT_FALSE(isHere("Production/1.4.0/Ad_List.csv"));
    EXPECT_FALSE(isHere("Staging/1.5.0/Ad_List.csv"));
    EXPECT_EQ(LimitOfCash(), "3") << "it is only downloaded";
}

TEST_F(LiveFilesTest, ArtOfTheNextPlacesIsReadAhead)
{
    isSeen = true;
    StartInCity();
    const auto& service = Service::Get<RemoteAssetDownloadService>();
    std::set<std::string> read;
    // Notes the address in each frame until there is nothing left to read. The limit on frames
    // keeps a download that never ends from holding up the test, and the check after the loop
    // reports it.
    for (int frame = 0; frame < 20'000 && service.CurrentDownloadAddress() != "None"; ++frame)
    {
        read.insert(service.CurrentDownloadAddress());
        Step();
    }
    EXPECT_EQ(service.CurrentDownloadAddress(), "None");
    EXPECT_TRUE(read.contains(Service::Get<CityOverviewService>().NextCityData().TemplateAddress));
    EXPECT_TRUE(read.contains(Service::Get<CityOverviewService>().NextCityData().Buildings[0].BuildingTypeIconAddress));
    EXPECT_TRUE(read.contains("mansion/house"));
    EXPECT_EQ(log.Text(Severity::Warning), "");
}
