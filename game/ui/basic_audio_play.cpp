/*
 * Offers content an operation that plays a sound by its name; a name that is blank once trimmed
 * plays nothing.
 */
#include "game/ui/basic_audio_play.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"

DESCRIBE(BasicAudioPlay)
{
    c.Extends<Component>();
    c.Operation("PlayAudio", &BasicAudioPlay::PlayAudio);
}

void BasicAudioPlay::PlayAudio(std::string audioToPlay)
{
    if (!Trim(audioToPlay).empty())
        Sound::Play(audioToPlay);
}
