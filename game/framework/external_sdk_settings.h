#pragma once

#include "engine/core/class_info.h"

// Puts the outside services, such as reports and shop, into their development mode.
class ExternalSDKSettings : public Object
{
public:
    static void Describe(Class<ExternalSDKSettings>& c);

    // A build without these settings is one for developers.
    static bool IsDevEnabled(const Ref<ExternalSDKSettings>& settings) { return !settings || settings->isDev; }

    bool isDev = false;
};
