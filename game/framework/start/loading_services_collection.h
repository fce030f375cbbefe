#pragma once

#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "engine/core/signal.h"
#include "engine/loop/task.h"

struct InitServiceData;

// The services that are busy starting in one phase.
class LoadingServicesCollection
{
public:
    // The entry is none in the final phase.
    void AddService(Ref<Object> service, const InitServiceData* entry, const std::function<Task<>()>& begin);

    // Takes out those that have finished. One that failed throws its error.
    std::vector<Ref<Object>> PopCompletedInitServices();
    Task<> WaitUntilAllComplete();

    std::vector<Ref<Object>> Services() const;
    bool Empty() const { return loadingServices.empty(); }
    bool ContainsService(const Object& service) const { return loadingServices.contains(&service); }
    void Clear();

    Signal<Object&, float> OnServiceTaskComplete; // with the seconds it took
    Json::Array ChromeTraceEvents;                // of those that have finished

private:
    struct RunningTaskServiceData
    {
        Ref<Object> service;
        Task<> initServiceTask;
        std::vector<std::string> dependencies;
        bool isFinal;
        double startTime;
        int addIndex;
    };

    Json TraceEvent(const RunningTaskServiceData& running, std::int64_t milliseconds) const;

    OrderedMap<const Object*, RunningTaskServiceData> loadingServices;
    int addCounter = 0;
};
