/*
 * Checks how the service provider makes services, initialises them in order of dependency and
 * reports on the way. Small services write their steps into a shared list, and the tests compare
 * that list, the logged errors, the loading message or the trace. Start builds a fresh provider
 * from a list of types and returns a task, and the loop has to run before services that wait can
 * finish. Results are then looked up through the static Service functions, which follow the
 * current provider.
 */
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "engine/scene/world.h"
#include "game/framework/services/ab_testing_service.h"
#include "game/framework/services/service.h"
#include "game/framework/services/service_kinds.h"

#include <gtest/gtest.h>
#include <thread>

using Steps = std::vector<std::string>;
// Static, so it outlives each test; the fixture's constructor clears it.
static Steps steps;

// A service that writes down its steps.
template <class Self>
class Standard : public Object, public IServiceStandard
{
public:
    void InitEssentials() override { steps.push_back(TypeName<Self>()); }
    void InitFinal() override { steps.push_back(TypeName<Self>() + " final"); }
};

class Bank : public Standard<Bank>
{
public:
    static void Describe(Class<Bank>& c);
};

// Has two ways of getting at the bank: one field comes with a dependency, the other is filled
// without one.
class Ledger : public Standard<Ledger>
{
public:
    static void Describe(Class<Ledger>& c);
    void InitEssentials() override
    {
        Standard::InitEssentials();
        EXPECT_EQ(bank, Service::TryGet<Bank>());
        // The dependency's field is filled before this call, while the injected one is still empty
        // and gets its value later.
        EXPECT_FALSE(late);
    }
    Bank* bank = nullptr;
    static inline Bank* late = nullptr;
};

class Courier : public Object, public IServiceAsync
{
public:
    static void Describe(Class<Courier>& c);
    Task<> InitEssentials() override
    {
        // Blocks the thread before the first wait, so the real time passes within the frame that
        // starts the service.
        std::this_thread::sleep_for(packing);
        co_await Delay(0.1);
        // Written before the throw, so even a failing courier leaves its step.
        steps.push_back("Courier");
        if (fails)
            throw Error("the road is closed");
    }
    Task<> InitFinal() override { co_await NextFrame(); }
    std::string EssentialsLoadingMessage() const override { return "Sending the courier"; }
    // The leading "!" marks a message that takes the place of unmarked ones.
    std::string FinalLoadingMessage() const override { return "!Done"; }
    static inline bool fails = false;
    static inline std::chrono::milliseconds packing{0}; // of real time, within one frame
};

// Stands in for its base: whoever depends on Courier or asks for it gets this service when both
// are listed.
class FastCourier : public Courier
{
public:
    static void Describe(Class<FastCourier>& c);
};

class Chicken : public Standard<Chicken>
{
public:
    static void Describe(Class<Chicken>& c);
};

class Egg : public Standard<Egg>
{
public:
    static void Describe(Class<Egg>& c);
};

class Herald : public Standard<Herald>
{
public:
    static void Describe(Class<Herald>& c);
};

// A service that is also a component, so it cannot simply be created: the provider needs a scene
// object to copy.
class Parlour : public Component, public IServiceStandard
{
public:
    static void Describe(Class<Parlour>& c);
    void InitEssentials() override {}
    void InitFinal() override {}
};

DESCRIBE(Bank)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
    c.DependsOn<Courier>();
}
DESCRIBE(Ledger)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
    // Naming the field both orders the two services and fills it, whereas Inject below adds no
    // ordering.
    c.DependsOn(&Ledger::bank);
    c.Inject(&late);
}
DESCRIBE(Courier)
{
    c.Extends<IServiceAsync>();
    c.TestDouble();
}
DESCRIBE(FastCourier)
{
    c.Extends<Courier>();
    c.Namespace("Post");
}
DESCRIBE(Chicken)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
    // Together with the Egg's dependency on Chicken this closes a circle, so neither can go first.
    c.DependsOn<Egg>();
}
DESCRIBE(Egg)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
    c.DependsOn<Chicken>();
}
DESCRIBE(Herald)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
    c.DependsOn<Courier>();
    // Puts it ahead of the other services, except those it depends on itself.
    c.Precedes<IService>();
}
DESCRIBE(Parlour)
{
    c.Extends<Component, IServiceStandard>();
    c.TestDouble();
}

// One of two who never finish, but have something to say.
template <int which>
class Talker : public Object, public IServiceAsync
{
public:
    static void Describe(Class<Talker>& c)
    {
        c.template Extends<IServiceAsync>();
        c.TestDouble();
    }
    // Keeps the start in its first phase for as long as a test lasts, so the essentials message is
    // the one on show.
    Task<> InitEssentials() override { return Delay(1e9); }
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return message; }
    std::string FinalLoadingMessage() const override { return ""; }
    static inline std::string message;
};

class ServiceProviderTest : public testing::Test
{
protected:
    ServiceProviderTest() { steps.clear(); }
    // The flag is static and would make the courier fail in later tests.
    ~ServiceProviderTest() override { Courier::fails = false; }

    Task<> Start(std::vector<const ClassInfo*> types)
    {
        // The new provider is constructed before the assignment destroys the old one, so for a
        // moment both exist.
        provider = std::make_unique<ServiceProvider>(settings, false);
        provider->SetServiceTypes(FindServiceTypes(types, true));
        return provider->InitServicesAsync();
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
    Ref<GameSettings> settings = New<GameSettings>();
    std::unique_ptr<ServiceProvider> provider;
};

TEST_F(ServiceProviderTest, StartsInTheOrderOfDependenciesAndFillsFields)
{
    EXPECT_THROW(Service::Get<Bank>(), InvalidOperationError);
    EXPECT_FALSE(Service::TryGet<Bank>());
    // The types are listed against their dependencies, to show that the list does not decide the
    // order.
    Task<> start = Start({&ClassOf<Ledger>(), &ClassOf<Bank>(), &ClassOf<Courier>(), &ClassOf<FastCourier>()});
    EXPECT_EQ(ServiceProvider::LoadingServicesMessage(), "Sending the courier");
    EXPECT_EQ(Service::GetAll<Courier>().size(), 1u); // the base alone is not made
    // The bank waits for the courier, and until it is initialised TryGet finds nothing. The task
    // on the next line is the way to wait for it.
    EXPECT_FALSE(Service::TryGet<Bank>());
    Task<Bank*> bank = Service::OnInitialisedAsync<Bank>();
    // Long enough for the courier's delay of 0.1.
    loop.Run(0.5);
    start.Result();
    // The final phase does not follow the dependencies: the ledger comes before the bank it
    // depends on. Courier writes no final step.
    EXPECT_EQ(steps, (Steps{"Courier", "Bank", "Ledger", "Ledger final", "Bank final"}));
    EXPECT_EQ(bank.Result(), &Service::Get<Bank>());
    EXPECT_EQ(Service::Get<Ledger>().late, bank.Result());
    EXPECT_EQ(&Service::Get<Courier>(), &Service::Get<FastCourier>());

    // A new start leaves nothing of the old one behind.
    Task<> again = Start({&ClassOf<Courier>()});
    EXPECT_FALSE(Ledger::late);
    EXPECT_FALSE(Service::TryGet<Bank>());
    loop.Run(0.5);
    EXPECT_TRUE(again.IsDone());
}

TEST_F(ServiceProviderTest, OneThatPrecedesAllWaitsForItsOwnDependencies)
{
    Task<> start = Start({&ClassOf<Bank>(), &ClassOf<Ledger>(), &ClassOf<Herald>(), &ClassOf<Courier>()});
    loop.Run(0.5);
    start.Result();
    // Herald precedes everything but needs Courier, so Courier still goes first. The final steps
    // after these four are not compared.
    EXPECT_EQ(Steps(steps.begin(), steps.begin() + 4), (Steps{"Courier", "Herald", "Bank", "Ledger"}));
}

TEST_F(ServiceProviderTest, ACircleStopsTheStartAndNamesWhoWaits)
{
    Task<> start = Start({&ClassOf<Chicken>(), &ClassOf<Egg>()});
    // The loop has not run: a circle is found during the start itself, and the error is kept in
    // the task until its result is asked for.
    EXPECT_THROW(start.Result(), InvalidOperationError);
    EXPECT_TRUE(log.Has(Severity::Error,
                        "ServiceProvider@ Circular dependency detected. Unable to initialise services: "
                        "Chicken, Egg\nChicken is waiting on Egg\nEgg is waiting on Chicken"));
}

TEST_F(ServiceProviderTest, AFailingServiceStopsTheStart)
{
    Courier::fails = true;
    Task<> start = Start({&ClassOf<Bank>(), &ClassOf<Courier>()});
    loop.Run(0.5);
    EXPECT_THROW(start.Result(), Error);
    // The bank depends on the courier, so it is never initialised.
    EXPECT_FALSE(Service::TryGet<Bank>());
}

TEST_F(ServiceProviderTest, AComponentServiceNeedsItsTemplate)
{
    Task<> start = Start({&ClassOf<Parlour>()});
    try
    {
        start.Result();
        // Reached only if nothing was thrown; it ends the test as failed.
        FAIL();
    }
    catch (const InvalidOperationError& error)
    {
        EXPECT_STREQ(error.what(), "Parlour is a component based service, but has no assigned scene object or "
                                   "addressable in game settings");
    }
    Ref<SceneObject> parlour = New<SceneObject>("SVC_Parlour");
    parlour->Add<Parlour>();
    settings->ServiceTemplates = {parlour};
    start = Start({&ClassOf<Parlour>()});
    start.Result();
    // The copy keeps the template's name and hangs below the provider's own object.
    EXPECT_EQ(Service::Get<Parlour>().GetObject().Path(), "Quillton.ServiceProvider/SVC_Parlour");
}

TEST_F(ServiceProviderTest, ATemplateMayBeNamedInstead)
{
    // Each entry pairs the address of a template with the name of its service type. Nothing can be
    // loaded at the second address, and the error has to name both the service and the address.
    settings->ServiceAssets = {{"services/SVC_ABTestingService", "ABTestingService"},
                               {"services/SVC_Parlour", "Parlour"}};
    Start({&ClassOf<ABTestingService>()}).Result();
    EXPECT_EQ(Service::Get<ABTestingService>().GetObject().name, "SVC_ABTestingService");
    try
    {
        Start({&ClassOf<Parlour>()}).Result();
        FAIL();
    }
    catch (const InvalidOperationError& error)
    {
        EXPECT_STREQ(error.what(),
                     "Could not load addressable template for service 'Parlour' at address: services/SVC_Parlour");
    }
}

TEST_F(ServiceProviderTest, TheLoadingScreenSaysWhatServicesSay)
{
    // The two talkers never finish, so the message can be asked for again and again while their
    // texts change.
    Start({&ClassOf<Talker<1>>(), &ClassOf<Talker<2>>()}).Forget();
    // Plain messages are joined by a line break and blank ones are left out. One with "!" replaces
    // the plain ones and loses its mark. With onlyProgress set, plain messages are not shown at
    // all, so two of them give an empty text.
    struct
    {
        const char *first, *second;
        bool onlyProgress;
        const char* text;
    } cases[] = {{"Opening", "Cooking", false, "Opening\nCooking"},
                 {" ", "Cooking", false, "Cooking"},
                 {"Opening", "!Cooking", false, "Cooking"},
                 {"Opening", "!Cooking", true, "Cooking"},
                 {"Opening", "Cooking", true, ""}};
    for (const auto& test : cases)
    {
        Talker<1>::message = test.first;
        Talker<2>::message = test.second;
        // Both settings change together, so the outcome does not depend on which of them applies.
        settings->ShowFinalLoadingMessagesOnDev = settings->ShowFinalLoadingMessagesOnProd = test.onlyProgress;
        EXPECT_EQ(ServiceProvider::LoadingServicesMessage(), test.text);
    }
}

TEST_F(ServiceProviderTest, TheTraceShowsBothPhases)
{
    std::string folder = testing::TempDir() + "trace";
    Files::SetDataFolder(folder);
    settings->OutputChromeTraceJsonDump = true;
    // Real time, because the trace measures the clock and not the loop's steps: 150 milliseconds
    // are the 150,000 units expected below.
    Courier::packing = std::chrono::milliseconds(150);
    Task<> start = Start({&ClassOf<Bank>(), &ClassOf<Courier>()});
    loop.Run(0.5);
    start.Result();
    // Static as well, so it is put back for other tests.
    Courier::packing = {};
    Json trace = Json::Parse(Files::Read(folder + "/chrome-trace.json").value());
    const Json::Array& events = trace["traceEvents"].Elements();
    // Two services with two phases each give just two events. The first is the courier's, with no
    // dependencies and the long packing, and the second belongs to the final phase, so the bank's
    // first phase has no event of its own.
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0]["args"]["dependencies"].AsText(), "None");
    EXPECT_GE(events[0]["dur"].AsInt(), 150'000);
    EXPECT_TRUE(events[1]["name"].AsText().ends_with(" - FINAL"));
    EXPECT_FALSE(events[1]["args"].Find("dependencies"));
}
