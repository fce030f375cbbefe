/*
 * Decides which bubbles stand in the column and when the next may come. Standing offers are shown
 * as long as they are available, while city and mansion each have a list whose bubbles take turns
 * at its front. All of them share nextArrival, which keeps arrivals apart and is pushed on while
 * the player is busy. A click opens the offer's panel, and for a bubble from the list it also ends
 * the turn.
 */
#include "game/hud/offers/hud_notifications.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/hud/offers/hud_offers.h"
#include "game/missions/mission_service.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(HUD_NotificationElement)
{
    FIELDS(offers);
}

DESCRIBE(HUD_Notifications)
{
    c.Extends<HUD_Element>();
    FIELDS(column, standingOffers, cityOffers, mansionOffers, surveyButtonObj, surveyMinCityIndex,
           surveyMinMissionsComplete);
    c.Operation("UI_BtnOpenSurveyPanel", &HUD_Notifications::UI_BtnOpenSurveyPanel);
}

// Taking turns

static float Draw(glm::vec2 range)
{
    return SharedRandom().Float(range.x, range.y);
}

bool HUD_NotificationElement::UpdateOffers(bool mayCome)
{
    // The list must not be empty, since its front is read unasked. A bubble that has run out or is
    // no longer available ends its turn here, even when mayCome is false.
    if (UI_HUDOfferTimed& offer = *offers.front(); offer.IsShowing())
    {
        if (offer.UpdateOffer() && HudOffers::IsAvailable(offer.Type()))
            return false;
        EndTurn();
    }
    if (!mayCome || Time::Now() < pauseEnd)
        return false;
    const auto next = std::ranges::find_if(offers, &HudOffers::IsAvailable, &UI_HUDOffer::Type);
    if (next == offers.end())
        return false;
    // Brings the next available one to the front and keeps the circle. With A, B, C and only B
    // available it becomes B, C, A, and after B's turn C, A, B.
    std::rotate(offers.begin(), next, offers.end());
    const auto& times = HudOffers::TimesOf(offers.front()->Type());
    // Drawn on arrival but counted only from HideOffer on, so the time on show isn't part of the
    // pause.
    pause = Draw(times.IntialTimeBetweenOffer);
    offers.front()->ShowFor(Draw(times.ShowDuration));
    return true;
}

void HUD_NotificationElement::HideOffer()
{
    offers.front()->Hide();
    pauseEnd = Time::Now() + pause;
}

void HUD_NotificationElement::EndTurn()
{
    HideOffer();
    std::rotate(offers.begin(), offers.begin() + 1, offers.end());
}

// The column

void HUD_Notifications::Init()
{
    for (HUD_NotificationElement* element : {&cityOffers, &mansionOffers})
    {
        UvUtils::Shuffle(element->offers);
        for (const Ref<UI_HUDOfferTimed>& offer : element->offers)
            offer->offerCallback = {this, &HUD_Notifications::OnClickCallback};
    }
    for (const Ref<UI_HUDOffer>& offer : standingOffers)
        offer->offerCallback = {this, &HUD_Notifications::OnClickCallback};
    EventManager::Listen<ChangeSceneEvent>({this, &HUD_Notifications::HideAllOffers});
}

HUD_NotificationElement& HUD_Notifications::OffersHere()
{
    return MansionSceneState::SceneActive ? mansionOffers : cityOffers;
}

// Nobody comes while it fades away. Without a window it is gone at once, and the game shall have the same luck there.
void HUD_Notifications::OnUpdate()
{
    const auto* group = GetObject().Find<CanvasGroup>();
    // Without a canvas group there is no fading to wait for, so the offers are updated.
    if (!group || group->interactable)
        UpdateOffers();
}

void HUD_Notifications::UpdateOffers()
{
    column->SetActive(!Doorman::IsAnythingOpen());
    static constexpr double breath = 0.8; // for whoever the doorman lets in, and between two bubbles
    if (!Service::Get<Doorman>().PlayerIsFree())
        nextArrival = Time::Now() + breath;
    // Reads nextArrival anew at each call, so one arrival holds back the rest of the same pass.
    // With two standing offers due at 10.0, the first comes then, the second at 10.8, and one from
    // the list at 11.6 at the earliest.
    auto mayCome = [&] { return Time::Now() >= nextArrival; };

    for (const Ref<UI_HUDOffer>& offer : standingOffers)
        if (!HudOffers::IsAvailable(offer->Type()))
            offer->Hide();
        else if (!offer->IsShowing() && mayCome())
        {
            offer->Show();
            nextArrival = Time::Now() + breath;
        }
    if (OffersHere().UpdateOffers(mayCome()))
        nextArrival = Time::Now() + breath;
    surveyButtonObj->SetActive(IsSurveyDue());
}

void HUD_Notifications::HideAllOffers()
{
    // Goes through both lists, as the scene may have changed already and OffersHere would then
    // name the wrong one.
    for (HUD_NotificationElement* element : {&cityOffers, &mansionOffers})
        if (element->offers.front()->IsShowing())
        {
            element->offers.front()->HideInstant();
            element->EndTurn();
        }
    for (const Ref<UI_HUDOffer>& offer : standingOffers)
        if (!HudOffers::IsAvailable(offer->Type()))
            offer->HideInstant();
}

void HUD_Notifications::OnClickCallback(UI_HUDOffer& offer)
{
    if (&offer != OffersHere().offers.front().Get()) // it stands by itself
        return HudOffers::Open(offer.Type());
    HudOffers::Open(offer.Type(), {this, &HUD_Notifications::OnAnswered});
    OffersHere().EndTurn();
}

// The next one doesn't come right behind it.
void HUD_Notifications::OnAnswered(bool)
{
    // The clicked bubble has moved to the back by now, so this call is for the pause, which starts
    // over. With a pause of 30, a click at 100 sets its end to 130; an answer at 125 moves it to
    // 155.
    OffersHere().HideOffer();
}

// The survey

bool HUD_Notifications::IsSurveyDue() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    const int city = save.CityData.CityIndex;
    const int missions = Service::Get<MissionService>().CompleteMissionCount();
    // With limits of city index 3 and 5 missions, index 3 needs the 5 missions, while from index 4
    // on their number doesn't matter.
    return !save.surveyDone_1_5_0 &&
           (city > surveyMinCityIndex || (city == surveyMinCityIndex && missions >= surveyMinMissionsComplete));
}

void HUD_Notifications::UI_BtnOpenSurveyPanel()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Survey);
}
