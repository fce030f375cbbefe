#pragma once

#include "game/ads/ad_manager.h"

// How a commercial can go wrong, for tests.
ENUM(CommercialFault, None, Missing, FailsBefore, FailsAfter, PaysLate, NeverEnds);

// Plays the game's own commercials, since no advertiser knows it. The next one is there a second after the last.
class CommercialAdapter final : public IAdService
{
public:
    static inline CommercialFault Fault = CommercialFault::None; // of all that begin from now on

    std::string Name() const override { return "CommercialAdapter"; }
    bool Initialise() override { return true; }
    void Shutdown() override;
    bool IsAdSupported(AdType type) const override { return type != AdType::Offerwall; }
    bool IsAdAvailable(AdType type, const std::string& placement) const override;
    bool LoadAd(AdType type, const std::string& placement) override;
    bool ShowAd(AdType type, const std::string& placement) override;
    void HideBanner() override;
    AsyncResult<AdReward> GetAdRewardAsync(AdType type) override;

private:
    Task<> Play(AdType type);
    void ShowBanner();

    std::optional<double> readyAt; // the film, from the moment that it is being fetched
    Task<> film;                   // runs
    Ref<SceneObject> banner;       // from its first time on
};
