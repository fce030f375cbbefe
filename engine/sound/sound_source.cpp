/*
 * Ties a sound to its object's life: enabling may start it, disabling fades it out, and volume is
 * handed on every frame.
 */
#include "engine/sound/sound_source.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"

DESCRIBE(SoundSource)
{
    c.Extends<Component>();
    FIELDS(item, volume, playOnStart, fade);
    c.Operation("Play", &SoundSource::Play);
    c.Operation("Stop", &SoundSource::Stop);
}

void SoundSource::OnEnable()
{
    if (playOnStart)
        Play();
}

void SoundSource::Play()
{
    // Otherwise the old sound would play on with nothing left to stop it.
    Stop();
    playback = Sound::PlayAt(item, &GetObject(), {.volume = volume});
}

void SoundSource::Stop()
{
    if (playback)
        playback->Stop(fade);
}

void SoundSource::OnLateUpdate()
{
    if (playback)
        playback->volume = volume;
}

void SoundSource::OnDisable()
{
    Stop();
}
