/*
 * Plays the opening of the game as three kinds of newcomer and checks how soon each owns a
 * business, has one that runs by itself and wins a shootout. WinAFight repeats Act until the
 * victory or 900 seconds: read the current line, do one thing, let time pass, note what has been
 * reached. Reading and waiting both go through Pass, which moves the program and the clock
 * together, so both cost game time. The checks at the end rest on linesRead and firsts.
 */
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_graph.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/program/game_test.h"

#include <map>

// Three newcomers who are taught. Each presses what is green or orange, and closes a screen that has neither. One also
// does whatever an arrow points at; one is always ahead of the arrows; one never follows them. They read each line,
// while the game goes on.
enum class Newcomer
{
    FollowsArrows,
    IsAhead,
    IgnoresArrows
};

class NewcomerTest : public GameTest
{
protected:
    // The clock starts in the city, because played counts only what Pass steps. A victory is noted
    // at the moment its event comes, not at the end of a turn.
    NewcomerTest()
    {
        TutorialState::BypassFTUE = false;
        RunUntil([&] { return IsInCity(); });
        EventManager::Listen("OnShootoutWon", [this] { Note("victory", true); });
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
        // A line is read once while it stays. lastLine is kept when no line is shown, so the same
        // line coming straight back isn't counted again, but one that returns after another is.
        if (!line || line->GraphName() == lastLine)
            return;
        lastLine = line->GraphName();
        ++linesRead[lastLine];
        const std::string text = LocManager::GetTextViaLocHashID(LocID(lastLine));
        // Words are the spaces plus one: nine spaces make ten words, about 3 seconds.
        Pass(double(1 + std::ranges::count(text, ' ')) / wordsPerSecond);
    }

    static const UIDarkenatorTarget* PointedAt()
    {
        const auto& targets = PNL_Darkenator::DarkenatorTargets();
        return PNL_Darkenator::Get().IsAnyPointerVisible() && !targets.empty() ? targets.front().Get() : nullptr;
    }

    // Beside it, if he doesn't want to.
    bool AnswerLesson()
    {
        const UIDarkenatorTarget* target = PointedAt();
        // While the screen isn't dark he can leave the arrow alone and do something else. The
        // other two tap the target itself, even the one who is ahead.
        if (!target || (who == Newcomer::IgnoresArrows && !TutorialState::IsScreenDark))
            return false;
        const glm::vec2 corner{40, 40};
        Pointer::Tap(who == Newcomer::IgnoresArrows ? corner : target->ScreenArea()->Middle());
        return true;
    }

    // Who follows the arrows leaves what is small and round over a house to them.
    bool LooksInviting(const SceneObject& object) const
    {
        // Both names are settled before any picture is looked at, so the colour of these buttons
        // doesn't matter.
        if (object.name == "Free")
            return who != Newcomer::FollowsArrows;
        if (object.name == "Single") // he improves his houses once a minute
            return who == Newcomer::IgnoresArrows && played > lastImproved + 60;
        for (const Image* image : object.FindAll<Image>(false))
        {
            const std::string& picture = image->statePicture.empty() ? image->PictureName() : image->statePicture;
            if (picture == "button_green" || picture == "button_orange")
                return true;
        }
        return false;
    }
    // What lies below an open screen is out of mind.
    static bool IsInSight(const SceneObject& object)
    {
        const UIPanel* panel = object.FindInParents<UIPanel>();
        // A button outside any panel counts only while nothing is open.
        return !Doorman::IsAnythingOpen() || (panel && Doorman::IsScreen(panel->PanelId()));
    }
    bool IsUnwanted(const SceneObject& object) const
    {
        const UIDarkenatorTarget* target = PointedAt();
        return who == Newcomer::IgnoresArrows && target && &target->GetObject() == &object;
    }
    bool PressColourfulButton()
    {
        for (const Button* button : World::Current().FindAll<Button>(false))
            if (LooksInviting(button->GetObject()) && IsInSight(button->GetObject()) &&
                !IsUnwanted(button->GetObject()) && Finger::CanReach(button->GetObject()))
            {
                lastPressed = button->GetObject().name;
                if (lastPressed == "Single")
                    lastImproved = played;
                Pointer::Tap(button->GetObject());
                return true;
            }
        return false;
    }

    static void PressEscape()
    {
        Input::KeyDown("Escape");
        Input::KeyUp("Escape");
    }
    // After a "+": a confirmation needs somebody.
    bool ChooseSomebody()
    {
        // The name is taken out as it is asked for, so one press of "Free" gives one try; without
        // an empty card the turn goes on to the buttons. If a lesson is answered first, the name
        // waits for a later turn.
        if (std::exchange(lastPressed, "") != "Free")
            return false;
        for (const Ref<UI_CapoSelectElement>& card :
             Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_CapoSelect>().CapoElements())
            if (card->GetState() == UI_CapoSelectElement::State::Empty)
            {
                Pointer::Tap(card->GetObject());
                return true;
            }
        return false;
    }
    // What he does without being told: he looks at the next house.
    static void TakeInitiative()
    {
        if (Doorman::IsAnythingOpen())
            return PressEscape();
        CityOverviewScene* scene = CityOverviewService::CityScene();
        CityBuilding_Block* next = scene ? scene->GetNextBuilding() : nullptr;
        if (next && next->IsRivalOwned())
            scene->SelectBuilding(*next);
    }

    void Act()
    {
        // Reading comes first because the game goes on meanwhile: arrows and screens are then
        // judged as they are afterwards.
        Read();
        // The first of the three that finds something to do ends the search, so a lesson goes
        // before a choice and a choice before a button.
        if (!AnswerLesson() && !ChooseSomebody() && !PressColourfulButton())
        {
            if (who != Newcomer::FollowsArrows)
                TakeInitiative();
            else if (Doorman::IsAnythingOpen())
                PressEscape();
        }
        Pass(who == Newcomer::IsAhead ? 0.8 : 1.5);
        Note("business", CityOverviewService::CityScene() && CityOverviewService::CityScene()->IsAnyBuildingOwned());
        Note("runs by itself", CityOverviewService::CityScene() && RunsByItself());
    }
    void Note(const std::string& what, bool isSo)
    {
        // Act notes the same things again in later turns; try_emplace keeps the earliest time.
        if (isSo)
            firsts.try_emplace(what, played);
    }
    // Needs a city scene, which Act makes sure of first.
    static bool RunsByItself()
    {
        const auto& businesses = CityOverviewService::CityScene()->PurchasableBuildings();
        return std::ranges::any_of(businesses, [](const auto& business)
                                   { return business->IsOwned() && business->IsCapoLevelRequirementMet(); });
    }

    static constexpr double frame = 1.0 / 20;
    Newcomer who = Newcomer::FollowsArrows;
    double played = 0;
    double lastImproved = 0;
    std::string lastLine;
    std::string lastPressed;
    std::map<std::string, int> linesRead;
    std::map<std::string, double> firsts;

    void WinAFight(Newcomer newcomer)
    {
        who = newcomer;
        // Goes on past the eight minutes allowed below, so that a late victory still shows its
        // time.
        while (!firsts.contains("victory") && played < 900)
            Act();
        for (const auto& [what, seconds] : {std::pair("business", 10), {"runs by itself", 5 * 60}, {"victory", 8 * 60}})
        {
            // Has to come before firsts[what], which would add a missing entry as 0 and so keep
            // within the limit. A failure here leaves only WinAFight; the test that called it goes
            // on.
            ASSERT_TRUE(firsts.contains(what)) << what;
            EXPECT_LE(firsts[what], seconds) << what;
        }
        for (const auto& [line, times] : linesRead)
            EXPECT_EQ(times, 1) << line;
        EXPECT_FALSE(TutorialState::IsScreenDark);
        EXPECT_EQ(log.Errors(), "");
    }
};

TEST_F(NewcomerTest, WhoFollowsTheArrowsHearsWhateverHeNeeds)
{
    WinAFight(Newcomer::FollowsArrows);
    for (const char* line : {"Tutorial_Counter", "Tutorial_Roses", "Tutorial_Red", "Tutorial_Duck", "Tutorial_Answer"})
        EXPECT_TRUE(linesRead.contains(line)) << line;
}

TEST_F(NewcomerTest, WhoIsAheadOfTheArrowsIsNotTaughtWhatHeHasDone)
{
    WinAFight(Newcomer::IsAhead);
    for (const char* line : {"Tutorial_Cafe", "Tutorial_Counter"})
        EXPECT_FALSE(linesRead.contains(line)) << line;
}

// The checks in WinAFight are the whole test here: no particular line is demanded or forbidden.
TEST_F(NewcomerTest, WhoNeverFollowsAnArrowGetsAsFar)
{
    WinAFight(Newcomer::IgnoresArrows);
}
