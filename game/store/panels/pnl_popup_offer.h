#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/popup_queue_sources.h"

class UI_VirtualStoreFront;

// Offers outside the store: starter packs, the pack of a city, or one favour. It closes by itself when nothing in it is
// on offer any more, and when he has paid: what he has bought is seen then. Whatever is left stays in the store.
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
    bool IsOver() const;
    void CloseWhenOver();

    Ref<UI_VirtualStoreFront> storeFront;
    Ref<SceneObject> offlineEarningsObject;
    Ref<SceneObject> doubleIncomeObject;
};

// Before an advertisement: rewards without any. However it closes, the road to the present goes on; with the purchase
// it closes by itself.
class PNL_PopupOffer_NoAds : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupOffer_NoAds>& c);

protected:
    void OnShown() override;
    void OnUpdate() override;
};

// Gold for play money, wherever he is. With any purchase it closes.
class PNL_MiniStore : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MiniStore>& c);

protected:
    void OnInit() override;
};
