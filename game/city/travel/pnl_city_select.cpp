/*
 * Shows the cities as a strip of cards, from the first up to the one after his own, and moves the
 * strip on by one when he travels. Opening the panel fills it from CityOverviewService and
 * ICityMissions, and hiding it gives the cards back. A card's place in cityElements equals its
 * city's index; the transition finds its cards that way, so it must run while the panel is shown
 * and filled. A card doesn't buy the next city itself, but hands over to the panel where he
 * confirms.
 */
#include "game/city/travel/pnl_city_select.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/tween.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "game/city/city_missions.h"
#include "game/city/city_overview_service.h"
#include "game/city/city_stories.h"
#include "game/family/people/character_data.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"

// A card

DESCRIBE(UI_CitySelectElement)
{
    using T = UI_CitySelectElement;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cityPicture, nextCityNameText, bossIcon, nextBossNameText, previousContent, currentContent, nextContent,
           unavailableContent, missionsText);
    c.Operation("UI_PurchaseCity", &T::UI_PurchaseCity);
}

// A card may come back from the recycler with another city's contents, so whatever can be absent
// is switched both on and off here. An index outside the settings makes at() throw.
void UI_CitySelectElement::Init(int cityIndex, int currentCityIndex)
{
    const CitySettings& city = Service::Get<CityOverviewService>().AllCitySettings().at(size_t(cityIndex));
    nextCityNameText->Set(city.NameLocID);
    cityPicture->SetPicture(city.Id);

    // Null for a city without boss data: the icon is then hidden and the name emptied.
    const CharacterRef boss =
        city.HasBossData() ? Service::Get<CharacterDataService>().GetBossCharacterData(city.BossId) : nullptr;
    bossIcon->GetObject().SetActive(boss != nullptr);
    nextBossNameText->Set(boss ? boss->CharacterName() : LocSubstring());
    if (boss)
        bossIcon->SetIconDirectly(boss->iconAddress, boss->rarity, IconDisplayType::Rounded);

    // How far he is on his way there. Of the city behind it, which comes into sight while he travels, nothing is known.
    const bool isNext = cityIndex == CityOverviewService::CityIndex() + 1;
    // This goes by the service's index and not by currentCityIndex. In the transition the card for
    // left + 2 gets left + 1 as its current city, yet it must not show the tally that belongs to
    // the way to left + 1.
    missionsText->GetObject().SetActive(isNext);
    missionsText->SetText(ICityMissions::Active->GetTally().Text());
    const bool isWayOpen = isNext && ICityMissions::Active->HasCompletedRequiredMissions();
    // If his city is 3, cards 0 to 2 are Previous, 3 is Current, and 4 is Next once the required
    // missions are done, Unavailable until then.
    Show(cityIndex < currentCityIndex    ? Look::Previous
         : cityIndex == currentCityIndex ? Look::Current
         : isWayOpen                     ? Look::Next
                                         : Look::Unavailable);
}

void UI_CitySelectElement::Show(Look look)
{
    previousContent->SetActive(look == Look::Previous);
    currentContent->SetActive(look == Look::Current);
    nextContent->SetActive(look == Look::Next);
    unavailableContent->SetActive(look == Look::Unavailable);
    // Whom he hasn't met is grey and nameless, as on the map.
    const bool isMet = look == Look::Previous || look == Look::Current;
    // Only the grey is set here, not whether the icon is active, so a city without a boss keeps
    // its icon hidden in every look.
    bossIcon->SetGreyscale(!isMet);
    nextBossNameText->GetObject().SetActive(isMet);
}

// The new look is there at once; what takes time is the card springing from 0.9 to full size. The
// tween isn't awaited itself, so the delay has to last equally long for the task to end with it.
Task<> UI_CitySelectElement::ChangeTo(Look look)
{
    static constexpr float seconds = 0.4f;
    Show(look);
    Sound::Play("PNL_SFXCurrentCityIndicator");
    GetObject().SetLocalScale(glm::vec3(0.9f));
    Tweens::Scale(GetObject(), glm::vec3(1), seconds).SetEase(Easing::OutBack).Start();
    co_await Delay(seconds);
}

void UI_CitySelectElement::UI_PurchaseCity()
{
    // Asked anew at the click, whatever look the card has. Nothing is bought here: PNL_NextArea
    // does that when he confirms.
    if (!ICityMissions::Active->HasCompletedRequiredMissions())
        return;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.Hide(UIPanelIds::CityOverview_CitySelect);
    panels.Show(UIPanelIds::CityOverview_NextArea); // it tells him first what stays behind
}

// The list

DESCRIBE(PNL_CitySelect)
{
    using T = PNL_CitySelect;
    c.Extends<TravelPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cityElementTemplate, cityElementRoot, scroll, spaceBetweenElements);
    c.Operation("UI_CloseClicked", &T::UI_CloseClicked);
}

void PNL_CitySelect::OnInit()
{
    TravelPanel::OnInit();
    // Must be there before the first Refresh, since AddCard takes its cards from it.
    cityElementRecycler = SceneObjectRecycler(&cityElementTemplate->GetObject(), *cityElementRoot);
}

void PNL_CitySelect::OnShowCalled()
{
    TravelPanel::OnShowCalled();
    Sound::Play("PNL_SFXCurrentCityIndicator");
    Refresh();
}

void PNL_CitySelect::OnHidden()
{
    DunmarrowUIPanel::OnHidden();
    // The transition goes first, because it works on the cards that are released next. The list
    // must end up empty too: Refresh only appends, and leftovers would shift every card away from
    // its city's index.
    progressionTransition = {};
    cityElementRecycler.ReleaseAll();
    cityElements.clear();
}

void PNL_CitySelect::Refresh()
{
    const int current = CityOverviewService::CityIndex();
    // His own city and the next, but not beyond the last one: of 10 cities, index 2 gives 4 cards
    // and index 9 gives 10, not 11.
    const int count = std::min(current + 2, int(Service::Get<CityOverviewService>().AllCitySettings().size()));
    for (int i = 0; i < count; ++i)
        AddCard().Init(i, current);
    scroll->horizontal = true;
    CenterCurrentCity();
}

UI_CitySelectElement& PNL_CitySelect::AddCard()
{
    // The reference is to the card itself and not to its slot in the vector, so it outlasts the
    // vector's growth.
    return *cityElements.emplace_back(&cityElementRecycler.GetNew()->Need<UI_CitySelectElement>());
}

// There is so much room before the first card and after the last that each can stand in the middle.
void PNL_CitySelect::CenterCurrentCity()
{
    Rect& strip = *Rect::Of(*cityElementRoot);
    GetObject().FindInParents<Canvas>()->GetRect().UpdateLayout(); // it may never have been seen
    auto& row = cityElementRoot->Need<RowLayout>();
    // A card is taken to be spaceBetweenElements - spacing wide, and half of what it leaves free
    // goes to each side. With a view of 1080, a distance of 700 and a spacing of 40, the card is
    // 660 wide and the room 210, so the first card's middle lies at 210 + 330 = 540.
    const float room = (strip.Parent()->Size().x - spaceBetweenElements + row.spacing) / 2;
    row.padding.x = row.padding.z = room;
    row.OnFieldsChanged();
    // Offset 0 has the first card in the middle, and each further city is one distance to the
    // left: -2100 for index 3 at 700.
    strip.SetOffset({-spaceBetweenElements * float(CityOverviewService::CityIndex()), strip.Offset().y});
}

void PNL_CitySelect::UI_CloseClicked()
{
    // The panel closes in the callback, after the interstitial, not at the click.
    IInterstitials::Show(PlacementId::CITY_TRANSITION_CITY_MAP, {this, &PNL_CitySelect::ClosePanel});
}

void PNL_CitySelect::ClosePanel()
{
    UI_ClosePopup_Confirm();
}

void PNL_CitySelect::RunProgressionTransition(Callback<void()> whenOver)
{
    progressionTransition = ProgressionTransition(std::move(whenOver));
}

Task<> PNL_CitySelect::ProgressionTransition(Callback<void()> whenOver)
{
    static constexpr float secondsToSlide = 2;
    // Read once and kept, so that both cards are found from the same city even after the waits.
    // There must be a next city: without its card, at(left + 1) throws.
    const size_t left = size_t(CityOverviewService::CityIndex());
    // He can't drag the strip while it moves by itself; the next Refresh lets him again.
    scroll->horizontal = false;
    // Once the strip has moved, the card after the next one comes into view on the right, so it is
    // added beforehand if there is such a city. From city 2 this is card 4, and it looks
    // Unavailable.
    if (left + 2 < Service::Get<CityOverviewService>().AllCitySettings().size())
        AddCard().Init(int(left) + 2, int(left) + 1);
    CenterCurrentCity();
    Task<> complete = cityElements.at(left)->ChangeTo(UI_CitySelectElement::Look::Previous);
    co_await complete;
    Rect& strip = *Rect::Of(*cityElementRoot);
    // One distance further, which is just where CenterCurrentCity would put the strip for the next
    // index: from -2100 to -2800.
    const glm::vec2 next = strip.Offset() - glm::vec2(spaceBetweenElements, 0);
    Tweens::To(strip, &Rect::Offset, &Rect::SetOffset, next, secondsToSlide).Start();
    co_await Delay(secondsToSlide);
    Task<> arrive = cityElements.at(left + 1)->ChangeTo(UI_CitySelectElement::Look::Current);
    co_await arrive;
    Task<> story = ICityStories::TriggerCityNarrativeEvent(CityEvents::ProgressionMap);
    co_await story;
    // Turns the interstitial's callback into something that can be awaited, so the panel stays
    // open until it has been called.
    CompletionSource<> seen;
    IInterstitials::Show(PlacementId::CITY_COMPLETE, [seen]() mutable { seen.TrySet(); });
    co_await seen.GetTask();
    UI_ClosePopup_Cancel();
    whenOver();
}
