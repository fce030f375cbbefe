#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/framework/states/state_machine.h"
#include "game/records/item_kinds.h"

enum class UISoundType : std::int32_t;

struct Au_PopupDetail;
struct Au_ShootoutSpeedChanged;
class WeaponData;

// What the player can make louder or quieter: each is a category of content/sounds.
ENUM(VolumeSoundTypes, SFX, Music, UI, Ambiences, Capos, Buildings, Canvas, Currency, MansionEvents, Missions,
     PerksCards, PolicePol, Guns, ShootoutUI, VehicleEvents, Narrative, ShootoutSFX, Cars, Brooklyn_Sel, Brooklyn_Ambs,
     Vegas_Sel, Vegas_Ambs);

// Lets be heard what happens, and where the player is. Whoever moves him says so:
//     AudioService::FSM().ChangeState("City"); // or "Mansion", "Shootout", and "Pause" on the way there
// Its states are defined in music_states.cpp, and what sounds at an event in game/hud, which knows the events of all
// rooms (audio_cue_table.cpp, fight_sounds.cpp).
class AudioService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<AudioService>& c);

    // What a kind of button sounds like
    struct UISoundTypeData
    {
        static void Describe(Class<UISoundTypeData>& c);

        UISoundType uISoundType{};
        std::string clipName;
    };

    static StateMachine& FSM();

    // From 0 to 1.
    static void SetVolume(VolumeSoundTypes type, float volume);
    // By the player, with a click: 100 is on, 0 is off, and a slider says what lies between 0 and 1.
    static void ChangeVolume(VolumeSoundTypes type, float value);

    // While something covers it: its rain, its cars, and tills that are full.
    static void HushCity(const Object& by, bool hushed);

    // Before a fight's fanfare, in seconds. Until then its music fades.
    static constexpr float silenceBeforeFanfare = 0.3f;

    // Fights. Who has "Enemy" in his name is one.
    static std::string CreateFiringWeaponData(const WeaponData& weapon, Rarity rarity); // the name of its shot
    static void ShootoutFireWeapon(const WeaponData& weapon, const SceneObject& attacker);
    void ShootoutDamage(const SceneObject& receiver, bool isWoman, double currentHealth) const; // left after a hit

    void InitEssentials() override;
    void InitFinal() override {}

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    // Which music was started last
    MEMBER_ENUM(MusicState, Mansion, Menu, Shootout, City);

    // What things and fights sound like stands with the HUD.
    static void RegisterCues();
    void ListenToFights();
    void OnRecieved_UISoundData(const UISoundType& sounds);
    void OnRefused(SceneObject& control);
    void PopupEvent(const Au_PopupDetail& popup);
    void OnSpeedChanged(const Au_ShootoutSpeedChanged& speed);

    void ConstructAudioServiceFSM();
    void State_Mansion_OnEnter(StateMachine&, const AnyValue&);
    void State_City_OnEnter(StateMachine&, const AnyValue&);
    void State_City_OnUpdate(StateMachine&);
    void State_City_OnExit(StateMachine&);
    void State_Shootout_OnEnter(StateMachine&, const AnyValue&);
    void State_Shootout_OnExit(StateMachine&);

    static inline Ref<StateMachine> fsm;
    MusicState musicState = MusicState::Menu;
    float lastCameraZoom = 0;
    int lastRefusal = -1; // in which frame

    std::vector<UISoundTypeData> uISoundTypeDatas;
};
