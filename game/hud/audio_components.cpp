/*
 * Starts, stops and scales sounds for scene objects and volume sliders. The components turn being
 * enabled, being destroyed or a running particle effect into calls to Sound, while volumes go from
 * Preferences or a slider through SetVolume to AudioService. Switches and volumes have separate
 * keys, so a muted sound keeps its chosen volume.
 */
#include "game/hud/audio_components.h"

#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/draw/particle_effect.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/music/audio_service.h"

#include <cmath>

DESCRIBE(Au_PlayWhileAlive)
{
    c.Extends<Component>();
    FIELDS(itemString, insteadOf, fadeTime);
}

DESCRIBE(AudioParticleEvent)
{
    c.Extends<Component>();
    FIELDS(startItem, item, automaticStartDelay);
}

DESCRIBE(Au_SplashMusic)
{
    c.Extends<Component>();
}

DESCRIBE(Au_FadeSplash)
{
    c.Extends<Component>();
}

DESCRIBE(UI_VolumeSlider)
{
    c.Extends<Component>();
    FIELDS(type, slider, amountText);
}

void Au_PlayWhileAlive::OnEnable()
{
    // The old music fades while the new one already starts, so the two overlap for fadeTime.
    if (!insteadOf.empty() && Sound::IsPlaying(insteadOf))
        Sound::Stop(insteadOf, float(fadeTime));
    Sound::Play(itemString);
}

void Au_PlayWhileAlive::OnDisable()
{
    Sound::Stop(itemString, float(fadeTime));
}

// Particles may outlive their effect: it is still the same time that it plays.
void AudioParticleEvent::OnUpdate()
{
    const auto& particles = GetObject().Need<ParticleEffect>();
    const bool isSeen = particles.Count() > 0;
    if (!particles.IsPlaying() && !isSeen)
    {
        // Cleared only when the effect has stopped and its last particle is gone; the next run
        // then sounds again.
        hasStarted = hasPlayed = false;
        return;
    }
    if (!std::exchange(hasStarted, true) && !startItem.empty())
        Sound::PlayAt(startItem, &GetObject());
    // The exchange stands last, so hasPlayed stays false while the item still waits for a
    // particle.
    if ((isSeen || !automaticStartDelay) && !std::exchange(hasPlayed, true))
        Sound::PlayAt(item, &GetObject());
}

void Au_SplashMusic::OnStart()
{
    if (Preferences::GetInt(PlayerPrefKey_Sound) != 0)
        return;
    playback = Sound::Play("Music_Splash");
    World::Current().MakePersistent(GetObject());
}

void Au_SplashMusic::OnDestroy()
{
    // Empty if music was switched off at the start.
    if (playback)
        playback->Stop(3);
}

void Au_FadeSplash::OnStart()
{
    if (SceneObject* splash = World::Current().FindObject("SplashMusic"))
        splash->Destroy();
}

static std::string KeyOf(VolumeSoundTypes type)
{
    return "Volume_" + ToText(type);
}

static void SetVolume(VolumeSoundTypes type, float volume)
{
    if (type == VolumeSoundTypes::Music)
        return AudioService::SetVolume(type, volume);
    // Any type but Music sets all the others alike.
    for (const EnumTable::Member& other : EnumTableOf(type).Members())
        if (VolumeSoundTypes(other.value) != VolumeSoundTypes::Music)
            AudioService::SetVolume(VolumeSoundTypes(other.value), volume);
}

static float KeptVolume(VolumeSoundTypes type)
{
    return Preferences::GetFloat(KeyOf(type), 1);
}

void ApplyKeptVolumes()
{
    using enum VolumeSoundTypes;
    // A switch that was never set reads 0, which means on.
    SetVolume(Music, Preferences::GetInt(PlayerPrefKey_Sound) == 0 ? KeptVolume(Music) : 0);
    SetVolume(SFX, Preferences::GetInt(PlayerPrefKey_SFX) == 0 ? KeptVolume(SFX) : 0);
}

void UI_VolumeSlider::Init()
{
    // Set before the listener is added, so showing the kept value doesn't store it again. The text
    // waits for Apply.
    slider->SetSilently(KeptVolume(type));
    slider->changed.Add(this, &UI_VolumeSlider::OnValueChanged);
}

void UI_VolumeSlider::Apply(float volume)
{
    SetVolume(type, volume);
    // 0.256 is shown as 26.
    amountText->SetText(ToText(int(std::lround(volume * 100))));
}

void UI_VolumeSlider::SwitchOn(bool on)
{
    slider->SetInteractable(on);
    // Off applies 0 but leaves the slider's position and the stored value, so switching on brings
    // the volume back.
    Apply(on ? slider->Value() : 0);
}

void UI_VolumeSlider::OnValueChanged(float value)
{
    Preferences::SetFloat(KeyOf(type), value);
    Apply(value);
}
