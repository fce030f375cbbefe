#pragma once

#include "engine/core/enum_names.h"
#include "game/family/things/belongings.h"
#include "game/state/currency_service.h"
#include "game/store/store_pages.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class ButtonTabs;
class Rect;
class ScrollView;
class UILocLabelBase;
class UI_EquipmentCase;
class UI_StoreBriefcaseItem;
class UI_StoreItem;
class UI_TimedStore;
struct PurchaseStageEvent;

ENUM(GoldStorePages, Main, Equipment);

// The family's store. It lies over whatever he was doing, and leads him back there.
class PNL_Store : public DunmarrowUIPanel, public ICurrencyStore, public ICaseStore, public IStorePages
{
public:
    static void Describe(Class<PNL_Store>& c);

    void OpenAt(StorePages page) override;
    void NavigateToPage(StorePages page, float normalizedYPos = 1, bool showDefaultTab = true); // 1 is its top
    void NavigateToCurrency(CurrencyTypes currency) override;
    void NavigateToBriefcase(EBriefcaseTypes type) override;
    void TurnToBriefcase(EBriefcaseTypes type); // whatever lies over the store stays
    void UI_NavigateToMainStore() { OpenGoldPage(GoldStorePages::Main); }
    void UI_NavigateToEquipmentStore() { OpenGoldPage(GoldStorePages::Equipment); }
    void UI_ShowInfo();          // about play money
    void OnOfferwallCompleted(); // he has watched

    bool SellsCurrency(CurrencyTypes currency) const override;
    bool SellsCase(EBriefcaseTypes type) const override;
    void Refresh();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    void ComeForward(); // opens over all other screens, or closes what lies over it
    void OnPurchaseStage(const PurchaseStageEvent& event);
    void ShowPage();
    void OpenGoldPage(GoldStorePages page);
    void ShowCounters(CurrencyTypes first);                     // of the HUD, beside roses and gold
    const UI_StoreItem* FindTile(CurrencyTypes currency) const; // that sells it for gold; null when none does

    void PointAt(SceneObject& button, GoldStorePages page) const;
    void PointAtWaitingCase() const;
    void PointAtFreePack() const;

    Ref<UILocLabelBase> headerText;
    Ref<Rect> window;
    float goldPageHeight = 860;
    float goldPageHeight_WithoutTimedStore = 780;
    float iapPageHeight = 860;
    Ref<ScrollView> scroll;
    Ref<ButtonTabs> goldStoreButtonTabs; // by GoldStorePages
    std::vector<Ref<SceneObject>> goldStoreObjects;
    std::vector<Ref<SceneObject>> iapStoreObjects;
    std::vector<Ref<UI_StoreBriefcaseItem>> briefcaseItems;
    std::vector<Ref<UI_EquipmentCase>> equipmentCases;
    Ref<UI_TimedStore> timedStore;
    std::vector<Ref<UI_StoreItem>> hardCurrencyProducts;
    Ref<SceneObject> offerwall;

    StorePages currentPage = StorePages::Gold;
    GoldStorePages currentGoldStorePage = GoldStorePages::Main;
    double nextAmounts = 0; // when they are looked at again
};
