#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/framework/services/service_kinds.h"

// Tells the purchase reports of whom they are. Those of players and those of developers are kept apart.
class PurchaseReportsService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<PurchaseReportsService>& c);

    static bool IsDebug() { return isDebug; }

    void InitEssentials() override {}
    void InitFinal() override;

private:
    static Task<> Begin();
    static Task<bool> IsLiveApp(); // this version is one that players have

    static inline bool isDebug = false;
};

class ErrorReportsSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<ErrorReportsSettings>& c);

    bool enabled = false;
};

// Reports the errors of the log, each text once.
class ErrorReportsService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<ErrorReportsService>& c);

    void InitEssentials() override {}
    void InitFinal() override;
};
