#pragma once

#include "game/framework/services/quillton_behaviour.h"
#include "game/framework/services/service_kinds.h"

// The game's asynchronous services: components that wait for server, connection and reports, and tell the reports when
// they start. One that overrides a step keeps that only by calling it.
class DunmarrowAsyncServiceBase : public QuilltonBehaviour, public IServiceAsync
{
public:
    static void Describe(Class<DunmarrowAsyncServiceBase>& c);

    Task<> InitEssentials() override;
    Task<> InitFinal() override;

private:
    void ReportLoad(const char* status);
    std::string ServiceName() const; // "SVC_CapoService" reports as "capo_service"
};
