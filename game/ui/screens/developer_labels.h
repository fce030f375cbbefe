#pragma once

#include "engine/scene/component.h"

// For developers who set DrawDebugFSMData: where the game is in its state machines, in the label beside it.
class StatePathLabel : public Component
{
public:
    static void Describe(Class<StatePathLabel>& c);

protected:
    void OnUpdate() override;
};

// Writes version and commit into the label beside it.
class VersionNumber_Display : public Component
{
public:
    static void Describe(Class<VersionNumber_Display>& c);

protected:
    void OnStart() override;
};
