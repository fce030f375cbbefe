#pragma once

#include "engine/scene/component.h"

// The first thing that the player sees: a moving picture that lies over everything until the panels are there. Its
// animator plays "On", and "Off" once "Enabled" is off.
class InitialSplashScreen : public Component
{
public:
    static void Describe(Class<InitialSplashScreen>& c);

protected:
    void OnCreate() override;
    void OnStart() override { Run(Play()); }

private:
    Task<> Play();
};
