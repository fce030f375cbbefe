/*
 * Runs the store panel: its gold page with tabs, its page of bundles, and the ways in from
 * elsewhere. OnInit registers it as the active store behind three interfaces, through which other
 * code asks what is sold and navigates here. Navigation brings the panel forward, chooses the page
 * and tab, and scrolls last, since changing the tab resets the scroll. currentPage and
 * currentGoldStorePage hold the choice, and ShowPage turns them into visible objects, header and
 * window height.
 */
#include "game/store/panels/pnl_store.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/scroll_view.h"
#include "game/city/offerwall_gold.h"
#include "game/family/cases/case_reveal.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/store/offerwall_service.h"
#include "game/store/panels/store_cases.h"
#include "game/store/panels/store_tiles.h"
#include "game/store/panels/ui_timed_store.h"
#include "game/store/platform_bill.h"
#include "game/store/store_manager.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/button_tabs.h"

DESCRIBE(PNL_Store)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(headerText, window, goldPageHeight, goldPageHeight_WithoutTimedStore, iapPageHeight, scroll,
           goldStoreButtonTabs, goldStoreObjects, iapStoreObjects, briefcaseItems, equipmentCases, timedStore,
           hardCurrencyProducts, offerwall);
    c.Operation("UI_ShowInfo", &PNL_Store::UI_ShowInfo);
    c.Operation("OnOfferwallCompleted", &PNL_Store::OnOfferwallCompleted);
}

void PNL_Store::OnInit()
{
    ICurrencyStore::Active = this;
    ICaseStore::Active = this;
    IStorePages::Active = this;
    timedStore->Init();
    // The tab's index is cast straight to GoldStorePages, so the tabs must stand in the order of
    // that enum. PointAt relies on the same order.
    goldStoreButtonTabs->selected.Add([this](int page) { OpenGoldPage(GoldStorePages(page)); });
    EventManager::Listen<StoreChangedEvent>({this, &PNL_Store::Refresh});
    EventManager::Listen<PurchaseStageEvent>({this, &PNL_Store::OnPurchaseStage});
    EventManager::Listen("Store_SelectPage_Gold", {this, [this] { NavigateToPage(StorePages::Gold, 0); }});
    EventManager::Listen("ftue_waiting_case", {this, [this] { PointAtWaitingCase(); }});
    EventManager::Listen("ftue_free_pack", {this, [this] { PointAtFreePack(); }});
}

void PNL_Store::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Draws what is known now. The requests below may bring more, and StoreChangedEvent runs
    // Refresh again.
    Refresh();
    ShowPage();
    EventManager::FireGuarded(Au_StorePanelOpen{}, this);
    Service::Get<StoreManager>().SetupShopAsync().Forget(); // it may not have answered so far
    Service::Get<OfferwallService>().RequestRewards();
    ClaimOfferwallGold();
}

// The bill tells of what goes well. A refusal is no small thing for somebody who waits here.
void PNL_Store::OnPurchaseStage(const PurchaseStageEvent& event)
{
    // A jammed purchase interrupts with a popup only while the store is open. Otherwise a stage
    // that has a sentence gets a note, and one without stays silent.
    if (event.stage == PurchaseStage::Jammed && IsOpen())
        GetPanelService().ShowInfoPopup("Popup_Info_Title", SentenceOf(event.stage));
    else if (SentenceOf(event.stage) != LocID())
        PurchaseNote::Show(event);
}

void PNL_Store::Refresh()
{
    for (const auto& item : briefcaseItems)
        item->Refresh();
    for (const auto& item : equipmentCases)
        item->RefreshAll();
    timedStore->RefreshTimedStoreItems();
    for (const auto& item : hardCurrencyProducts)
        item->SetDisplayForHardCurrencyProduct();
    offerwall->SetActive(OfferwallService::ShouldShowOfferwall());
}

// What his city earns may change while he looks.
void PNL_Store::OnUpdate()
{
    // Amounts are worked out again at most once a second, and not at all while the panel is
    // closed.
    if (!IsOpen() || Time::Now() < nextAmounts)
        return;
    nextAmounts = Time::Now() + 1;
    for (const auto& item : hardCurrencyProducts)
        item->RefreshAmount();
}

// Pages

void PNL_Store::ShowPage()
{
    const bool isGoldPage = currentPage == StorePages::Gold;
    for (const auto& object : goldStoreObjects)
        object->SetActive(isGoldPage);
    for (const auto& object : iapStoreObjects)
        object->SetActive(!isGoldPage);
    // The page of bundles belongs to none of the gold tabs, so -1 is passed in place of an index.
    goldStoreButtonTabs->ButtonEvent_SetButtonAsActive(isGoldPage ? int(currentGoldStorePage) : -1);
    headerText->Set(isGoldPage ? LocID("Store_Header") : LocID("HUD_Bundles"));
    // The gold page has two heights, depending on whether the timed store is open. The width is
    // kept.
    const float goldHeight = TimedStore::IsOpen() ? goldPageHeight : goldPageHeight_WithoutTimedStore;
    window->SetSize({window->Place().size.x, isGoldPage ? goldHeight : iapPageHeight});
    // Pages can also be chosen while the panel is closed; that must not be reported as a page
    // shown.
    if (IsOpen())
        EventManager::FireGuarded(StorePageShownEvent{currentPage}, this);
}

void PNL_Store::ShowCounters(CurrencyTypes first)
{
    DunmarrowUIPanel::ShowCounters({{first, true}, {CurrencyTypes::Capo, true}, {CurrencyTypes::Hard, true}});
}

// The position runs from 1 at the top to 0 at the bottom, and values outside are clamped. Without
// the default tab, a caller going to the gold page has to open a tab itself, as the counters are
// set there.
void PNL_Store::NavigateToPage(StorePages page, float normalizedYPos, bool showDefaultTab)
{
    currentPage = page;
    if (page == StorePages::IAP)
        ShowCounters(CurrencyTypes::Soft);
    else if (showDefaultTab)
        OpenGoldPage(GoldStorePages::Main);
    ShowPage();
    // Has to come last: OpenGoldPage scrolls to the top and would undo the position asked for.
    scroll->SetNormalizedPosition({0, std::clamp(normalizedYPos, 0.0f, 1.0f)});
}

// Equipment costs silver, as soon as it is sold.
void PNL_Store::OpenGoldPage(GoldStorePages page)
{
    // Changes the tab but not currentPage. A caller coming from the bundles must switch to the
    // gold page first, or ShowPage goes on showing bundles.
    currentGoldStorePage = page;
    const bool costsSilver = page == GoldStorePages::Equipment && BriefcaseService::AreEquipmentCasesUnlocked();
    ShowCounters(costsSilver ? CurrencyTypes::Mansion : CurrencyTypes::Soft);
    // Motion left from the previous tab would carry the new one away from its top.
    scroll->StopMotion();
    scroll->SetNormalizedPosition({0, 1});
    ShowPage();
}

void PNL_Store::UI_ShowInfo()
{
    GetPanelService().ShowInfoPopup("Popup_Info_Title", "Bundles_Info");
}

void PNL_Store::OnOfferwallCompleted()
{
    Service::Get<OfferwallService>().CompleteOffer();
}

// Ways in

// Nothing stays open over the store, and below it no case: others are opened here.
void PNL_Store::ComeForward()
{
    // A copy of the list, so hiding panels in the loop does not disturb the iteration.
    const std::vector<UIPanel*> open = GetPanelService().OpenPanels(); // the uppermost first
    const auto isCase = [](const UIPanel* panel) { return CaseReveal::IsCase(panel->PanelId()); };
    // Marks the end of what gets hidden. If the store is open, that is the store itself, so
    // whatever lies above it goes. If not, the search runs from the bottom and base() points just
    // past the lowest case: with Info, Case, Map from the top, Info and Case are hidden and Map
    // stays. Without a case nothing is hidden.
    const auto kept =
        IsOpen() ? std::ranges::find(open, this) : std::find_if(open.rbegin(), open.rend(), isCase).base();
    for (UIPanel* panel : std::ranges::subrange(open.begin(), kept))
        if (dynamic_cast<DunmarrowUIPanel*>(panel))
            GetPanelService().Hide(panel->PanelId());
    GetPanelService().Show(PanelId());
}

// Comes forward first, so the page is shown in an open panel.
void PNL_Store::OpenAt(StorePages page)
{
    ComeForward();
    NavigateToPage(page);
}

// Returns null when no tile sells the currency; callers test for that.
const UI_StoreItem* PNL_Store::FindTile(CurrencyTypes currency) const
{
    const auto* found = UvUtils::Find(hardCurrencyProducts, [&](const auto& item) { return item->Sells(currency); });
    return found ? found->Get() : nullptr;
}

// Nothing is sold in a fight: the store's tabs would lead him out.
static bool IsAtHome()
{
    return CitySceneState::SceneActive || MansionSceneState::SceneActive;
}

// Gold has a page of its own. Nothing is sold as long as the tabs are locked.
bool PNL_Store::SellsCurrency(CurrencyTypes currency) const
{
    // Hard currency counts as sold even without a tile, as NavigateToCurrency opens the bundles
    // for it. Any other currency needs a tile here.
    return IsAtHome() && SaveGameService::SaveData().hudEnabled &&
           (currency == CurrencyTypes::Hard || FindTile(currency));
}

bool PNL_Store::SellsCase(EBriefcaseTypes type) const
{
    return IsAtHome() && BriefcaseService::AreUnlockRequirementsMet(type);
}

// Does nothing for a tile that is not inside a scroll view.
static void ScrollTo(const SceneObject& tile)
{
    if (auto* view = tile.FindInParents<ScrollView>())
        view->ScrollTo(*Rect::Of(tile));
}

void PNL_Store::NavigateToCurrency(CurrencyTypes currency)
{
    // The page is opened before scrolling, because opening sets a scroll position of its own. If
    // no tile is found, the page simply stays where it opened.
    OpenAt(currency == CurrencyTypes::Hard ? StorePages::IAP : StorePages::Gold);
    if (const UI_StoreItem* tile = FindTile(currency))
        ScrollTo(tile->GetObject());
}

void PNL_Store::NavigateToBriefcase(EBriefcaseTypes type)
{
    ComeForward();
    TurnToBriefcase(type);
}

// Cases of people stand side by side.
void PNL_Store::TurnToBriefcase(EBriefcaseTypes type)
{
    // OpenGoldPage below leaves currentPage alone, so the gold page is chosen here. The default
    // tab is skipped, as the right one follows at once.
    if (currentPage != StorePages::Gold)
        NavigateToPage(StorePages::Gold, 1, false);
    const auto* tile = UvUtils::Find(equipmentCases, [type](const auto& item) { return item->Type() == type; });
    OpenGoldPage(tile ? GoldStorePages::Equipment : GoldStorePages::Main);
    // A type that no equipment tile carries is taken for a case of people, and the first of their
    // tiles serves for them all. That list must not be empty.
    ScrollTo(tile ? (*tile)->GetObject() : briefcaseItems.front()->GetObject());
}

// Lessons ask what to tap next. Where another page is open, the tab of the HUD answers.

void PNL_Store::PointAt(SceneObject& button, GoldStorePages page) const
{
    // Three outcomes: on the right tab the lesson gets the button, elsewhere the tab that leads to
    // it if that is visible, and otherwise no answer from here.
    SceneObject& tab = goldStoreButtonTabs->Tabs()[size_t(page)].tab->GetObject();
    if (currentPage == StorePages::Gold && currentGoldStorePage == page)
        ILessons::Answer(&button, EPointerPosition::Bottom);
    else if (tab.IsActiveInTree())
        ILessons::Answer(&tab);
}

void PNL_Store::PointAtWaitingCase() const
{
    // Takes the first case that has an open button. If none has one, the lesson gets no answer
    // from here.
    const auto* first = UvUtils::Find(briefcaseItems, [](const auto& item) { return item->OpenButton(); });
    if (first)
        PointAt(*(*first)->OpenButton(), GoldStorePages::Main);
}

void PNL_Store::PointAtFreePack() const
{
    // The newest free pack decides which shelf is meant; without a shelf of that type nothing is
    // pointed at.
    const EBriefcaseTypes free = BriefcaseService::NewestFreePack();
    if (const auto* shelf = UvUtils::Find(equipmentCases, [free](const auto& item) { return item->Type() == free; }))
        PointAt((*shelf)->LargeButton(), GoldStorePages::Equipment);
}
