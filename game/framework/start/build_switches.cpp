/*
 * Switches objects or components off, or removes them, by environment, platform or device. The
 * environment and platform checks run on enabling, the two device checks on creation; of those,
 * one reads only what is already known and the other waits for the look-up.
 */
#include "game/framework/start/build_switches.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/scene_object.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/start/game_settings.h"
#include "game/framework/start/tracking_consent.h"

DESCRIBE(DestroyForEnvironment)
{
    c.Extends<Component>();
    FIELDS(destroyForEnvironments);
}

DESCRIBE(DestroyForPlatforms)
{
    c.Extends<Component>();
    FIELDS(destroyOnPlatforms);
}

DESCRIBE(DisableIfFinal)
{
    c.Extends<Component>();
}

DESCRIBE(EnableOnlyForDeviceId)
{
    c.Extends<Component>();
    FIELDS(behaviour);
}

void DestroyForEnvironment::OnEnable()
{
    // Without the settings the environment is unknown, so the object stays.
    if (!EnvironmentSettings::EnsureInstance())
        Log::Error("Unable to load environment settings to test for object removal");
    else if (UvUtils::Contains(destroyForEnvironments, EnvironmentSettings::Name()))
        GetObject().Destroy();
}

void DestroyForPlatforms::OnEnable()
{
    // The running platform is a constant, so a mask of Android and IPhone (1 | 2 = 3) matches,
    // while Desktop (4) alone doesn't.
    if (EnumExtensions::IsFlagSet(destroyOnPlatforms, runningPlatform))
        GetObject().SetActive(false);
}

void DisableIfFinal::OnCreate()
{
    if (!DebugAdID::IsDebugUser())
        GetObject().SetActive(false);
}

Task<> EnableOnlyForDeviceId::CheckForDebugEnabled()
{
    bool isDebugUser = co_await DebugAdID::SearchDebugUser();
    Log::Info("Debug user: " + ToText(isDebugUser));
    // Until the look-up ends, the component keeps the state it had.
    if (!isDebugUser && behaviour)
        behaviour->SetEnabled(false);
}
