#pragma once

#include "game/framework/services/service_list.h"
#include "game/framework/start/loading_services_collection.h"

#include <unordered_map>

// Makes every service of the program, starts them in the order of their dependencies and hands them to whoever names
// them in its description. There is one at a time; Service::Get asks it.
class ServiceProvider
{
public:
    // With static injection, classes that are no services get their shared service fields filled as well.
    ServiceProvider(Ref<GameSettings> settings, bool injectStaticDependencies);
    ~ServiceProvider();
    ServiceProvider(const ServiceProvider&) = delete;
    ServiceProvider& operator=(const ServiceProvider&) = delete;

    static ServiceProvider* Instance();

    // Only these are made, in place of all that the program has: for tests.
    void SetServiceTypes(std::vector<const ClassInfo*> types)
    {
        initServiceTypes = std::move(types);
        startsAllServices = false;
    }

    // Done when every service has finished both phases. Fails with the first error, and then the start is over.
    Task<> InitServicesAsync();

    // A service is found from the moment its essentials begin.
    Object* TryGetService(const ClassInfo& type) const;
    Object& GetService(const ClassInfo& type) const;
    bool ServiceFullyInitialised(const ClassInfo& type) const;
    const std::vector<Ref<Object>>& Services() const { return services; } // in the order in which they were made
    const std::vector<Ref<Object>>& CompletedServices() const { return initCompleteServices; } // as they finished
    // Called once a service of exactly this class has finished its essentials; at once when it has.
    void OnInitialised(const ClassInfo& type, Callback<void()> callback);

    // For the loading screen.
    static std::string LoadingServicesMessage();
    static float PercentLoaded();

    Signal<Object&> OnServiceInitEssentialsStart;
    Signal<Object&, float> OnServiceInitEssentialsComplete;
    Signal<Object&> OnServiceInitFinalStart;
    Signal<Object&, float> OnServiceInitFinalComplete;

private:
    struct PendingService
    {
        InitServiceData data;
        Ref<Object> service;
    };

    std::vector<PendingService> InstantiateAllServices(std::vector<InitServiceData> list);
    Ref<Object> InstantiateService(const InitServiceData& entry, SceneObject& container);
    Task<> InitServiceEssentials(std::vector<PendingService> pending);
    Task<> InitServiceFinals();
    bool CallInitEssentialsOnReadyServices(std::vector<PendingService>& pending);
    void CallServiceInitEssentials(const PendingService& entry);
    void CallServiceInitFinal(const Ref<Object>& service);
    std::vector<const ClassInfo*> GetUninitialisedDependencies(const InitServiceData& entry) const;
    void ThrowCircularDependencyError(const std::vector<PendingService>& pending) const;
    void RegisterService(const Ref<Object>& service);
    void MarkComplete(const Ref<Object>& service);
    void InjectServicesDependencies(Object& service, DependencyKind kind) const;
    void InjectStaticServiceDependencies(DependencyKind kind) const;
    void Inject(const ClassInfo& type, Object* instance, DependencyKind kind) const;
    std::string LoadingText(bool essentials, bool single, std::string& shared) const;
    void OutputChromeTraceJsonDump();
    bool IsVerbose() const { return settings->FrameworkBootstrapperLogging == LogLevel::Verbose; }

    Ref<GameSettings> settings;
    bool injectStaticDependencies;
    std::vector<const ClassInfo*> initServiceTypes;
    bool startsAllServices = true; // else classes that want a missing one go without any
    std::vector<Ref<Object>> services;
    std::unordered_map<const ClassInfo*, Object*> serviceLookup;
    std::vector<Ref<Object>> initCompleteServices;
    std::unordered_map<const ClassInfo*, std::vector<Callback<void()>>> serviceInitialisedCallbacks;
    LoadingServicesCollection essentialsLoadingServices;
    LoadingServicesCollection finalLoadingServices;
    bool allServicesInitialised = false;
};
