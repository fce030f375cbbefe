#pragma once

#include "game/framework/service_kinds.h"
#include "game/records/ui_sound_type.h"

class AnyValue;

// Lets the interface be heard: each kind of UISoundType is the name of a sound.
class UISoundService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<UISoundService>& c);

    void InitEssentials() override;
    void InitFinal() override {}

private:
    void OnUISound(const AnyValue& sender, const UISoundType& sounds);
};
