#pragma once

#include "engine/scene/component.h"
#include "game/records/loc_id.h"
#include "game/ui/panels/ui_panel.h"
#include "game/ui/texts/loc_struct.h"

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
class UILocLabelBase;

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

// For the scene of a start that goes no further. It tells why, and its only button ends the game.
class StartObstacleMessage : public Component
{
public:
    static void Describe(Class<StartObstacleMessage>& c);

    inline static LocStruct title, body; // set before the scene is loaded

    void Quit();

protected:
    void OnCreate() override;

private:
    Ref<UILocLabelBase> titleText;
    Ref<UILocLabelBase> bodyText;
};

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

class Image;

// Covers the screen while the services start, and tells what they do and how far they are.
class PNL_Splash : public UIPanel
{
public:
    static void Describe(Class<PNL_Splash>& c);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Ref<Image> loadingBar;
    float barSeconds = 1; // that it takes at least from one end to the other
    Ref<UILocLabelBase> loadingMessageText;
    LocID defaultLoadingText; // the label's own, for when no service has anything to say
};
