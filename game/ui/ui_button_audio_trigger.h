#pragma once

#include "engine/ui/button.h"
#include "game/records/ui_sound_type.h"

// Lets a button be heard: its own object's, unless content names another.
class UI_Button_AudioTrigger : public Component
{
public:
    static void Describe(Class<UI_Button_AudioTrigger>& c);

protected:
    void OnCreate() override;

private:
    void OnButtonClick();

    UISoundType uISoundType = UISoundType::UI_Confirm;
    Ref<Button> button;
};
