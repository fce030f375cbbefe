#pragma once

#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "game/records/game_constants.h"

// Lets a button be heard: its own object's, unless content names another. Beside a tab or a tick box it is heard with
// each tap.
class UI_Button_AudioTrigger : public Component, public PointerListener
{
public:
    static void Describe(Class<UI_Button_AudioTrigger>& c);

    void OnClick(const Touch&) override;

protected:
    void OnCreate() override;

private:
    void OnButtonClick();

    UISoundType uISoundType = UISoundType::UI_Confirm;
    Ref<Button> button;
};

// Lets buttons and animations play a sound by its name.
class BasicAudioPlay : public Component
{
public:
    static void Describe(Class<BasicAudioPlay>& c);

    void PlayAudio(std::string audioToPlay);
};
