#include "game/audio_hud/ui_sound_service.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"

DESCRIBE(UISoundService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Audio");
}

void UISoundService::InitEssentials()
{
    EventManager::Listen<UISoundType>({this, &UISoundService::OnUISound});
}

void UISoundService::OnUISound(const AnyValue&, const UISoundType& sounds)
{
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
        if (int(sounds) & kind.value)
            Sound::Play(kind.name);
}
