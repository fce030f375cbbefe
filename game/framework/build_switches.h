#pragma once

#include "engine/scene/component.h"
#include "game/framework/platform_flags.h"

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
