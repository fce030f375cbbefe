#pragma once

#include "engine/scene/component.h"

// Writes version and commit into the label beside it.
class VersionNumber_Display : public Component
{
public:
    static void Describe(Class<VersionNumber_Display>& c);

protected:
    void OnStart() override;
};
