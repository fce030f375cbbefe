/*
 * Makes the interface and currency changes audible. InitEssentials subscribes OnUISound to
 * UISoundType and ties each currency cue to a fixed sound item; the event manager does the rest.
 */
#include "game/audio_hud/ui_sound_service.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"
#include "game/records/audio_cues.h"

DESCRIBE(UISoundService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Audio");
}

// Only the pointer is captured, so the text must live as long as the subscription.
template <class Cue>
static void Hear(const char* item)
{
    EventManager::Listen<Cue>([item] { Sound::Play(item); });
}

void UISoundService::InitEssentials()
{
    EventManager::Listen<UISoundType>({this, &UISoundService::OnUISound});
    Hear<Au_AddSoftCurrency>("CURRENCY_AddSoftCurrency");
    Hear<Au_RemoveSoftCurrency>("CURRENCY_RemoveSoftCurrency");
    Hear<Au_RemoveHardCurrency>("CURRENCY_RemoveHardCurrency");
    Hear<Au_RemoveUpgradeCurrency>("CURRENCY_RemoveUpgradeCurrency");
    Hear<Au_AddHardCurrency>("CURRENCY_AddHardCurrency");
    Hear<Au_AddCapoCurrency>("CURRENCY_AddCapoCurrency");
    Hear<Au_AddStoreCurrency>("CURRENCY_AddChestCurrency");
    Hear<Au_AddWeaponHittingHud>("CURRENCY_WeaponHitsHud");
}

void UISoundService::OnUISound(const AnyValue&, const UISoundType& sounds)
{
    // One shared bit is enough, so a combined value plays several sounds, one for each matching
    // member. The member's name is the item's name.
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
        if (int(sounds) & kind.value)
            Sound::Play(kind.name);
}
