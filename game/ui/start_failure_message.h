#pragma once

#include "engine/scene/component.h"

class Label;

// Tells the player that the game could not start, and why. It stands in the first scene, which stays then.
class StartFailureMessage : public Component
{
public:
    static void Describe(Class<StartFailureMessage>& c);

protected:
    void OnCreate() override;

private:
    void Tell(const std::string& reason);

    Ref<SceneObject> message; // switched on
    Ref<Label> reasonText;
};
