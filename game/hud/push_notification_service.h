#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/framework/services/service_kinds.h"

class PushNotificationSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<PushNotificationSettings>& c);

    int notificationsPerDay = 3; // for each absence
    float minutesBetweenNotifications = 15;
};

// The player has come back by a reminder.
struct PushNotificationOpenedEvent
{
    std::string PushNotificationId;
};

// Reminds the player of what has become ready while he looks elsewhere: whenever he turns away, the most important
// reminders are planned anew, and when he is back there are none any more.
class PushNotificationService : public Object, public IServiceAsync
{
public:
    static void Describe(Class<PushNotificationService>& c);

    // Whether the player wants to be reminded. This device keeps it.
    static bool NotificationsEnabled();
    static bool TogglePushNotificationsEnabled(); // returns what holds from now on

    void UpdateScheduledNotifications();

    Task<> InitEssentials() override;
    Task<> InitFinal() override { co_return; }
    std::string EssentialsLoadingMessage() const override { return "Registering Push Notifications"; }
    std::string FinalLoadingMessage() const override { return ""; }

private:
    void OnFocus(bool hasFocus);
    void OnUserLoggedIn();
    Task<> RegisterDevice();
    void CheckOnOpenNotification();

    bool hasRegistered = false;
};
