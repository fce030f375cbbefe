#include "game/program/program.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/app_focus.h"
#include "engine/device/file_lock.h"
#include "engine/device/file_owners.h"
#include "engine/device/files.h"
#include "engine/device/log_file.h"
#include "engine/device/preferences.h"
#include "engine/device/web_browser.h"
#include "engine/loop/background.h"
#include "engine/loop/time.h"
#include "engine/outside/reminders.h"
#include "engine/outside/reports.h"
#include "engine/scene/templates.h"
#include "engine/ui/input.h"
#include "engine/ui/screen.h"
#include "game/backend/server_service.h"
#include "game/devtools/balance_bot/bot_folder.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/framework/start/tracking_consent.h"
#include "game/framework/states/async_state.h"
#include "game/hud/audio_components.h"
#include "game/narrative/narrative_controller.h"
#include "game/program/display.h"
#include "game/records/current_bundle_version.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/server/back_end.h"
#include "game/state/data_manager.h"
#include "game/state/save_game_service.h"
#include "game/state/save_text.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/screens/start_screens.h"
#include "game/ui/texts/loc_manager.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <future>
#include <limits>
#include <malloc.h>
#include <thread>

// Two games would overwrite each other's save.
static FileLock dataLock;

void Program::LetGoOfDataFolder()
{
    dataLock = {};
}

// No frame comes any more, so nothing is sent: this has to be over before anybody ends the program by force.
static void SaveWithoutDisplay()
{
    if (Service::TryGet<SaveGameService>())
    {
        EventManager::FireGuarded(GameEndingEvent{}, std::string("Program"));
        Service::Get<SaveGameService>().SaveForOtherDevices().Forget();
        SaveGameService::FinishWriting();
        Preferences::FinishWriting();
    }
    Program::LetGoOfDataFolder();
}

// He couldn't play the player's game, and the player couldn't play it after him.
static void KeepRootOut()
{
    for (const std::string& folder : {Files::DataFolder(), BackEnd::Folder()})
        if (const auto other = FileOwners::FindOwnerWhomRootWouldLockOut(folder))
            throw InvalidOperationError(Format("The game doesn't run as root where {0} belongs to {1}: start it "
                                               "without sudo.",
                                               other->path, other->owner));
}

// Accounts lie where the player has said last: elsewhere he would find another game.
static constexpr std::string_view accountsFolderKey = "OutsideFolder";

static std::string FindAccountsFolder(const std::string& named)
{
    Preferences::Reload();
    if (named.empty())
        return Preferences::GetText(accountsFolderKey);
    const std::filesystem::path folder = std::filesystem::absolute(named) / "";
    return folder.lexically_normal().parent_path(); // the same with a slash behind it and without
}

// It is made only for whoever names it for the first time on this device. Later it may lie on a drive that isn't there.
static void RememberAccountsFolder(const std::string& named)
{
    if (named.empty())
        return;
    const std::string folder = BackEnd::Folder(), isKnownKey = Format("{0} {1}", accountsFolderKey, folder);
    try
    {
        if (folder != Preferences::GetText(accountsFolderKey) && !Preferences::HasKey(isKnownKey))
            BackEnd::MakeFolder();
    }
    catch (const FileError& error)
    {
        return Log::Warning(error.what()); // the next start tries again
    }
    Preferences::SetInt(isKnownKey, 1);
    Preferences::SetText(accountsFolderKey, folder);
    Preferences::KeepTwice(accountsFolderKey);
}

Program::Program(const ProgramOptions& options) : options(options)
{
    mallopt(M_MMAP_THRESHOLD, 1 << 20);   // the memory of large pictures goes back to the system with them
    mallopt(M_TRIM_THRESHOLD, 256 << 20); // the rest stays: each frame needs it again
    const bool isPerson = options.bot.profile.empty();
    if (options.tools)
        tools.emplace(options.dataFolder);
    Log::SetMinimumSeverity(options.log.value_or(isPerson ? Severity::Info : Severity::Warning));
    Files::SetDataFolder(options.dataFolder.empty() ? Files::DesktopDataFolder("dunmarrow") : options.dataFolder);
    BackEnd::SetFolder(FindAccountsFolder(options.outsideFolder));
    KeepRootOut();
    if (!isPerson)
    {
        BotRun::Begin(options.bot);
        BotFolder::Take(options.dataFolder);
    }
    const std::string reason = FindObstacle();
    isRefused = !reason.empty();
    if (isRefused)
    {
        if (options.headless)
            throw InvalidOperationError(reason);
        Log::Error(reason);
        this->options.size = {960, 540};
    }
    else
    {
        const std::string build = Format("Dunmarrow {0}, built {1} from {2}", CurrentBundleVersion::Version,
                                         CurrentBundleVersion::BuildDate, VersionNumber::SSH_ID);
        LogFile::Open(build);
        if (isPerson)
            Reports::Open(build);
    }
    Preferences::Reload(); // another game may have written them until it let go of the folder
    if (!isRefused)
        RememberAccountsFolder(options.outsideFolder);
    if (isPerson && !isRefused)
        SaveText::TakeOverFromBalanceBot();
    if (options.headless)
        WebBrowser::SetOpener([](const std::string& address) { Log::Info("Opens " + address); });
    else
    {
        Time::FollowSystemClock();
        sound = SoundDevice::Open();
    }
    if (tools)
        Time::FollowGame(Time::DeviceUtc()); // a save knows better how late it is
    Window::OnDisplayLost(&SaveWithoutDisplay);
    if (!options.headless || !options.screenshot.empty())
        display = std::make_unique<Display>(this->options);
    Screen::SetSeen(display != nullptr);
    if (isPerson && !tools && !isRefused) // with them it stays the automated player's, too
        BotFolder::Leave(Files::DataFolder());
    Begin();
}

Program::~Program()
{
    Leave();
    Screen::SetSeen(true); // as it was before
}

Task<> Program::SaveHere()
{
    Task<> saved;
    if (Service::TryGet<SaveGameService>())
    {
        EventManager::FireGuarded(GameEndingEvent{}, std::string("Program"));
        saved = Service::Get<SaveGameService>().SaveForOtherDevices();
        SaveGameService::FinishWriting();
    }
    if (display)
        display->RememberWindow();
    Preferences::FinishWriting();
    return saved;
}

void Program::Leave()
{
    if (std::exchange(hasLeft, true))
        return;
    loop.Quit();
    Input::ReleaseAll(); // what he did last would happen only after the save
    PlaySession::End();
    const Task<> saved = isRefused ? Task<>() : SaveHere();
    if (onSaved)
        onSaved(isRefused ? 2 : 0);
    if (isRefused)
        return;
    for (constexpr double frame = 0.005; !saved.IsDone(); loop.Step(frame))
        if (Time::FollowsSystemClock())
            std::this_thread::sleep_for(std::chrono::duration<double>(frame));
    Reminders::Close();
    Preferences::FinishWriting();
    world.Clear();
    SaveGameService::FinishWriting(); // leaving the city saves, too
    Reports::Close();
    DataManager::Unload();
    LetGoOfDataFolder();
}

// None while their drive hangs: the game starts all the same, and tells him that nobody answers.
static std::optional<FileOwners::OwnedFile> FindClosedAccount()
{
    static constexpr std::chrono::seconds patience{3};
    auto look = [folder = BackEnd::Folder()] { return FileOwners::FindClosed(folder, {"accounts.lock", "Accounts"}); };
    auto task = std::make_shared<std::packaged_task<std::optional<FileOwners::OwnedFile>()>>(look);
    auto found = task->get_future();
    Background::Add([task] { (*task)(); }, Background::Drive::Others);
    return found.wait_for(patience) == std::future_status::ready ? found.get() : std::nullopt;
}

static std::optional<FileOwners::OwnedFile> FindClosedFile()
{
    auto closed =
        FileOwners::FindClosed(Files::DataFolder(), {"running.lock", "preferences.json", "Secrets", "SaveData"});
    return closed ? closed : FindClosedAccount();
}

// Or tells why it can't. It may lie on a card that isn't there: what the game wrote meanwhile would replace what that
// holds.
static std::string MakeDataFolder()
{
    const std::string& folder = Files::DataFolder();
    try
    {
        Files::CreateFolder(folder);
        return "";
    }
    catch (const FileError& error)
    {
        Log::Warning(error.what());
        const bool isFull = error.IsFullDisk();
        StartObstacleMessage::title = isFull ? "Save_Failed_Title" : "Start_NoFolder_Title";
        StartObstacleMessage::body = {isFull ? "Start_FullDisk_Body" : "Start_NoFolder_Body", {folder}};
        return Format("There is no data folder {0}, and {1}", folder, isFull ? "the disk is full" : "it can't be made");
    }
}

// Why the game can't begin, for the log. The player reads it in his language.
std::string Program::FindObstacle()
{
    if (const auto closed = FindClosedFile())
    {
        StartObstacleMessage::title = "Start_ClosedFile_Title";
        StartObstacleMessage::body = {"Start_ClosedFile_Body", {closed->path, closed->owner}};
        return Format("{0} belongs to {1} and can't be read", closed->path, closed->owner);
    }
    if (const std::string obstacle = MakeDataFolder(); !obstacle.empty())
        return obstacle;
    if (!LockDataFolder())
    {
        StartObstacleMessage::title = "Start_AlreadyRunning_Title";
        StartObstacleMessage::body = "Start_AlreadyRunning_Body";
        return "A game is already running with the data folder " + Files::DataFolder();
    }
    return "";
}

bool Program::LockDataFolder()
{
    LetGoOfDataFolder(); // a start that failed still has it
    try
    {
        dataLock = FileLock::TryTake(Files::DataFolder() + "/running.lock");
        return bool(dataLock);
    }
    catch (const FileError& error)
    {
        Log::Warning(error.what()); // a full disk: he can play all the same
        return true;
    }
}

void Program::Begin()
{
    ApplyKeptVolumes();
    LocManager::SetLanguageOfThisRun(options.language);
    if (isRefused)
        world.LoadScene("SCN_StartObstacle").Forget();
    else if (options.scene.empty())
        GameFrameworkBootstrapper::StartGame().Forget();
    else
        world.LoadSceneFile(options.scene).Forget();
}

int Program::Run()
{
    while (!loop.IsQuitting() && (options.runSeconds == 0 || Time::Now() < options.runSeconds))
    {
        Step((options.headless ? HeadlessFrame() : WaitForFrame()) * options.speed);
        if (options.headless && GameFrameworkBootstrapper::StartFailed())
            loop.Quit(); // nobody is there to read the message
        if (!options.bot.profile.empty())
            BotRun::Update();
    }
    if (!options.screenshot.empty())
        SaveScreenshot(options.screenshot);
    std::string end = WhereItEnded();
    if (!options.bot.profile.empty())
        return EndBotRun();
    Leave();
    if (!options.headless)
        return isRefused ? 2 : 0;
    std::printf("%s\n", end.c_str());
    return Log::ErrorCount() > 0 ? 1 : 0;
}

// Whoever wants to know why he got no further sees what he had before him.
int Program::EndBotRun()
{
    const int code = BotRun::Finish();
    if (BotRun::GotStuck())
    {
        if (!display)
        {
            display = std::make_unique<Display>(options);
            Screen::SetSeen(true);
            BotRun::ShowFighters();
            loop.Step(0.5); // they take up their positions
        }
        SaveScreenshot(Files::DataFolder() + "/stuck.png");
    }
    Leave();
    return code;
}

// Developers save a picture of what they see with Shift and S.
static bool WantsScreenshot()
{
    return DebugAdID::WasKeyPressed("S") && Input::WasPressedWithShift("S");
}

void Program::CaptureScreenshot()
{
    const std::string time = ToText(DateTime{Time::SystemLocal()}, "yyyyMMdd_HHmmss");
    const std::string path = Format("{0}/Screenshot_{1}.png", Files::DataFolder(), time);
    Log::Info("Screenshot saving to: " + path);
    SaveScreenshot(path);
}

static bool IsLoadingScreenUp()
{
    const auto* panels = Service::TryGet<DunmarrowUIPanelService>();
    return panels && (panels->ActivePanels().Contains(UIPanelIds::Splash) ||
                      panels->ActivePanels().Contains(UIPanelIds::Loading));
}

static bool IsViewCovered()
{
    const auto& panels = Service::Get<DunmarrowUIPanelService>();
    return panels.PanelsAnimating() || IsLoadingScreenUp() || panels.PanelIsActive(UIPanelIds::Fade);
}

// Whether there is a place to come back to, and to be seen: a city, his house, a fight. What only leads there is none.
bool Program::HasArrived() const
{
    if (isRefused || !options.scene.empty())
        return !world.SceneName().empty();
    const auto* place = GameFSM::Exists() ? dynamic_cast<const StateMachine*>(GameFSM::FSM().CurrentState()) : nullptr;
    return place && place->Name() != "Login" && !dynamic_cast<const AsyncState*>(place->CurrentState()) &&
           !IsViewCovered();
}

// He looks at another window. The frames go on until the back end has what he did last. An upload that is open would
// keep his other devices from theirs.
bool Program::IsSavingUnseen()
{
    if (!std::exchange(isUnseen, true) && Service::TryGet<SaveGameService>())
        savedUnseen = Service::Get<SaveGameService>().SaveForOtherDevices();
    return !savedUnseen.IsDone() || BackEnd::IsUploadOpen();
}

bool Program::IsPlayerThere() const
{
    if (BalanceBot::IsBalanceBotRunning)
        return true;
    const NarrativeController* dialogues = NarrativeController::Instance();
    const bool isInPlace = CitySceneState::SceneActive || MansionSceneState::SceneActive; // else he fights, or waits
    const bool isWatching = !isInPlace || DoNotDisturb::IsWished() || (dialogues && dialogues->HoldsPlayer());
    const double patience = isWatching ? 600 : 120; // he may have fallen asleep
    return AppFocus::HasFocus() && !Input::IsUntouchedFor(patience);
}

void Program::Step(double seconds)
{
    if (display && !display->HandleInput())
        loop.Quit();
    if (BalanceBot::IsBalanceBotRunning) // he plays on while nobody looks
        AppFocus::Set(true);
    if (AppFocus::HasFocus())
        isUnseen = false;
    // Places wait for the player; the clock tells them later how long he was away.
    const bool goesOn = AppFocus::HasFocus() || !HasArrived() || IsSavingUnseen();
    if (goesOn)
        Advance(seconds, options.headless ? std::numeric_limits<double>::infinity() : 1.0 / 30);
    if (options.headless) // nobody sees its frames but the last one
        return;
    display->AllowDarkScreen(!IsPlayerThere());
    if (Reminders::Update())
        display->Raise();
    if (goesOn || display->IsOutdated())
        Draw();
}

// Everybody acts once a step, so a fight would be harder for whoever has a slow machine, or wants it to be fast. But a
// loading screen is seen before anything is loaded behind it, and again after each part.
void Program::Advance(double seconds, double longestStep)
{
    const double gameSeconds = seconds * std::max(1.0f, Time::Scale());
    const bool wasLoading = IsLoadingScreenUp();
    const int steps = wasLoading ? 1 : std::max(1, int(std::ceil(gameSeconds / longestStep - 0.01)));
    for (int i = 1; i <= steps && !loop.IsQuitting() && IsLoadingScreenUp() == wasLoading; ++i)
    {
        loop.Step(seconds / steps, steps - i);
        if (display && WantsScreenshot())
            CaptureScreenshot();
    }
}

void Program::Draw()
{
    display->Draw();
}

void Program::SaveScreenshot(const std::string& file)
{
    display->SaveScreenshot(file);
}

double Program::HeadlessFrame() const
{
    return options.bot.profile.empty() ? 1.0 / Time::TargetFrameRate() : BotRun::FrameSeconds();
}

double Program::WaitForFrame()
{
    static constexpr int unwatchedFrameRate = 20;
    double due = lastFrame + 1.0 / (IsPlayerThere() ? Time::TargetFrameRate() : unwatchedFrameRate);
    if (double early = due - Time::SinceStart(); early > 0.001)
        std::this_thread::sleep_for(std::chrono::duration<double>(early - 0.001));
    double now = Time::SinceStart();
    double took = lastFrame == 0 ? 0 : now - lastFrame;
    lastFrame = now;
    return std::min(took, 0.25); // after a stall or a sleep the game goes on where it was
}

std::string Program::WhereItEnded() const
{
    std::string services;
    if (ServiceProvider* provider = ServiceProvider::Instance())
        services =
            Join(provider->CompletedServices(), ", ", [](const auto& service) { return service->GetClass().Name(); });
    return "Services: " + services + "\n" + (GameFSM::Exists() ? GameFSM::FSM().CurrentStatePath() : "<None>");
}
