#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_graph.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/program/game_test.h"

#include <map>

// A newcomer who is taught. He presses only what an arrow points at, or what is green or orange, and closes what has
// neither. He reads each line, while the game goes on.
class NewcomerTest : public GameTest
{
protected:
    NewcomerTest()
    {
        TutorialState::BypassFTUE = false;
        RunUntil([&] { return IsInCity(); });
        EventManager::Listen("OnShootoutWon", [this](const AnyValue&) { Note("victory", true); });
    }

    static FTUEService& Lessons() { return Service::Get<FTUEService>(); }
    static PNL_Darkenator& Overlay()
    {
        return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Darkenator>(UIPanelIds::Darkenator);
    }

    void Pass(double seconds)
    {
        for (double end = played + seconds; played < end; played += frame)
            program->Step(frame);
    }

    // Whoever presses a line away has read it.
    void Read()
    {
        static constexpr double wordsPerSecond = 3.3;
        const Ref<NarrativeGraph>& line = NarrativeController::Instance()->CurrentDialogueScene();
        if (!line || line->GraphName() == lastLine)
            return;
        lastLine = line->GraphName();
        ++linesRead[lastLine];
        const std::string text = LocManager::GetTextViaLocHashID(LocID(lastLine));
        Pass(double(1 + std::ranges::count(text, ' ')) / wordsPerSecond);
    }

    static bool FollowArrow()
    {
        if (!Overlay().IsAnyPointerVisible())
            return false;
        for (const Ref<UIDarkenatorTarget>& target : PNL_Darkenator::DarkenatorTargets())
            if (const auto area = target ? target->ScreenArea() : std::nullopt)
            {
                Pointer::Tap(area->Middle());
                return true;
            }
        return false;
    }

    static bool LooksInviting(const SceneObject& object)
    {
        for (const Image* image : object.FindAll<Image>(false))
            if (image->PictureName() == "button_green" || image->PictureName() == "button_orange")
                return true;
        return false;
    }
    static bool PressColourfulButton()
    {
        for (const Button* button : World::Current().FindAll<Button>(false))
            if (LooksInviting(button->GetObject()) && Finger::CanReach(button->GetObject()))
            {
                Pointer::Tap(button->GetObject());
                return true;
            }
        return false;
    }

    void Act()
    {
        Read();
        if (!FollowArrow() && !PressColourfulButton() && StatePath().starts_with("CityOverview"))
        {
            Input::KeyDown("Escape");
            Input::KeyUp("Escape");
        }
        Pass(secondsToPress);
        Note("business", CityOverviewService::CityScene() && CityOverviewService::CityScene()->IsAnyBuildingOwned());
        Note("runs by itself", CityOverviewService::CityScene() && RunsByItself());
    }
    void Note(const std::string& what, bool isSo)
    {
        if (isSo)
            firsts.try_emplace(what, played);
    }
    static bool RunsByItself()
    {
        const auto& businesses = CityOverviewService::CityScene()->PurchasableBuildings();
        return std::ranges::any_of(businesses, [](const auto& business)
                                   { return business->IsOwned() && business->IsCapoLevelRequirementMet(); });
    }

    static constexpr double frame = 1.0 / 20;
    static constexpr double secondsToPress = 1.5;
    double played = 0;
    std::string lastLine;
    std::map<std::string, int> linesRead;
    std::map<std::string, double> firsts;
};

TEST_F(NewcomerTest, WhoFollowsTheArrowsWinsAFightAndHearsEachLineOnce)
{
    while (!firsts.contains("victory") && played < 900)
        Act();
    EXPECT_LE(firsts["business"], 10);
    EXPECT_LE(firsts["runs by itself"], 5 * 60);
    EXPECT_LE(firsts["victory"], 8 * 60);
    for (const char* line : {"Tutorial_Cafe", "Tutorial_Counter", "Tutorial_Roses", "Tutorial_Red", "Tutorial_Duck"})
        EXPECT_EQ(linesRead[line], 1) << line;
    for (const auto& [line, times] : linesRead)
        EXPECT_EQ(times, 1) << line;
    EXPECT_EQ(log.Count(Severity::Error), 0);
}
