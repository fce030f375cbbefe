#pragma once

#include "game/ui/motion/shader_data.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

#include <memory>

class BTN_WatchAd;
class CityCar;
class Image;
class Label;
class PriceLabel;
class TrafficOffer;

// Floats over a golden car, and lets it gleam, until its offer is taken or it has left the city.
class UI_RewardedTrafficCar : public Component
{
public:
    static void Describe(Class<UI_RewardedTrafficCar>& c);

    static void Show(CityCar& car, std::shared_ptr<TrafficOffer> offer);
    void UI_ShowOffer();

protected:
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    std::vector<ShaderData> Gleam() const;

    Ref<SceneObject> content;
    Ref<Image> picture;
    std::vector<ShaderData> activeShaderAnims; // of all its surfaces; they begin with what the car is without them
    Ref<CityCar> car;
    std::shared_ptr<TrafficOffer> offer;
    Task<> gleaming;
};

// "Notifications/WatchAd_RewardedTraffic": what the golden car brings, for a commercial or twice for gold.
class PNL_WatchAd_RewardedTraffic : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_WatchAd_RewardedTraffic>& c);

    void ShowOffer(std::shared_ptr<TrafficOffer> ofCar);
    void UI_ClaimWithHardCurrency();

protected:
    void OnShowCalled() override;
    void OnHideCalled() override;

private:
    std::optional<glm::vec2> PlaceOfReward() const; // in pixels

    Ref<BTN_WatchAd> watchAd;
    Ref<SceneObject> doubleButton;
    Ref<PriceLabel> doubleCostText;
    Ref<Image> rewardIcon;
    Ref<Label> rewardQuantityText;

    std::shared_ptr<TrafficOffer> offer;
};
