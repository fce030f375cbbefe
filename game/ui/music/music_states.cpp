#include "engine/core/errors.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/ui/music/audio_service.h"

static constexpr const char* cityMusic = "Music_City";
static constexpr const char* shootoutMusic = "Music_Shootout";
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

// What a fight ends with plays on until the next place is there.
static void FadeOutResults()
{
    FadeOut({"Music_PostShootout", "SHOOTOUT_ShootoutResultsWin", "SHOOTOUT_ShootoutResultsLose"});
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
    FadeOut({shootoutMusic, cityAmbience, shootoutAmbience});
    FadeOutResults();
    musicState = MusicState::Mansion;
    EventManager::FireGuarded(Au_OnEnterMansion{}, this);
}

void AudioService::State_City_OnEnter(StateMachine&, const AnyValue&)
{
    PlayUnlessPlaying(cityAmbience, 3);
    // Also after a mansion that couldn't be shown, whose music has taken the city's place
    PlayUnlessPlaying(cityMusic, musicState == MusicState::Menu ? 3 : 2);
    if (musicState != MusicState::City)
    {
        FadeOut({shootoutMusic, mansionAmbience, shootoutAmbience});
        FadeOutResults();
        if (musicState != MusicState::Menu)
            musicState = MusicState::City;
    }
    PlayUnlessPlaying(closeAmbience, 1);
    PlayUnlessPlaying(farAmbience, 1);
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

// Each closed window leads back to the city: then the street goes on where it was.
void AudioService::State_City_OnExit(StateMachine& machine)
{
    if (machine.NextState() != machine.CurrentState())
        FadeOut({closeAmbience, farAmbience});
}

void AudioService::State_Shootout_OnEnter(StateMachine&, const AnyValue&)
{
    FadeOut({cityMusic, cityAmbience});
    FadeOutResults();
    PlayUnlessPlaying(shootoutMusic, 2);
    PlayUnlessPlaying(shootoutAmbience, 2);
    musicState = MusicState::Shootout;
}

void AudioService::State_Shootout_OnExit(StateMachine&)
{
    FadeOut({shootoutMusic});
}
