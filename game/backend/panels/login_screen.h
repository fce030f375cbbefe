#pragma once

#include "engine/scene/component.h"
#include "game/records/loc_id.h"

class Animator;
class UILocLabelBase;

// The don's office, where the player is signed in. The desk tells how far that is.
class LoginScreen : public Component
{
public:
    static void Describe(Class<LoginScreen>& c);

    // He is let in.
    static Task<> Welcome(); // the lamps brighten: at once, if he touches anything
    static void CloseCurtain();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<UILocLabelBase> stateText;
    Ref<SceneObject> progress; // seen as long as it takes
    Ref<Animator> telephone;   // trembles while nobody answers
    Ref<Animator> lamps;
    float letInSeconds = 1.2f; // that the welcome takes
};

// Writes into the label beside it why the last login failed.
class LoginProblemText : public Component
{
public:
    static void Describe(Class<LoginProblemText>& c);

protected:
    void OnUpdate() override;
};
