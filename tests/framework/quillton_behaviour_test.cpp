/*
 * Checks the service that calls the update methods of registered behaviours. Guards append their
 * letter to a shared string when they are called, and Frame returns the string for one step of the
 * loop, so each test compares the calls of a frame with an expected word. StartService has to run
 * before Hire, which registers the guards through the service pointer it sets.
 */
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/framework/services/service.h"

#include <gtest/gtest.h>

// A guard who writes down when it is his turn, and does something the first time.
class Guard : public QuilltonBehaviour
{
public:
    static void Describe(Class<Guard>& c);
    void UpdateScript() override { Patrol(name); }
    void FixedUpdateScript() override { Patrol(name); }

    char name = '?';
    std::function<void()> firstTime;
    static inline std::string patrols;

private:
    // The action is taken out of the field before it runs. It therefore happens once even if it
    // throws, and the guard may destroy itself in it.
    void Patrol(char who)
    {
        patrols += who;
        if (auto act = std::exchange(firstTime, nullptr))
            act();
    }
};
DESCRIBE(Guard)
{
    c.Extends<QuilltonBehaviour>();
}

class QuilltonBehaviours : public testing::Test
{
protected:
    void StartService()
    {
        // The service is a component, so the provider needs a template object that carries it.
        Ref<SceneObject> source = New<SceneObject>("SVC_QuilltonBehaviourService");
        source->Add<QuilltonBehaviourService>();
        settings->ServiceTemplates = {source};
        provider = std::make_unique<ServiceProvider>(settings, true);
        provider->SetServiceTypes({&ClassOf<QuilltonBehaviourService>()});
        provider->InitServicesAsync().Result();
        service = &Service::Get<QuilltonBehaviourService>();
    }

    // They register in this order.
    void Hire(std::initializer_list<std::pair<char, int>> priorities)
    {
        for (auto [name, priority] : priorities)
        {
            Guard& guard = world.NewObject("Guard").Add<Guard>();
            guard.name = name;
            guards[name] = &guard;
            service->AddUpdate(guard, priority);
        }
    }

    // The step is exactly one fixed step long, so a guard registered for either kind of update
    // writes once per frame.
    std::string Frame()
    {
        Guard::patrols.clear();
        loop.Step(Time::FixedStep());
        return Guard::patrols;
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
    Ref<GameSettings> settings = New<GameSettings>();
    std::unique_ptr<ServiceProvider> provider;
    QuilltonBehaviourService* service = nullptr;
    std::map<char, Ref<Guard>> guards;
};

TEST_F(QuilltonBehaviours, RunByPriorityAndThenInOrderOfRegistration)
{
    StartService();
    Hire({{'A', 1000}, {'B', 1000}, {'C', 1000}, {'D', 2000}, {'E', 500}, {'F', 700}, {'G', 700}});
    // E has the lowest number and goes first. F and G tie at 700 and A, B and C at 1000, and each
    // tie keeps its order of registration.
    EXPECT_EQ(Frame(), "EFGABCD");
    Hire({{'H', 500}});
    EXPECT_EQ(Frame(), "HEFGABCD") << "the newest goes first among the lowest";

    service->AddUpdate(*guards['A'], 1); // he is there already
    service->RemoveUpdate(*guards['B']);
    service->RemoveUpdate(*guards['B']);
    // Adding A again with priority 1 neither moves it nor makes it run twice, and the second
    // removal of B does nothing.
    EXPECT_EQ(Frame(), "HEFGACD");
    service->AddUpdate(*guards['B'], 5000);
    EXPECT_EQ(Frame(), "HEFGACDB");
}

TEST_F(QuilltonBehaviours, MayComeAndGoDuringAPass)
{
    StartService();
    // Each case names the guard who acts on his first turn, what he does, and the words expected
    // for that frame and the next.
    struct
    {
        char who;
        std::function<void()> does;
        const char* thisTime;
        const char* nextTime;
    } cases[] = {
        {'A', [&] { service->RemoveUpdate(*guards['A']); }, "ABC", "BC"},
        {'B', [&] { guards['B']->GetObject().DestroyNow(); }, "ABC", "AC"},
        {'A', [&] { guards['C']->GetObject().DestroyNow(); }, "AB", "AB"},
        {'B', [&] { service->RemoveUpdate(*guards['A']); }, "ABC", "BC"},
        {'A',
         [&] {
             // The newcomer joins behind C at the same priority, but has his first turn in the
             // following frame.
             Hire({{'D', 1000}});
         },
         "ABC", "ABCD"},
        {'B', [] { throw Error("asleep"); }, "AB", "ABC"}, // ends the pass of this frame
    };
    for (auto& test : cases)
    {
        // The map is emptied before the guards are destroyed, so Hire starts afresh. Guards that a
        // case already destroyed show up as empty references and are skipped.
        for (auto& [name, guard] : std::exchange(guards, {}))
            if (guard)
                guard->GetObject().DestroyNow();
        Hire({{'A', 1000}, {'B', 1000}, {'C', 1000}});
        guards[test.who]->firstTime = test.does;
        EXPECT_EQ(Frame(), test.thisTime);
        EXPECT_EQ(Frame(), test.nextTime) << "after " << test.thisTime;
    }
    // The one error is the thrown "asleep"; leaving, joining and being destroyed during a pass log
    // nothing.
    EXPECT_EQ(log.Count(Severity::Error), 1);
}

TEST_F(QuilltonBehaviours, StandStillInFixedStepsWhileTheirObjectIsOff)
{
    StartService();
    Hire({{'A', 1000}});
    // Hire registers for the ordinary update, which has to go so that the letter can come from the
    // fixed one alone.
    service->RemoveUpdate(*guards['A']);
    service->AddFixedUpdate(*guards['A']);
    EXPECT_EQ(Frame(), "A");
    guards['A']->GetObject().SetActive(false);
    EXPECT_EQ(Frame(), "");
    guards['A']->GetObject().SetActive(true);
    // Switching the object off skips the guard but keeps his registration, so he needs no second
    // AddFixedUpdate.
    EXPECT_EQ(Frame(), "A");
}

TEST_F(QuilltonBehaviours, MayLeaveBeforeTheirServiceIsThere)
{
    // No service has been started here, and the guard's destruction must cope with that without
    // logging an error.
    world.NewObject("Guard").Add<Guard>().GetObject().DestroyNow();
    EXPECT_EQ(log.Errors(), "");
}
