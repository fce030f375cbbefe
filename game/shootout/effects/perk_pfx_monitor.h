#pragma once

#include "engine/scene/component.h"

#include <string>

// What is seen of a perk on its owner. Once it has lasted long enough it fades, and takes itself away.
class PerkPFXMonitor : public Component
{
public:
    static void Describe(Class<PerkPFXMonitor>& c);

    // For so many seconds; 0: as long as the effect lasts by itself. Without an effect nothing happens.
    static void Create(SceneObject& owner, const std::string& effect, float seconds);

protected:
    void OnUpdate() override;

private:
    double endsAt = 0; // by the fight's clock
};
