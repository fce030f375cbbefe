#pragma once

#include "game/framework/services/service_kinds.h"
#include "game/records/game_constants.h"

class AnyValue;

// Lets be heard what happens: each cue has its sound, and each kind of UISoundType is the name of one.
class AudioService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<AudioService>& c);

    void InitEssentials() override;
    void InitFinal() override {}

private:
    void OnUISound(const AnyValue& sender, const UISoundType& sounds);
};
