#pragma once

#include "game/ads/commercial_adapter.h"

class Label;

// For developers: shows the commercial that they want to see, and lets it go wrong. What it pays is five gold.
//     ./play --scene tests/scenes/commercials.json
class ProjectionRoom : public Component
{
public:
    static void Describe(Class<ProjectionRoom>& c);

    // For buttons
    void Show(std::string commercial); // the name of its file
    void ShowFailing(CommercialFault fault);
    void ShowInterstitial();
    void ToggleBanner();
    void ToggleNoCommercials(); // as if he had bought that

protected:
    void OnUpdate() override;

private:
    Task<> ShowWhenReady();

    Ref<Label> film;
};
