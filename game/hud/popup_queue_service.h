#pragma once

#include "engine/core/callback.h"
#include "engine/core/date_time.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/panel_id.h"

class IPopupOffer;

// Tells the doorman of popups that come by themselves: some must not be missed, and now and then, when the player has
// come to the city, there is an offer. The offers take turns, each comes once a day, and only to who can pay it.
class PopupQueueService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<PopupQueueService>& c);

    void TogglePopupsEnabled(bool enabled) { popupsEnabled = enabled; }
    bool PopupsEnabled() const { return popupsEnabled; }

    void InitEssentials() override;
    void InitFinal() override;

private:
    struct Offer
    {
        PanelID popupId;
        std::string products; // what their ids begin with
        std::string shownAs;  // in the save
        void (*show)(IPopupOffer&);
        bool comesOnce = false; // and never again
    };

    void ExpectPopup(Visitor who, PanelID popup, Callback<bool()> isDue);
    bool NewsAreUnread() const;

    void RestoreTimeAndTurns();
    void NoteTime();
    bool IsDue(const Offer& offer) const;
    std::vector<int>::iterator NextOffer();
    bool OfferIsDue();
    void ShowOffer();

    int minCityNumberToShowPopups = 3; // offers begin there
    int minutesBetweenPopups = 20;
    std::vector<Offer> offers;
    std::vector<int> queueOrderIndices; // into the offers, the next one first
    DateTime timeOfLastPopup;
    bool hasComeToCity = false; // and nobody has looked for an offer since
    bool popupsEnabled = true;
};
