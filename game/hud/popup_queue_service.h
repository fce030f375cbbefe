#pragma once

#include "engine/core/callback.h"
#include "engine/core/date_time.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/panels/panel_id.h"

class DunmarrowUIPanelService;
class IBoosts;
class IOfflineEarnings;
class IPopupOffer;
class IStarterPacks;
class TimeService;

// Opens a popup by itself when the city has come to rest: one that must not be missed, else now and then an offer. The
// offers take turns.
class PopupQueueService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<PopupQueueService>& c);

    void CheckForQueuedPopup(); // opens one popup at most
    void TogglePopupsEnabled(bool enabled) { popupsEnabled = enabled; }
    bool PopupsEnabled() const { return popupsEnabled; }

    void InitEssentials() override;
    void InitFinal() override;

private:
    struct PopupInfo
    {
        PanelID popupId;
        Callback<bool()> condition;
        Callback<void()> whenOpened;
    };

    bool LoginRewardIsDue(PanelID id) const;
    bool NewsAreUnread() const;
    bool OfflineEarningsAreDue() const;
    bool StarterPackIsNew() const;

    void AddOffer(PanelID id, std::string shownAs, Callback<bool()> condition, void (*show)(IPopupOffer&));
    bool TryOpen(const PopupInfo& popup);

    static inline DunmarrowUIPanelService* panelService = nullptr;
    static inline TimeService* timeService = nullptr;
    IOfflineEarnings* offlineEarnings = nullptr;
    IStarterPacks* starterPacks = nullptr;
    IBoosts* boosts = nullptr;

    int minCityNumberToShowPopups = 3; // offers begin there
    int minutesBetweenPopups = 20;
    std::vector<PopupInfo> priorityPopupQueue;
    std::vector<PopupInfo> popupQueue;
    std::vector<int> queueOrderIndices; // into the offers, the next one first
    DateTime timeOfLastPopup;
    bool popupsEnabled = true;
};
