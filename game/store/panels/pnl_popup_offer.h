#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/popup_queue_sources.h"

class AnyValue;
class UI_VirtualStoreFront;
struct IAPEvent;

// Offers outside the store: starter packs, the pack of a city, or one favour. It closes by itself when nothing in it is
// on offer any more, and whoever has bought something has seen it.
class PNL_PopupOffer : public DunmarrowUIPanel, public IPopupOffer
{
public:
    static void Describe(Class<PNL_PopupOffer>& c);

    void ShowStarterPacks() override { CloseWhenOver(); }
    void ShowCityPacks() override { CloseWhenOver(); }
    void ShowMiscPack(MiscRewards kind) override;

protected:
    void OnInit() override;
    void OnUpdate() override { CloseWhenOver(); }

private:
    void OnPurchase(const AnyValue& sender, const IAPEvent& event);
    bool IsOver() const;
    void CloseWhenOver();

    Ref<UI_VirtualStoreFront> storeFront;
    Ref<SceneObject> offlineEarningsObject;
    Ref<SceneObject> doubleIncomeObject;
};

// Before an advertisement: rewards without any. However it closes, the road to the present goes on.
class PNL_PopupOffer_NoAds : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupOffer_NoAds>& c);

protected:
    void OnInit() override;
    void OnShown() override;

private:
    void RefreshAvailable();

    std::vector<Ref<SceneObject>> availableContent;
    std::vector<Ref<SceneObject>> purchasedContent;
};

// Gold for play money, wherever he is. With any purchase it closes.
class PNL_MiniStore : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MiniStore>& c);

protected:
    void OnInit() override;
};
