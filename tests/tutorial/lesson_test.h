/*
 * Puts a player in his city with none but the test's own lessons, and gives short ways to start
 * one and act on it. A test hands step texts to Begin, which wraps them into a lesson, teaches it
 * to the service and fires the event it waits for. Entering the city clears the lessons first and
 * then names two scene objects as targets. Whatever acts on the game also runs it for a moment, so
 * a test can look at the result straight away.
 */
#pragma once

#include "engine/ui/input.h"
#include "engine/ui/rect.h"
#include "game/framework/events/event_manager.h"
#include "game/tutorial/ftue_service.h"
#include "tests/program/game_test.h"

// A player in his city, and lessons of the test's own.
class LessonTest : public GameTest
{
protected:
    LessonTest()
    {
        // Shared by the whole program, so it is set here before the game runs on to the city.
        TutorialState::BypassFTUE = false;
        EnterCity();
    }

    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
        Lessons().SetLessons({});
        Run(0.5);
        Name("Test/Menu", UIPanelIds::HUD, "Menu");
        Name("Test/Music", UIPanelIds::Account_Settings, "Window/Content/Music/Switch");
    }

    static FTUEService& Lessons() { return Service::Get<FTUEService>(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static bool IsOpen(PanelID id) { return Panels().PanelIsActive(id); }
    static bool IsArrowShown() { return Panels().GetPanel<PNL_Darkenator>().IsAnyPointerVisible(); }

    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }
    static void Name(const std::string& target, PanelID panel, std::string_view path)
    {
        SceneObject& part = Part(panel, path);
        part.SetActive(false); // it tells its name when it comes to life
        part.Add<UIDarkenatorTarget>().LookupString = target;
        part.SetActive(true);
    }

    // Each as its file would say it. They are called "0", "1"…, and so are their guids.
    static void Teach(const std::vector<std::string>& files)
    {
        std::vector<FTUE_Data> all;
        for (const std::string& file : files)
        {
            // The texts lie side by side in the vector, so an address less the start is an index:
            // the second text gives 1 and is called "1". The loop must therefore go by reference,
            // not by copy.
            const std::string name = std::to_string(&file - files.data());
            Json members = Json::Parse(file, name, JsonStyle::Content);
            // Set after parsing, so it replaces a guid the text may bring, and HasHad("0") asks
            // for the first lesson taught.
            members.Set("guid", name);
            std::ranges::move(FTUE_Data::Read(members, name), std::back_inserter(all));
        }
        Lessons().SetLessons(std::move(all));
    }
    // One that begins at the text event "Go".
    static std::string Lesson(const std::string& steps, const std::string& others = "")
    {
        // The other members are pasted in front of "Steps" as they are, so they must end with a
        // comma of their own; the steps are the inside of a list, without its brackets.
        return R"({ "TriggerEvent": "Event", "EventName": "Go", )" + others + R"("Steps": [)" + steps + "] }";
    }
    void Begin(const std::string& steps)
    {
        Teach({Lesson(steps)});
        Fire("Go");
    }
    void Fire(std::string_view event)
    {
        EventManager::Fire(event, "a test");
        Run(0.05);
    }
    static bool HasHad(const std::string& lesson) { return Lessons().HasCompletedFTUE(lesson); }

    void Tap(PanelID panel, std::string_view path)
    {
        Input::TouchDown(0, Part(panel, path).Need<Rect>().ScreenArea().Middle());
        // The game runs between down and up, so that it sees the finger held before it is lifted.
        Run(0.03);
        Input::TouchUp(0);
        Run(0.03);
    }
};
