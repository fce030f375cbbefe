/*
 * Turns clicks into sounds: one component fires its sound type as an event, the other plays a
 * sound by name. The first listens to a button, or to clicks on its own object where there is
 * none.
 */
#include "game/ui/widgets/ui_button_audio_trigger.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"

DESCRIBE(UI_Button_AudioTrigger)
{
    c.Extends<Component>();
    FIELDS(uISoundType, button);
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
    // A button's signal is already tied to the same handler, so this must stay out of its way.
    if (!button)
        OnButtonClick();
}

void UI_Button_AudioTrigger::OnButtonClick()
{
    EventManager::FireGuarded(uISoundType, this);
}

DESCRIBE(BasicAudioPlay)
{
    c.Extends<Component>();
    c.Operation("PlayAudio", &BasicAudioPlay::PlayAudio);
}

void BasicAudioPlay::PlayAudio(std::string audioToPlay)
{
    // A blank name plays nothing.
    if (!Trim(audioToPlay).empty())
        Sound::Play(audioToPlay);
}
