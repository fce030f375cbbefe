#pragma once

#include "game/framework/services/service_kinds.h"
#include "game/records/game_constants.h"

class AnyValue;

// Lets the interface and money be heard: each kind of UISoundType is the name of a sound.
class UISoundService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<UISoundService>& c);

    void InitEssentials() override;
    void InitFinal() override {}

private:
    void OnUISound(const AnyValue& sender, const UISoundType& sounds);
};
