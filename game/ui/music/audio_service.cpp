/*
 * Turns game events into calls to Sound. InitEssentials registers the listeners, the refusal
 * handler, the cues and the state machine, and from then on the service mostly reacts. A press on
 * a control arrives as UISoundType flags, and each flag is looked up in uISoundTypeDatas for its
 * clip. Refusals and clicks share lastRefusal, the frame of the latest refusal, which silences
 * clicks that come after it in that frame.
 */
#include "game/ui/music/audio_service.h"

#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/pointer.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"
#include "game/ui/widgets/ui_button_audio_trigger.h"

#include <algorithm>

DESCRIBE(AudioService::UISoundTypeData)
{
    FIELDS(uISoundType, clipName);
}

DESCRIBE(AudioService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.Audio");
    FIELDS(uISoundTypeDatas);
}

// The listener keeps the bare pointer, so item must live as long as the listener does: pass a
// string literal.
template <class Cue>
static void StopOnEvent(const char* item)
{
    EventManager::Listen<Cue>(
        [item]
        {
            if (Sound::IsPlaying(item))
                Sound::Stop(item);
        });
}

void AudioService::InitEssentials()
{
    EventManager::Listen<UISoundType>({this, &AudioService::OnRecieved_UISoundData});
    EventManager::Listen<Au_PopupDetail>({this, &AudioService::PopupEvent});
    Pointer::Refused().Add(this, &AudioService::OnRefused);
    StopOnEvent<Au_MapNode_Loop_Stop>("BUILDING_CityMap_Loop");
    StopOnEvent<Au_Narrative_Text_Blip_Stop>("NARRATIVE_Text_Blip");
    RegisterCues();
    ListenToFights();
    ConstructAudioServiceFSM();
}

// A refused press still clicks its button: it is heard as a refusal alone.
void AudioService::OnRecieved_UISoundData(const UISoundType& sounds)
{
    if (Time::Frame() == lastRefusal)
        return;
    // Flags may be combined: 5 plays the clips of the kinds with values 1 and 4. A kind of value 0
    // never matches, and one without an entry or clip name stays silent.
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
    {
        if (!(int(sounds) & kind.value))
            continue;
        auto data = std::ranges::find(uISoundTypeDatas, UISoundType(kind.value), &UISoundTypeData::uISoundType);
        if (data != uISoundTypeDatas.end() && !data->clipName.empty())
            Sound::Play(data->clipName);
    }
}

// Several may refuse the same press, and are heard once.
void AudioService::OnRefused(SceneObject&)
{
    // The exchange stores this frame and yields the one before: of two refusals in frame 50 the
    // first finds an older number and fires, the second finds 50.
    if (std::exchange(lastRefusal, Time::Frame()) != Time::Frame())
        EventManager::FireGuarded(Au_Refusal{}, this);
}

void AudioService::PopupEvent(const Au_PopupDetail& popup)
{
    // Only the category is put in capitals: "Shop", "Sale" and "Open" give SHOP_Sale_Open.
    Sound::Play(Format("{0}_{1}_{2}", ToUpper(ToText(popup.audioCategory)), popup.pupName, ToText(popup.action)));
}

void AudioService::ChangeVolume(VolumeSoundTypes type, float value)
{
    const bool isOn = value == 100;
    Sound::Play(isOn ? "SETTING_SwitchOn" : "SETTING_SwitchOff");
    // Only 100 is converted, to 1. Other values pass unchanged, so 0.4 stays 0.4.
    SetVolume(type, isOn ? 1 : value);
}

void AudioService::HushCity(const Object& by, bool hushed)
{
    for (const VolumeSoundTypes type :
         {VolumeSoundTypes::Ambiences, VolumeSoundTypes::Cars, VolumeSoundTypes::VehicleEvents})
        Sound::Hush(ToText(type), by, hushed);
}

void AudioService::SetVolume(VolumeSoundTypes type, float volume)
{
    Sound::SetCategoryVolume(ToText(type), volume);
    if (type != VolumeSoundTypes::ShootoutSFX)
        return;
    Sound::SetCategoryVolume("ShootoutVO", volume); // voices belong to the fight
    Sound::SetCategoryVolume("EnemyShootoutVO", volume);
}
