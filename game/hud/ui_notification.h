#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

class Label;

// A badge that tells how much waits behind a button, or "!" for what matters more than its number.
//     "UINotification": { "notificationType": "UpgradeAvailable_Capos", "mark": "Badge/Mark" }
class UINotification : public Component
{
public:
    static void Describe(Class<UINotification>& c);

    // What it counts by itself; a Manual one is switched by the screen that owns it.
    MEMBER_ENUM(NotificationType, Manual, StoreItem_BriefcasesAvailable, StoreItem_BundleAvailable,
                UpgradeAvailable_Capos, Mansion_RoomQuery, UpgradeAvailable_Inventory, UpgradeAvailable_Weapons,
                UpgradeAvailable_Perks, UpgradeAvailable_Gear, UpgradeAvailable_Gifts, StoreItems,
                StoreItem_EquipmentAvailable);

    void SetNotificationType(NotificationType type) { notificationType = type; }
    void QueryNotifications();
    void Refresh(const std::string& quantity); // nothing and "0" hide it
    void ShowNotification();
    void HideNotification();

protected:
    void OnUpdate() override;

private:
    static constexpr const char* PRIORITY_NOTIFICATION_STRING = "!";
    bool IsUrgent() const;
    int CountWaiting() const;

    NotificationType notificationType = NotificationType::Manual;
    double nextCount = 0;
    Ref<SceneObject> mark; // below it, so that it goes on counting while nothing is seen
    Ref<Label> notificationQuantityText;
};

// For buttons that open what a commercial pays for.
class UI_NotificationBehaviour : public Component
{
public:
    static void Describe(Class<UI_NotificationBehaviour>& c);

    void ShowRewardedVideo_HealthRegenBoost();
    void ShowRewardedVideo_FreeCash();
    void ShowRewardedVideo_BoostCityIncome();
};
