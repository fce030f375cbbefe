#pragma once

#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/sound/sound_device.h"
#include "game/program/developer_tools.h"
#include "game/program/options.h"

#include <functional>
#include <memory>

class Display;

// The game as a whole: one frame after the other, with a window or without.
class Program
{
public:
    explicit Program(const ProgramOptions& options);
    ~Program();

    // Until the player quits or the time is over. Returns the exit code: 1 when a headless run logged an error.
    int Run();

    // Called with the exit code once all is written on this device. What follows may hang, and may be ended by force.
    void OnSaved(std::function<void(int code)> callback) { onSaved = std::move(callback); }
    // Another game may begin there, whatever still holds this process. Any thread may call it.
    static void LetGoOfDataFolder();

    void Step(double seconds);                        // one picture, and what happens until then:
    void Advance(double seconds, double longestStep); // in steps of the game that take no longer than that
    void Draw();                                      // what a window shows after each
    void SaveScreenshot(const std::string& file);     // a PNG, if the options ask for any

    // He plays, or watches what goes on by itself. Without him the screen may go dark, and shows fewer pictures.
    bool IsPlayerThere() const;

private:
    std::string FindObstacle(); // none when the game can begin
    bool LockDataFolder();      // false when another game plays there
    void Begin();
    bool HasArrived() const;
    bool IsSavingUnseen();
    int EndBotRun();
    double HeadlessFrame() const;
    double WaitForFrame();            // how long the last one took, in real time
    std::string WhereItEnded() const; // for headless runs: the services and the state of the game
    void CaptureScreenshot();
    void Leave();      // saves, and lets go of everything
    Task<> SaveHere(); // at once; the task ends when other devices can have it, or don't get it

    ProgramOptions options;
    std::optional<DeveloperTools> tools;
    bool isRefused = false;             // it only says why it can't begin, and leaves the data folder alone
    std::unique_ptr<SoundDevice> sound; // none when nobody listens
    FrameLoop loop;
    World world;
    std::unique_ptr<Display> display; // none when nobody looks
    std::function<void(int code)> onSaved;
    bool hasLeft = false;
    bool isUnseen = false; // he looks at another window
    Task<> savedUnseen;
    double lastFrame = 0;
};
