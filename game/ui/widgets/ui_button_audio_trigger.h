#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/scene/component.h"
#include "engine/ui/button.h"

// What the interface sounds like. Fired as an event, it is heard.
ENUM(UISoundType, UI_In = 1, UI_Confirm = 2, UI_Out = 4, UI_UpgradeBtn = 8, UI_PanelUp = 16, UI_PanelDown = 32,
     UI_CurrencyTick = 64, UI_Purchase = 128, UI_Claim = 256, UI_NextCapo = 512, UI_Scroll = 1024);
FLAGS(UISoundType);

// Lets a button be heard: its own object's, unless content names another. Beside a tab or a tick box it is heard with
// each tap.
class UI_Button_AudioTrigger : public Component, public PointerListener
{
public:
    static void Describe(Class<UI_Button_AudioTrigger>& c);

    void OnClick(const Touch&) override;

    UISoundType uISoundType = UISoundType::UI_Confirm;

protected:
    void OnCreate() override;

private:
    void OnButtonClick();

    Ref<Button> button;
};

// Lets buttons and animations play a sound by its name.
class BasicAudioPlay : public Component
{
public:
    static void Describe(Class<BasicAudioPlay>& c);

    void PlayAudio(std::string audioToPlay);
};
