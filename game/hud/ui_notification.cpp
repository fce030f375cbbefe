/*
 * Keeps badges up to date by asking the save and the game's services again and again. An update
 * goes, at most once per interval, through QueryNotifications, which turns urgency or a count into
 * text, and on to Refresh, which shows or hides the mark by that text. The small counters below
 * are shared by several badge types. At the end, three button operations open the panels for
 * commercials.
 */
#include "game/hud/ui_notification.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/label.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/store/free_case.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/popup_queue_sources.h"

#include <bit>

DESCRIBE(UINotification)
{
    c.Extends<Component>();
    FIELDS(notificationType, mark, notificationQuantityText);
}

void UINotification::OnUpdate()
{
    static constexpr double secondsBetweenCounts = 0.04;
    // nextCount starts at 0, so the first count is not held back. After a count at second 10.00
    // the badge rests until 10.04, which spares the work on the frames between.
    if (Time::Now() < nextCount)
        return;
    nextCount = Time::Now() + secondsBetweenCounts;
    QueryNotifications();
}

void UINotification::QueryNotifications()
{
    // A Manual badge must be left alone here, or the 0 from CountWaiting would hide what its
    // screen has shown.
    if (notificationType != NotificationType::Manual)
        Refresh(IsUrgent() ? PRIORITY_NOTIFICATION_STRING : ToText(CountWaiting()));
}

void UINotification::Refresh(const std::string& quantity)
{
    const bool isShowing = !quantity.empty() && quantity != "0";
    mark->SetActive(isShowing);
    // A hidden badge keeps its old text, and ShowNotification brings it back as it was.
    if (isShowing)
        notificationQuantityText->SetText(quantity);
}

void UINotification::ShowNotification()
{
    mark->SetActive(true);
}

void UINotification::HideNotification()
{
    mark->SetActive(false);
}

// Counting

// Whoever can get a star, and whoever waits in jail to be picked up
static int CountCapos()
{
    return int(std::ranges::count_if(CapoService::HiredCapos(), [](const auto& capo)
                                     { return capo->CanRankUp() || CapoService::CanBePickedUp(*capo); }));
}

template <class Item>
static int CountItems()
{
    return int(std::ranges::count_if(ItemCatalogue<Item>::All(), [](const auto& item) { return item->CanLevelUp(); }));
}

static int CountCases()
{
    // A free case that is due counts as one more: with two waiting reveals it makes 3.
    return int(CaseReveal::Waiting().size()) + FreeCase::IsDue();
}

// Cases that open up in the store, and those whose first pack waits there for nothing
static int CountEquipmentCases()
{
    const auto waiting = BriefcaseService::GetBriefcasesAwaitingUnlockAnimation() |
                         BriefcaseService::GetBriefcasesAwaitingFirstPurchase();
    // Each case is one bit, so a case in both sets counts once: 0b011 and 0b010 join to 0b011,
    // which gives 2.
    return std::popcount(unsigned(waiting));
}

// A new kind of thing can be carried, and nobody has one yet.
bool UINotification::IsUrgent() const
{
    // The inventory badge needs hudEnabled, as its count in CountWaiting does; the capos badge
    // does not.
    const bool isOfFamily =
        notificationType == NotificationType::UpgradeAvailable_Capos ||
        (notificationType == NotificationType::UpgradeAvailable_Inventory && SaveGameService::SaveData().hudEnabled);
    return isOfFamily && Belongings::NewKinds() != EBriefcaseTypes::None;
}

int UINotification::CountWaiting() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    using enum NotificationType;
    switch (notificationType)
    {
    case StoreItems:
        // The last term adds 1 at most, however long the queue is.
        return save.hudEnabled ? CountCases() + CountEquipmentCases() + (save.Offerwall_Rewards_Queue > 0) : 0;
    case StoreItem_EquipmentAvailable:
        return CountEquipmentCases();
    case StoreItem_BriefcasesAvailable:
        return save.hudEnabled ? CountCases() : 0;
    case StoreItem_BundleAvailable:
        // The pointer is tested before it is followed, as there may be no active starter packs.
        // The result is a yes or no, so the badge shows 1 at most.
        return !save.hasSeenStarterPackContents && IStarterPacks::Active &&
               IStarterPacks::Active->StarterPackAvailable();
    case UpgradeAvailable_Inventory:
        return save.hudEnabled ? CountCapos() + CountItems<PerkData>() + CountItems<WeaponData>() +
                                     CountItems<GearData>() + CountItems<GiftData>()
                               : 0;
    case UpgradeAvailable_Capos:
        return CountCapos();
    case UpgradeAvailable_Weapons:
        return CountItems<WeaponData>();
    case UpgradeAvailable_Perks:
        return CountItems<PerkData>();
    case UpgradeAvailable_Gear:
        return CountItems<GearData>();
    case UpgradeAvailable_Gifts:
        return CountItems<GiftData>();
    case Mansion_RoomQuery:
        // The mansion service is asked only when the HUD is on and the mansion is open.
        return save.hudEnabled && Openings::IsOpen(Feature::Mansion) ? Service::Get<MansionService>().CountWaiting()
                                                                     : 0;
    default:
        return 0;
    }
}

// What commercials bring

DESCRIBE(UI_NotificationBehaviour)
{
    using T = UI_NotificationBehaviour;
    c.Extends<Component>();
    // The operations are registered under these strings, which do not follow when a method is
    // renamed.
    c.Operation("ShowRewardedVideo_HealthRegenBoost", &T::ShowRewardedVideo_HealthRegenBoost);
    c.Operation("ShowRewardedVideo_FreeCash", &T::ShowRewardedVideo_FreeCash);
    c.Operation("ShowRewardedVideo_BoostCityIncome", &T::ShowRewardedVideo_BoostCityIncome);
}

void UI_NotificationBehaviour::ShowRewardedVideo_HealthRegenBoost()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::WatchAd_BoostHealthRegen);
}

void UI_NotificationBehaviour::ShowRewardedVideo_FreeCash()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::WatchAd_FreeCash);
}

void UI_NotificationBehaviour::ShowRewardedVideo_BoostCityIncome()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::WatchAd_BoostCityIncome);
}
