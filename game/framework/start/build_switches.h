#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/scene/component.h"

// The platforms that something is meant for. In content: "Android", or ["Android", "IPhone"].
ENUM(PlatformFlags, Empty = 0, Android = 1, IPhone = 2, Desktop = 4, Everything = 7);
FLAGS(PlatformFlags);

// Products, offers and reports are those of the Android game, wherever it runs.
inline constexpr PlatformFlags runningPlatform = PlatformFlags::Android;

// Components that take something out of the builds and devices it isn't meant for.

class DestroyForEnvironment : public Component
{
public:
    static void Describe(Class<DestroyForEnvironment>& c);

protected:
    void OnEnable() override;

private:
    std::vector<std::string> destroyForEnvironments;
};

// Only switches its object off.
class DestroyForPlatforms : public Component
{
public:
    static void Describe(Class<DestroyForPlatforms>& c);

protected:
    void OnEnable() override;

private:
    PlatformFlags destroyOnPlatforms = PlatformFlags::Empty;
};

// Leaves its object on if the device is already known as a developer's.
class DisableIfFinal : public Component
{
public:
    static void Describe(Class<DisableIfFinal>& c);

protected:
    void OnCreate() override;
};

// Asks whether it is a developer's device, and switches the other component off if not.
class EnableOnlyForDeviceId : public Component
{
public:
    static void Describe(Class<EnableOnlyForDeviceId>& c);

protected:
    void OnCreate() override { CheckForDebugEnabled().Forget(); }

private:
    Task<> CheckForDebugEnabled();

    Ref<Component> behaviour;
};
