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
