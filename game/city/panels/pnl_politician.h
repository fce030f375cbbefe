#pragma once

#include "game/city/corrupt_politician.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class AnyValue;
class Button;
class Image;
class PriceLabel;
class UILocLabelTextMesh;

// Floats beside the business of a politician, and leads to him once it is the player's.
class UI_Politician : public Component
{
public:
    static void Describe(Class<UI_Politician>& c);

    void Init(CorruptPolitician& newPolitician);
    void UI_PoliticianClicked();

protected:
    void OnLateUpdate() override;

private:
    Ref<SceneObject> content;
    Ref<UILocLabelTextMesh> politicianNameText;
    Ref<Image> politicianIcon;

    Ref<CorruptPolitician> politician;
};

// "City/Politician": what he does for the player, and his price. One bribe at a time is enough for all of them.
class PNL_Politician : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Politician>& c);

    void UI_CloseClicked();
    void UI_PurchaseSoftCurrencyClicked();

protected:
    void OnInit() override;
    void OnUpdate() override;

private:
    void OnPoliticianSelected(const AnyValue& payload); // a CorruptPolitician
    void RefreshUI();

    Ref<UILocLabelTextMesh> politicianNameText;
    Ref<UILocLabelTextMesh> modifierNameText;
    Ref<UILocLabelTextMesh> modifierDescriptionText;
    Ref<Image> politicianIcon;
    Ref<SceneObject> purchasableContent;
    Ref<PriceLabel> softCurrencyCostText;
    Ref<Button> purchaseButton;
    Ref<SceneObject> purchasedContent;
    Ref<UILocLabelTextMesh> timeLeftText;

    Ref<CorruptPolitician> politician;
};
