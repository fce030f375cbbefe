#pragma once

#include "engine/loop/task.h"

#include <string>

// Marks a class as a service: one instance, made and started by the ServiceProvider. It is of at most one of the kinds
// below; without one it has nothing to do at the start. Essentials run in the order of dependencies, the final steps
// once every service has finished its essentials.
class IService
{
public:
    virtual ~IService() = default;
};

class IServiceStandard : public virtual IService
{
public:
    static void Describe(Class<IServiceStandard>& c);

    virtual void InitEssentials() = 0;
    virtual void InitFinal() = 0;
};

// What the loading screen says while the service starts. A message that begins with "!" stands alone.
class IServiceLoadingMessage : public virtual IService
{
public:
    static void Describe(Class<IServiceLoadingMessage>& c);

    virtual std::string EssentialsLoadingMessage() const = 0;
    virtual std::string FinalLoadingMessage() const = 0;
};

class IServiceAsync : public IServiceLoadingMessage
{
public:
    static void Describe(Class<IServiceAsync>& c);

    virtual Task<> InitEssentials() = 0;
    virtual Task<> InitFinal() = 0;
};

// A service that shows its progress on the loading screen.
class ILoadingScreenService
{
public:
    virtual ~ILoadingScreenService() = default;
    virtual std::string LoadingScreenMessage() const = 0;
    virtual float PercentComplete() const = 0; // 0 to 1
};
