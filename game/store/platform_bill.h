#pragma once

#include "engine/scene/component.h"
#include "game/framework/helpers/any_value.h"
#include "game/store/store_manager.h"
#include "game/ui/panels/doorman.h"

class Image;
class Label;
class UILocLabelBase;

// The window in which the platform's store asks whoever buys. It is no panel of the game, and lies over all of them and
// the loading overlay.
class PlatformBill : public Component
{
public:
    static void Describe(Class<PlatformBill>& c);

    // Whether he pays. The window stays until the purchase has ended, one way or another.
    static Task<bool> Ask(ProductRef product, Ref<PlatformStoreAdapter> store);
    static inline std::function<bool(const IAPProduct&)> Buyer; // answers in place of the player, in tests

    void UI_Pay();
    void UI_NotToday();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Fill();
    void OnStage(const PurchaseStageEvent& event);
    void Answer(bool pays);
    Task<> StampAndGo();

    ProductRef product;
    Ref<PlatformStoreAdapter> store;
    CompletionSource<bool> answer;
    std::optional<DoNotDisturb> doNotDisturb; // while it is there

    Ref<Image> icon;
    Ref<UILocLabelBase> nameText;
    Ref<UILocLabelBase> descriptionText;
    Ref<SceneObject> amount; // of money
    Ref<Image> amountIcon;
    Ref<Label> amountText;
    Ref<Label> priceText;
    Ref<Label> purseText;
    Ref<Label> restText;
    Ref<SceneObject> rest;
    Ref<UILocLabelBase> tooLittleText;
    Ref<SceneObject> payButton;
    Ref<SceneObject> buttons;
    Ref<SceneObject> waiting;
    Ref<SceneObject> stamp;
};

// A line above everything, once he has left the bill: "On its way. It will arrive by itself." It goes with the next
// news of this product, and when he logs out.
class PurchaseNote : public Component
{
public:
    static void Describe(Class<PurchaseNote>& c);
    static void Show(const PurchaseStageEvent& news);

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void OnStage(const PurchaseStageEvent& event);
    Task<> GoAfter(double seconds);

    PurchaseStageEvent news; // that it tells
    Ref<UILocLabelBase> text;
};
