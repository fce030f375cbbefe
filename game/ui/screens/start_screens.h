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

// For the scene of a second start, whose only button ends it.
class AlreadyRunningMessage : public Component
{
public:
    static void Describe(Class<AlreadyRunningMessage>& c);

    void Quit();
};
