#pragma once

#include "engine/scene/component.h"
#include "game/records/loc_id.h"

class UILocLabelBase;

// What the player sees while he is signed in.
class LoginScreen : public Component
{
public:
    static void Describe(Class<LoginScreen>& c);

protected:
    void OnUpdate() override;

private:
    Ref<UILocLabelBase> stateText;
    LocID signingInText = "Login_SigningIn";
    LocID signedInText = "Login_Welcome";
    Ref<SceneObject> progress; // seen as long as it takes
};
