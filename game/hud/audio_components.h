#pragma once

#include "engine/scene/component.h"

enum class VolumeSoundTypes : std::int32_t;

class Label;
class Playback;
class Slider;

// Plays a sound for as long as its object is there to be seen. Music may take the place of other music; what plays
// afterwards, the next place says.
//     "Au_PlayWhileAlive": { "itemString": "Music_Mansion", "insteadOf": "Music_City" }
class Au_PlayWhileAlive : public Component
{
public:
    static void Describe(Class<Au_PlayWhileAlive>& c);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string itemString;
    std::string insteadOf;
    int fadeTime = 2; // seconds
};

// Lets a particle effect be heard, once each time that it plays; what flies first and bursts then is heard twice.
//     "AudioParticleEvent": { "startItem": "ROCKETS_Rise", "item": "ROCKET_Bursts", "automaticStartDelay": true }
class AudioParticleEvent : public Component
{
public:
    static void Describe(Class<AudioParticleEvent>& c);

protected:
    void OnUpdate() override;

private:
    std::string startItem; // at once, whatever is still to come
    std::string item;
    bool automaticStartDelay = false; // it waits until the first particle is seen
    bool hasStarted = false;
    bool hasPlayed = false;
};

// The music of the start, unless the player has switched music off. It plays on over the login, until an Au_FadeSplash
// comes along with a scene that has music of its own.
class Au_SplashMusic : public Component
{
public:
    static void Describe(Class<Au_SplashMusic>& c);

protected:
    void OnStart() override;
    void OnDestroy() override; // fades out

private:
    Ref<Playback> playback;
};

class Au_FadeSplash : public Component
{
public:
    static void Describe(Class<Au_FadeSplash>& c);

protected:
    void OnStart() override;
};

// What the player has switched off (1) on this device. The blank belongs to its key.
inline constexpr const char* PlayerPrefKey_Sound = "PlayerPrefKey_Sound"; // music
inline constexpr const char* PlayerPrefKey_SFX = "PlayerPrefKey_SFX";
inline constexpr const char* PlayerPrefKey_Haptics = "PlayerPrefKey_Haptics ";

// From the first sound on, everything is as loud as he has left it.
void ApplyKeptVolumes();

// How loud the music is, or all that is no music, beside the switch that turns it off. What the player has chosen is
// kept on this device.
class UI_VolumeSlider : public Component
{
public:
    static void Describe(Class<UI_VolumeSlider>& c);

    void Init();
    void SwitchOn(bool on); // off it can't be moved

private:
    void OnValueChanged(float value);
    void Apply(float volume);

    VolumeSoundTypes type{}; // Music, or SFX for all the rest
    Ref<Slider> slider;
    Ref<Label> amountText; // in percent
};
