/*
 * Fires its sound type as an event for a click on the button that content names or, failing that,
 * the one on its own object.
 */
#include "game/ui/ui_button_audio_trigger.h"

#include "engine/core/value_types.h"
#include "game/framework/event_manager.h"

DESCRIBE(UI_Button_AudioTrigger)
{
    c.Extends<Component>();
    c.Field("uISoundType", &UI_Button_AudioTrigger::uISoundType);
    c.Field("button", &UI_Button_AudioTrigger::button);
}

void UI_Button_AudioTrigger::OnCreate()
{
    if (!button)
        button = GetObject().Find<Button>();
    if (button)
        button->clicked.Add(this, &UI_Button_AudioTrigger::OnButtonClick);
}

void UI_Button_AudioTrigger::OnClick(const Touch&)
{
    // With a button, its signal already fires the event, and a second one would sound twice.
    if (!button)
        OnButtonClick();
}

void UI_Button_AudioTrigger::OnButtonClick()
{
    EventManager::Fire(uISoundType, this);
}
