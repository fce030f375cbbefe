/*
 * Tracks services whose start tasks are running. AddService begins a task and files it under the
 * service's address; PopCompletedInitServices, called again and again, reports, traces and removes
 * what has finished. WaitUntilAllComplete does that polling once a frame.
 */
#include "game/framework/start/loading_services_collection.h"

#include "engine/core/text.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "game/framework/services/service_list.h"

void LoadingServicesCollection::AddService(Ref<Object> service, const InitServiceData* entry,
                                           const std::function<Task<>()>& begin)
{
    // Taken before begin(), so that work done ahead of the task's first wait is counted too.
    const double startTime = Time::SinceStart();
    // A null entry marks the final phase, which records no dependencies. The counter is raised
    // first, so indices begin at 1.
    RunningTaskServiceData running{service, begin(), {}, entry == nullptr, startTime, ++addCounter};
    if (entry)
        for (const ClassInfo* dependency : entry->dependencies)
            running.dependencies.push_back(dependency->Name());
    // try_emplace keeps an entry that exists, so an earlier one for the same service has to go
    // first.
    loadingServices.erase(service.Raw());
    loadingServices.try_emplace(service.Raw(), std::move(running));
}

std::vector<Ref<Object>> LoadingServicesCollection::PopCompletedInitServices()
{
    std::vector<Ref<Object>> finished;
    for (auto& [key, running] : loadingServices)
    {
        if (!running.initServiceTask.IsDone())
            continue;
        // Result() throws the task's error, so the caller gets no list.
        if (running.initServiceTask.Status() == TaskStatus::Failed)
            running.initServiceTask.Result(); // ends the whole start
        // Fractions are cut off: 1.2345 s becomes 1234 ms, and the signal gets 1.234.
        std::int64_t milliseconds = std::int64_t((Time::SinceStart() - running.startTime) * 1000);
        finished.push_back(running.service);
        OnServiceTaskComplete(*running.service, float(milliseconds) / 1000);
        ChromeTraceEvents.push_back(TraceEvent(running, milliseconds));
    }
    // Erased only now, since removing entries inside the loop would invalidate its iterator.
    for (const Ref<Object>& service : finished)
        loadingServices.erase(service.Raw());
    return finished;
}

Json LoadingServicesCollection::TraceEvent(const RunningTaskServiceData& running, std::int64_t milliseconds) const
{
    std::string dependencies = Join(running.dependencies, ", ", std::identity());
    Json args(Json::Members{{"ms", milliseconds}});
    if (!running.isFinal)
        args.Set("dependencies", dependencies.empty() ? "None" : dependencies);
    // Chrome's trace format counts in microseconds: a start at 2.5 s gives ts 2500000, and 40 ms
    // gives dur 40000. "X" is an event with a start and a length; the index as tid gives each
    // service its own row.
    return Json(Json::Members{{"pid", 1},
                              {"tid", running.addIndex},
                              {"ts", std::int64_t(running.startTime * 1'000'000)},
                              {"dur", milliseconds * 1000},
                              {"ph", "X"},
                              {"name", Format("{0} ({1}ms)", running.service->GetClass().Name(), milliseconds)},
                              {"args", args}});
}

Task<> LoadingServicesCollection::WaitUntilAllComplete()
{
    // Returns without waiting a frame when nothing is running. An error from a failed task leaves
    // through here.
    while (!Empty())
    {
        co_await NextFrame();
        PopCompletedInitServices();
    }
}

std::vector<Ref<Object>> LoadingServicesCollection::Services() const
{
    std::vector<Ref<Object>> services;
    for (const auto& [key, running] : loadingServices)
        services.push_back(running.service);
    return services;
}

// Drops the trace events as well, so they must be written out before this.
void LoadingServicesCollection::Clear()
{
    loadingServices.clear();
    ChromeTraceEvents.clear();
    addCounter = 0;
}
