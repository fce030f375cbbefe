/*
 * Switches the parts of the HUD by flags, hands balances to the currency counter and shows short
 * messages as banners. SetHeaderObjectEnabled takes the whole set each time, so a group without a
 * flag in it is hidden; the set stays in the static CurrentHeaderFlags. Messages arrive as events
 * that OnInit listens for. Their banners come from a pool that is reused and grows when none is
 * free, and going to a city or the mansion clears them.
 */
#include "game/hud/pnl_hud.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/ui_navigation_notification.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_HUD)
{
    c.Extends<UIPanel>();
    FIELDS(hudElements, currency, navigation, maxNotifications, notificationPool);
    c.Operation("UI_ButtonOnClick_ShowSagaMap", &PNL_HUD::UI_ButtonOnClick_ShowSagaMap);
}

DESCRIBE(PNL_HUD::HUDElement)
{
    FIELDS(ElementType, ElementObjects);
}

void PNL_HUD::OnInit()
{
    EventManager::Listen<TextNotificationData>({this, &PNL_HUD::ShowTextNotification});
    EventManager::Listen<LoadCityEvent>({this, &PNL_HUD::ClearTextNotifications});
    EventManager::Listen<LoadMansionEvent>({this, &PNL_HUD::ClearTextNotifications});
    EventManager::Listen<Au_OnCityPurchased>({this, &PNL_HUD::ClearTextNotifications});
    for (const HUDElement& group : hudElements)
        for (const Ref<HUD_Element>& element : group.ElementObjects)
        {
            element->Init();
            element->SetVisible(false); // else it would begin in full, and fade out
        }
}

void PNL_HUD::SetHeaderObjectEnabled(HUDElements shown)
{
    CurrentHeaderFlags = shown;
    for (const HUDElement& group : hudElements)
    {
        // One common flag is enough for a group to show, while IsHUDElementVisible wants all of
        // those it is asked for.
        const bool isVisible = (shown & group.ElementType) != HUDElements::NONE;
        for (const Ref<HUD_Element>& element : group.ElementObjects)
        {
            element->SetVisible(isVisible);
            if (isVisible)
                element->Show();
        }
    }
    // Fired last, so that listeners find the flags and the elements already changed.
    EventManager::FireGuarded(ShowHUDEvent{shown}, this);
}

void PNL_HUD::SetCurrency(CurrencyTypes type, double balance)
{
    // A negative balance is logged and dropped, and the counter isn't touched.
    if (balance < 0)
        return Log::Warning(Format("Trying to set a negative currency: {0} amount: {1}", type, balance));
    currency->SetCurrency(type, balance);
}

void PNL_HUD::UI_ButtonOnClick_ShowSagaMap()
{
    navigation->Open(UIPanelIds::CityOverview_SagaMap);
}

// Messages

void PNL_HUD::ShowTextNotification(const TextNotificationData& message)
{
    const LocStruct text(message.locId, {message.SubString});
    auto isTold = [&](const auto& banner) { return banner->IsTelling(text); };
    // A message that a banner is still telling isn't shown twice. An empty pool has no banner to
    // copy, so nothing can be shown.
    if (notificationPool.empty() || std::ranges::any_of(notificationPool, isTold))
        return;
    std::vector<Ref<UI_NavigationNotification>> staying;
    for (const Ref<UI_NavigationNotification>& banner : notificationPool)
        if (banner->IsShowing && !banner->IsHiding)
            staying.push_back(banner);
    // Banners already on their way out don't count. With a limit of 3 and three staying, the last
    // of them is told to hide before the fourth comes; it is the oldest, as the pool has the
    // newest first.
    if (int(staying.size()) >= maxNotifications)
        staying.back()->HideNotification();

    // Only a banner that no longer shows is reused, so the pool can outgrow maxNotifications while
    // others are still hiding.
    auto free = std::ranges::find_if(notificationPool, [](const auto& banner) { return !banner->IsShowing; });
    if (free == notificationPool.end())
    {
        Ref<UI_NavigationNotification> first = notificationPool.front();
        notificationPool.push_back(&Instantiate(first, first->GetObject().Parent()));
        // Found anew, because push_back may move the pool and make the old iterator invalid.
        free = notificationPool.end() - 1;
    }
    // Brings the chosen banner to the front and leaves the others in their order: A, B, C with C
    // free becomes C, A, B. The sibling index then puts it first on the screen too.
    std::rotate(notificationPool.begin(), free, free + 1);
    notificationPool.front()->GetObject().SetSiblingIndex(0);
    notificationPool.front()->ShowNotification(text, message.Duration);
}

void PNL_HUD::ClearTextNotifications()
{
    for (const Ref<UI_NavigationNotification>& banner : notificationPool)
        banner->ClearNotification();
}
