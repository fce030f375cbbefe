#include "engine/core/errors.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/ui/music/audio_service.h"

static constexpr const char* cityMusic = "Music_City";
static constexpr const char* shootoutMusic = "Music_Shootout";
static constexpr const char* postShootoutMusic = "Music_PostShootout";
static constexpr const char* cityAmbience = "AMB_City";
static constexpr const char* closeAmbience = "AMB_City_Close"; // single houses…
static constexpr const char* farAmbience = "AMB_City_Far";     // …and all the roofs
static constexpr const char* mansionAmbience = "AMB_Mansion";
static constexpr const char* shootoutAmbience = "AMB_ShootOut";

static void FadeOut(std::initializer_list<const char*> items)
{
    for (const char* item : items)
        if (Sound::IsPlaying(item))
            Sound::Stop(item, 3);
}

static void PlayUnlessPlaying(const char* item, float volume)
{
    if (!Sound::IsPlaying(item))
        Sound::Play(item, {.volume = volume});
}

StateMachine& AudioService::FSM()
{
    if (!fsm)
        throw InvalidOperationError("AudioService FSM has not been initialised");
    return *fsm;
}

void AudioService::ConstructAudioServiceFSM()
{
    fsm = New<StateMachine>("AudioService");
    fsm->AddState("Pause"); // what plays plays on
    fsm->AddState("Mansion", {this, &AudioService::State_Mansion_OnEnter});
    fsm->AddState("City", {this, &AudioService::State_City_OnEnter}, {this, &AudioService::State_City_OnUpdate},
                  {this, &AudioService::State_City_OnExit});
    fsm->AddState("Shootout", {this, &AudioService::State_Shootout_OnEnter}, {},
                  {this, &AudioService::State_Shootout_OnExit});
    for (const char* state : {"Pause", "Mansion", "Shootout", "City"})
        fsm->AddGlobalTransition(state);
    fsm->SetStartState("City");
}

void AudioService::OnUpdate()
{
    if (fsm)
        fsm->UpdateStateMachine();
}

// A restart begins in silence.
void AudioService::OnDestroy()
{
    Sound::StopCategory("Music", 2);
    Sound::StopCategory("Ambiences", 2);
}

// The city's music goes on until the mansion's scene brings its own, and its hearth.
void AudioService::State_Mansion_OnEnter(StateMachine&, const AnyValue&)
{
    if (musicState == MusicState::Mansion)
        return;
    FadeOut({shootoutMusic, postShootoutMusic, cityAmbience, shootoutAmbience});
    musicState = MusicState::Mansion;
    EventManager::FireGuarded(Au_OnEnterMansion{}, this);
}

void AudioService::State_City_OnEnter(StateMachine&, const AnyValue&)
{
    PlayUnlessPlaying(cityAmbience, 3);
    if (musicState != MusicState::City)
    {
        FadeOut({shootoutMusic, postShootoutMusic, mansionAmbience, shootoutAmbience});
        PlayUnlessPlaying(cityMusic, musicState == MusicState::Menu ? 3 : 2);
        if (musicState != MusicState::Menu)
            musicState = MusicState::City;
    }
    Sound::Play(closeAmbience);
    Sound::Play(farAmbience);
}

// As the camera comes down, the hum of the city gives way to the street below.
void AudioService::State_City_OnUpdate(StateMachine&)
{
    const float zoom = CitySceneState::CameraZoom;
    SoundItem* close = Sound::Find(closeAmbience);
    SoundItem* far = Sound::Find(farAmbience);
    if (zoom == lastCameraZoom || !close || !far)
        return;
    close->volume = zoom;
    far->volume = 1 - zoom;
    lastCameraZoom = zoom;
}

void AudioService::State_City_OnExit(StateMachine&)
{
    Sound::Stop(closeAmbience, 3);
    Sound::Stop(farAmbience, 3);
}

void AudioService::HushCity(bool hushed)
{
    if (hushed && Sound::IsPlaying(cityAmbience))
        Sound::Stop(cityAmbience, 2);
    if (!hushed && FSM().IsInState("City"))
        PlayUnlessPlaying(cityAmbience, 2);
}

void AudioService::State_Shootout_OnEnter(StateMachine&, const AnyValue&)
{
    FadeOut({cityMusic, postShootoutMusic, cityAmbience});
    PlayUnlessPlaying(shootoutMusic, 2);
    PlayUnlessPlaying(shootoutAmbience, 2);
    musicState = MusicState::Shootout;
}

void AudioService::State_Shootout_OnExit(StateMachine&)
{
    FadeOut({shootoutMusic});
}
