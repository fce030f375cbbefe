/*
 * Two components that deal with the income waiting in the city. One switches its object on or off
 * by whether a building is owned, checked at the start and again on two events. The other adds up
 * the payouts at each update, shows the sum, and passes a tap on to the scene, which does the
 * collecting.
 */
#include "engine/core/value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/records/global_state.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/doorman.h"

// Its object is there as soon as a business of the city is the player's.
class CityBuildingOwnedChecker : public Component
{
public:
    static void Describe(Class<CityBuildingOwnedChecker>& c);

protected:
    void OnStart() override
    {
        EventManager::Listen("OnCityChanged", {this, &CityBuildingOwnedChecker::CheckOwnedBuildings});
        EventManager::Listen("OnBuildingPurchased", {this, &CityBuildingOwnedChecker::CheckOwnedBuildings});
        // The object needs its right state from the start, not only from the first event on.
        CheckOwnedBuildings();
    }

private:
    void CheckOwnedBuildings()
    {
        // Without a scene nothing counts as owned, and the object is switched off.
        const CityOverviewScene* scene = CityOverviewService::CityScene();
        GetObject().SetActive(scene && scene->IsAnyBuildingOwned());
    }
};

DESCRIBE(CityBuildingOwnedChecker)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
}

// Empties all tills at once.
class CollectAllButton : public Component
{
public:
    static void Describe(Class<CollectAllButton>& c);

    // Relies on a scene being there: OnUpdate makes the button tappable only for an amount above
    // 0, and Amount stays 0 without a scene.
    void UI_CollectBuildingIncome_All() { CityOverviewService::CityScene()->CollectBuildingIncome_All(); }

protected:
    void OnStart() override { EventManager::Listen("ftue_full_tills", {this, &CollectAllButton::PointAtFullTills}); }
    void OnUpdate() override;

private:
    double Amount() const;
    void PointAtFullTills() const;

    Ref<Button> button;
    Ref<Label> amountText;
};

DESCRIBE(CollectAllButton)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(button, amountText);
    c.Operation("UI_CollectBuildingIncome_All", &CollectAllButton::UI_CollectBuildingIncome_All);
}

double CollectAllButton::Amount() const
{
    double amount = 0;
    if (const CityOverviewScene* scene = CityOverviewService::CityScene())
        for (const Ref<CityBuilding_Block>& building : scene->PurchasableBuildings())
            amount += building->Payout();
    return amount;
}

void CollectAllButton::OnUpdate()
{
    const double amount = Amount();
    amountText->SetText(UvUtils::AbbreviatedString(amount));
    button->SetInteractable(amount > 0);
}

// A lesson asks for them. Whoever has been faster needs no arrow.
void CollectAllButton::PointAtFullTills() const
{
    // At an income of 300 a minute the tills must hold more than 3000 before the arrow is shown.
    static constexpr double minutes = 10; // of income
    if (Amount() > minutes * CityIncome::CurrencyPerMinute && !Doorman::IsAnythingOpen())
        ILessons::Answer(&GetObject());
}
