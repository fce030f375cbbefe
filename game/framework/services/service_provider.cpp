/*
 * Makes the services, starts them as their dependencies complete and answers look-ups for them.
 * InitServicesAsync drives it: all instances are made first, essentials then run in passes, Inject
 * fields are filled, and the final steps come last. A service enters serviceLookup just before its
 * essentials and initCompleteServices after them; the second list decides who may start next.
 * Async services sit in one of two loading lists meanwhile, which also feed the loading screen.
 * The provider made last is the current one, and cached look-ups and shared fields are emptied
 * when it changes.
 */
#include "game/framework/services/service_provider.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/framework/services/service.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/current_bundle_version.h"

#include <algorithm>
#include <thread>

static ServiceProvider* instance = nullptr;

static void LogInfo(const std::string& text)
{
    Log::Info("ServiceProvider@ " + text);
}

// The shared service fields of all classes: a new provider must not leave those of the last one behind.
static void EmptySharedFields()
{
    for (const ClassInfo* type : ClassRegistry::All())
        for (DependencyKind kind : {DependencyKind::DependsOn, DependencyKind::Inject, DependencyKind::InjectOptional})
            for (const DependencyInfo& dependency : type->Dependencies(kind))
                if (dependency.shared)
                    dependency.fill(nullptr, nullptr);
}

ServiceProvider::ServiceProvider(Ref<GameSettings> settings, bool injectStaticDependencies)
    : settings(settings), injectStaticDependencies(injectStaticDependencies)
{
    if (!settings)
        throw InvalidOperationError("Game settings is null");
    essentialsLoadingServices.OnServiceTaskComplete.Add([this](Object& service, float seconds)
                                                        { OnServiceInitEssentialsComplete(service, seconds); });
    finalLoadingServices.OnServiceTaskComplete.Add([this](Object& service, float seconds)
                                                   { OnServiceInitFinalComplete(service, seconds); });
    Service::ForgetFound();
    EmptySharedFields();
    instance = this;
}

ServiceProvider::~ServiceProvider()
{
    // A newer provider may have taken over already; emptying the shared state now would wipe what
    // that one has filled in.
    if (instance != this)
        return;
    Service::ForgetFound();
    EmptySharedFields();
    instance = nullptr;
}

ServiceProvider* ServiceProvider::Instance()
{
    return instance;
}

Task<> ServiceProvider::InitServicesAsync()
{
    if (initServiceTypes.empty())
        initServiceTypes = FindServiceTypes(ClassRegistry::All(), false);
    std::vector<InitServiceData> list = CreateInitServiceData(*settings, initServiceTypes);
    if (IsVerbose())
        LogInfo(Format("Found {0} service types (from {1} found game types)\n{2}", list.size(),
                       ClassRegistry::All().size(), GetServiceDependenciesString(initServiceTypes)));
    essentialsLoadingServices.Clear();
    finalLoadingServices.Clear();

    std::vector<PendingService> made = InstantiateAllServices(std::move(list));
    co_await InitServiceEssentials(std::move(made));
    // The static fields of other classes get their services only now, so code that runs during the
    // essentials cannot use them.
    InjectStaticServiceDependencies(DependencyKind::DependsOn);
    // From here on OnInitialised calls back at once; entries still waiting are dropped uncalled.
    allServicesInitialised = true;
    serviceInitialisedCallbacks.clear();

    // The essentials of all services are done, so two services may Inject each other; with
    // DependsOn each would wait for the other. The final steps can use these fields, the
    // essentials cannot.
    for (const Ref<Object>& service : services)
        InjectServicesDependencies(*service, DependencyKind::Inject);
    InjectStaticServiceDependencies(DependencyKind::Inject);
    co_await InitServiceFinals();
    if (settings->OutputChromeTraceJsonDump)
        OutputChromeTraceJsonDump();
}

std::vector<ServiceProvider::PendingService> ServiceProvider::InstantiateAllServices(std::vector<InitServiceData> list)
{
    SceneObject& container = World::Current().NewObject("Quillton.ServiceProvider");
    World::Current().MakePersistent(container);

    std::vector<PendingService> made;
    for (InitServiceData& entry : list)
    {
        if (IsVerbose())
            LogInfo("Instantiating service for type " + entry.serviceType->Name() + "...");
        Ref<Object> service = InstantiateService(entry, container);
        // This keeps the order of the list, which the final steps follow later, whatever the order
        // in which essentials complete.
        services.push_back(service);
        made.push_back({std::move(entry), service});
    }
    return made;
}

Ref<Object> ServiceProvider::InstantiateService(const InitServiceData& entry, SceneObject& container)
{
    if (!entry.serviceType->Is<Component>())
        return entry.serviceType->Create();

    Ref<SceneObject> source = entry.serviceTemplate;
    if (!source)
    {
        if (!Templates::Exists(entry.serviceAddress))
            throw InvalidOperationError(Format("Could not load addressable template for service '{0}' at address: {1}",
                                               entry.serviceType->FullName(), entry.serviceAddress));
        source = Templates::Get(entry.serviceAddress);
    }
    // The whole template is copied, with whatever else it carries; the service is the component on
    // the copy, not the one on the template.
    SceneObject& copy = Instantiate(*source, &container);
    if (Component* service = copy.FindComponent(*entry.serviceType))
        return Ref<Object>(service);
    throw InvalidOperationError(Format("{0} service component was not found on service template: {1}",
                                       entry.serviceType->Name(), source->name));
}

Task<> ServiceProvider::InitServiceEssentials(std::vector<PendingService> pending)
{
    while (!pending.empty() || !essentialsLoadingServices.Empty())
    {
        // Each round starts what is ready and collects what has finished. When nothing starts,
        // nothing is loading and something is left, no later round could differ. That happens when
        // A and B wait for each other, but also when a dependency is not in the list at all, such
        // as an optional component without a template.
        bool startedSome = CallInitEssentialsOnReadyServices(pending);
        if (!startedSome && essentialsLoadingServices.Empty() && !pending.empty())
            ThrowCircularDependencyError(pending);
        for (const Ref<Object>& service : essentialsLoadingServices.PopCompletedInitServices())
            MarkComplete(service);
        // Waits only while something loads; otherwise what has just completed frees the next ones
        // within the same frame.
        if (!essentialsLoadingServices.Empty())
            co_await NextFrame();
    }
}

// A standard service is complete after its call, so those behind it in the list may start in the same pass.
bool ServiceProvider::CallInitEssentialsOnReadyServices(std::vector<PendingService>& pending)
{
    std::vector<PendingService> waiting;
    for (PendingService& entry : pending)
    {
        if (!GetUninitialisedDependencies(entry.data).empty())
        {
            waiting.push_back(std::move(entry));
            continue;
        }
        // Registered and filled before the call, so that InitEssentials can use its DependsOn
        // fields. Others can find the service from here on too, though it is not complete yet.
        RegisterService(entry.service);
        InjectServicesDependencies(*entry.service, DependencyKind::DependsOn);
        CallServiceInitEssentials(entry);
    }
    bool startedSome = waiting.size() < pending.size();
    pending = std::move(waiting);
    return startedSome;
}

std::vector<const ClassInfo*> ServiceProvider::GetUninitialisedDependencies(const InitServiceData& entry) const
{
    // One finished service of that type, or derived from it, is enough, so a wait for a framework
    // class is met by the game class that extends it.
    std::vector<const ClassInfo*> missing;
    for (const ClassInfo* dependency : entry.dependencies)
        if (std::none_of(initCompleteServices.begin(), initCompleteServices.end(),
                         [&](const Ref<Object>& done) { return done->GetClass().Is(*dependency); }))
            missing.push_back(dependency);
    return missing;
}

// Logs what a start step throws, with the name of its service, and passes it on: the start is over.
template <class F>
static void CallStep(const char* step, const Ref<Object>& service, F call)
{
    // Covers the call alone: what an async step throws after it has returned does not come through
    // here.
    try
    {
        call();
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("ServiceProvider@ Error on {0} of service {1}: {2}", step, service->GetClass().Name(),
                          error.what()));
        throw;
    }
}

void ServiceProvider::CallServiceInitEssentials(const PendingService& entry)
{
    const Ref<Object>& service = entry.service;
    if (IsVerbose())
        LogInfo("Initialising service: " + service->GetClass().Name());
    OnServiceInitEssentialsStart(*service);
    CallStep("InitEssentials", service,
             [&]
             {
                 // An async service only joins the loading list here and is marked complete once
                 // InitServiceEssentials collects it. Anything else is complete on return, with 0
                 // seconds reported; a service of neither kind has nothing to call.
                 if (auto async = service.As<IServiceAsync>())
                     return essentialsLoadingServices.AddService(service, &entry.data,
                                                                 [&] { return async->InitEssentials(); });
                 if (auto standard = service.As<IServiceStandard>())
                     standard->InitEssentials();
                 MarkComplete(service);
                 OnServiceInitEssentialsComplete(*service, 0);
             });
}

void ServiceProvider::MarkComplete(const Ref<Object>& service)
{
    // Entered before the callbacks run, so one that asks about this service again finds it
    // complete. The callbacks are taken out of the map first, as they may register new ones while
    // the loop runs.
    initCompleteServices.push_back(service);
    auto waiting = serviceInitialisedCallbacks.find(&service->GetClass());
    if (waiting == serviceInitialisedCallbacks.end())
        return;
    for (const Callback<void()>& callback : std::exchange(waiting->second, {}))
        callback();
}

void ServiceProvider::ThrowCircularDependencyError(const std::vector<PendingService>& pending) const
{
    auto nameOf = [](const ClassInfo* type) { return type->Name(); };
    std::string text = "ServiceProvider@ Circular dependency detected. Unable to initialise services: " +
                       Join(pending, ", ", [](const PendingService& entry) { return entry.data.serviceType->Name(); });
    for (const PendingService& entry : pending)
    {
        std::string missing = Join(GetUninitialisedDependencies(entry.data), ", ", nameOf);
        text += "\n" + entry.data.serviceType->Name() + " is waiting on " + (missing.empty() ? "NONE" : missing);
    }
    Log::Error(text);
    throw InvalidOperationError(text);
}

// Also under its bases and interfaces; the later service wins.
void ServiceProvider::RegisterService(const Ref<Object>& service)
{
    const ClassInfo& type = service->GetClass();
    // An entry under this class may come from a service that extends it, and that is allowed; only
    // two services of the very same class are an error.
    if (auto found = serviceLookup.find(&type); found != serviceLookup.end() && &found->second->GetClass() == &type)
        throw InvalidOperationError("Attempt to register same service type twice: " + type.FullName());
    for (const ClassInfo* ancestor : type.SelfAndBases())
        if (ancestor != &ClassOf<IService>() && ancestor != &ClassOf<IServiceAsync>() &&
            ancestor != &ClassOf<Component>())
            serviceLookup[ancestor] = service.Raw();
}

void ServiceProvider::Inject(const ClassInfo& type, Object* target, DependencyKind kind) const
{
    // Optional fields are filled on every call, whatever the kind: one left null in the DependsOn
    // round, because its service had not begun, is filled in the Inject round. Needed ones throw
    // when the service is missing. Without a target only shared fields are filled.
    for (const DependencyInfo& optional : type.Dependencies(DependencyKind::InjectOptional))
        if (optional.fill && (target || optional.shared))
            optional.fill(target, TryGetService(optional.service()));
    for (const DependencyInfo& needed : type.Dependencies(kind))
        if (needed.fill && (target || needed.shared))
            needed.fill(target, &GetService(needed.service()));
}

void ServiceProvider::InjectServicesDependencies(Object& service, DependencyKind kind) const
{
    Inject(service.GetClass(), &service, kind);
}

void ServiceProvider::InjectStaticServiceDependencies(DependencyKind kind) const
{
    if (!injectStaticDependencies)
        return;
    auto isThere = [this](const DependencyInfo& wanted) { return TryGetService(wanted.service()) != nullptr; };
    // Services are left out, as their shared fields were filled along with their own. A class that
    // needs an absent service is skipped whole, optional fields included; with startsAllServices
    // it is not skipped, and GetService throws.
    for (const ClassInfo* type : ClassRegistry::All())
        if (!type->Is<IService>() && !type->IsTestDouble() &&
            (startsAllServices || std::ranges::all_of(type->Dependencies(kind), isThere)))
            Inject(*type, nullptr, kind);
}

Task<> ServiceProvider::InitServiceFinals()
{
    // Walks a copy, so that a final step may change the list. Async steps are started one after
    // another and awaited together at the end: a final step cannot count on an earlier async one
    // being done.
    for (const Ref<Object>& service : std::vector(services))
        CallServiceInitFinal(service);
    co_await finalLoadingServices.WaitUntilAllComplete();
}

void ServiceProvider::CallServiceInitFinal(const Ref<Object>& service)
{
    OnServiceInitFinalStart(*service);
    CallStep("InitFinal", service,
             [&]
             {
                 if (auto async = service.As<IServiceAsync>())
                     return finalLoadingServices.AddService(service, nullptr, [&] { return async->InitFinal(); });
                 if (auto standard = service.As<IServiceStandard>())
                     standard->InitFinal();
                 OnServiceInitFinalComplete(*service, 0);
             });
}

Object* ServiceProvider::TryGetService(const ClassInfo& type) const
{
    auto found = serviceLookup.find(&type);
    return found == serviceLookup.end() ? nullptr : found->second;
}

Object& ServiceProvider::GetService(const ClassInfo& type) const
{
    if (Object* service = TryGetService(type))
        return *service;
    throw InvalidOperationError("No initialised service found of type " + type.FullName());
}

bool ServiceProvider::ServiceFullyInitialised(const ClassInfo& type) const
{
    const Object* service = TryGetService(type);
    // Compares instances, not classes, so the question may also name a base or an interface.
    return service && std::any_of(initCompleteServices.begin(), initCompleteServices.end(),
                                  [service](const Ref<Object>& done) { return done.Raw() == service; });
}

void ServiceProvider::OnInitialised(const ClassInfo& type, Callback<void()> callback)
{
    // Once all essentials are done this calls back for any type, even one that has no service.
    if (allServicesInitialised || ServiceFullyInitialised(type))
        callback();
    else
        serviceInitialisedCallbacks[&type].push_back(std::move(callback));
}

// The message of the first service that wants the screen for itself, or that of all together.
std::string ServiceProvider::LoadingText(bool essentials, bool single, std::string& shared) const
{
    // An empty return means that no service claims the screen. Ordinary lines go into shared,
    // which the caller passes through both lists, so those of the essentials come first. "!Wait"
    // gives "Wait" alone, and the lines gathered so far go unused.
    for (const Ref<Object>& service : (essentials ? essentialsLoadingServices : finalLoadingServices).Services())
    {
        if (auto screen = service.As<ILoadingScreenService>(); single && screen)
            return screen->LoadingScreenMessage();
        auto talking = service.As<IServiceLoadingMessage>();
        if (!talking)
            continue;
        std::string message = essentials ? talking->EssentialsLoadingMessage() : talking->FinalLoadingMessage();
        if (message.starts_with('!'))
            return message.substr(1);
        if (!Trim(message).empty())
            shared += (shared.empty() ? "" : "\n") + message;
    }
    return "";
}

std::string ServiceProvider::LoadingServicesMessage()
{
    if (!instance)
        return "";
    const GameSettings& settings = *instance->settings;
    bool single = isDeveloperBuild ? settings.ShowFinalLoadingMessagesOnDev : settings.ShowFinalLoadingMessagesOnProd;
    std::string shared;
    for (bool essentials : {true, false})
        if (std::string message = instance->LoadingText(essentials, single, shared); !message.empty())
            return message;
    // With single set, ordinary lines are not shown, only a message that claims the screen.
    return single ? "" : shared;
}

float ServiceProvider::PercentLoaded()
{
    if (!instance)
        return 0;
    float sum = 0;
    int count = 0;
    // With one service complete, one half way and one not begun, the result is (1 + 0.5 + 0) / 3 =
    // 0.5. Final steps do not count, so 1 can be reached while they still run.
    for (const Ref<Object>& service : instance->services)
    {
        auto screen = service.As<ILoadingScreenService>();
        if (!screen)
            continue;
        ++count;
        if (instance->ServiceFullyInitialised(service->GetClass()))
            sum += 1;
        else if (instance->essentialsLoadingServices.ContainsService(*service))
            sum += screen->PercentComplete();
    }
    return count ? sum / float(count) : 0;
}

void ServiceProvider::OutputChromeTraceJsonDump()
{
    // Moving leaves the member in an unspecified state, hence the clear below. The suffix tells a
    // service's final step from its essentials in the joined list.
    Json::Array events = std::move(essentialsLoadingServices.ChromeTraceEvents);
    for (Json& event : finalLoadingServices.ChromeTraceEvents)
    {
        event.Set("name", event["name"].AsText() + " - FINAL");
        events.push_back(std::move(event));
    }
    essentialsLoadingServices.ChromeTraceEvents.clear();
    finalLoadingServices.ChromeTraceEvents.clear();
    std::string text = Json(Json::Members{{"meta_user", "Dunmarrow start-up"},
                                          {"meta_cpu_count", std::thread::hardware_concurrency()},
                                          {"traceEvents", std::move(events)}})
                           .Dump();
    LogInfo("Chrome trace JSON dump:\n" + text);
    std::string path = Files::DataFolder() + "/chrome-trace.json";
    Files::Write(path, text);
    LogInfo("Wrote chrome trace JSON dump to: " + path);
}
