/*
 * Shows one city on a map: its region and houses lie on the sheet, while this object is the sign
 * that follows them on the screen. Setup creates the parts and must come before all else. After
 * that SetNodeStatus puts city and sign into one of three states at once, and ShowBeaten and
 * ShowReached do the same with an animation for the journey. The boss's picture and name are set
 * once, and the status decides which icon is seen.
 */
#include "game/city/travel/ui_city_saga_map_node.h"

#include "engine/core/errors.h"
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(UI_CitySagaMapNode)
{
    using T = UI_CitySagaMapNode;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(looks, regionTemplate, plate, cityNameTextRef, bossEncounterIconRef, activeBossEncounterIconRef,
           bossNameTextRef, crossStrokes);
    c.Operation("UI_MapNodeClicked", &T::UI_MapNodeClicked);
}

DESCRIBE(UI_CitySagaMapNode::Look)
{
    FIELDS(region, coast, plate, name, size);
}

// Better before the journey than in the middle of it.
void UI_CitySagaMapNode::CheckReferences() const
{
    // Each reference goes with its field's name, so that the error can say which one is missing.
    // It stops at the first.
    const std::initializer_list<std::pair<const char*, const Object*>> references{
        {"regionTemplate", regionTemplate.Get()},
        {"plate", plate.Get()},
        {"cityNameTextRef", cityNameTextRef.Get()},
        {"bossEncounterIconRef", bossEncounterIconRef.Get()},
        {"activeBossEncounterIconRef", activeBossEncounterIconRef.Get()},
        {"bossNameTextRef", bossNameTextRef.Get()}};
    for (const auto& [field, object] : references)
        if (!object)
            throw InvalidOperationError(
                Format("UI_CitySagaMapNode: {0} has not been assigned. Please assign it.", field));
}

// To be called once for each node, as every call puts another region and other houses on the
// sheet.
void UI_CitySagaMapNode::Setup(int cityIndex, SceneObject& sheet, Camera& eye)
{
    CheckReferences();
    levelIndex = cityIndex;
    const CitySettings& city = Service::Get<CityOverviewService>().AllCitySettings().at(size_t(cityIndex));
    region = &Instantiate(*regionTemplate, &sheet).Need<Model>();
    // The city must have a place on the map. The houses become children of the region, so they lie
    // where it lies without a position of their own.
    region->GetObject().SetLocalPosition(city.PlaceOnMap.value().Position);
    houses = &Instantiate(city.PlaceOnMap->TemplateAddress, &region->GetObject());

    auto& sign = GetObject().Need<WorldSpaceToScreenSpace>();
    // The sign isn't a child of the region; it is tied to it through this component and the camera
    // that sees the desk.
    sign.parent = &region->GetObject();
    sign.eye = &eye;
    cityNameTextRef->Set(city.NameLocID);
    GetObject().name = city.Id;
    if (city.HasBossData())
        ShowBoss(city.BossId);
}

void UI_CitySagaMapNode::ShowBoss(const std::string& bossId)
{
    const CharacterRef boss = Service::Get<CharacterDataService>().GetBossCharacterData(bossId);
    // Set before the early return, because SetNodeStatus relies on it to keep both icons hidden
    // when there is no boss.
    hasBoss = boss != nullptr;
    if (!boss)
        return;
    // Both get the same picture now, so a change of status only has to switch between them.
    for (const Ref<UI_IconElement>& icon : {bossEncounterIconRef, activeBossEncounterIconRef})
        icon->SetIconDirectly(boss->iconAddress, boss->rarity, IconDisplayType::Rounded);
    bossNameTextRef->Set(boss->CharacterName());
}

glm::vec3 UI_CitySagaMapNode::Place() const
{
    // Relative to the sheet, the region's parent, so moving the sheet doesn't change it. The road
    // is laid through these points.
    return region->GetObject().Local().position;
}

void UI_CitySagaMapNode::SetNodeStatus(NodeStatuses newStatus)
{
    status = newStatus;
    // Each status needs its entry in looks, or at() fails.
    const Look& look = looks.at(status);
    // The region's model needs at least two paints, with the coast first.
    region->paints[0] = look.coast;
    region->paints[1] = look.region;
    // Each houses template must have both children: the card stands for a city still to come, the
    // other for one he has reached.
    houses->FindChild("Card")->SetActive(status == NodeStatuses::Upcoming);
    houses->FindChild("Alive")->SetActive(status != NodeStatuses::Upcoming);
    plate->color = look.plate;
    plate->GetObject().SetLocalScale(glm::vec3(look.size));
    cityNameTextRef->GetObject().Need<Label>().color = look.name;
    // At most one of the two icons is seen: the active one in his own city, the other, grey before
    // he gets there, everywhere else. Without a boss there is neither.
    activeBossEncounterIconRef->GetObject().SetActive(hasBoss && status == NodeStatuses::Active);
    bossEncounterIconRef->GetObject().SetActive(hasBoss && status != NodeStatuses::Active);
    bossEncounterIconRef->SetGreyscale(status == NodeStatuses::Upcoming);
    for (const Ref<Image>& stroke : crossStrokes)
        stroke->SetFill(status == NodeStatuses::Completed ? 1 : 0);
}

Task<> UI_CitySagaMapNode::ShowBeaten()
{
    // This already draws the full cross, and a city without a boss is done with that.
    SetNodeStatus(NodeStatuses::Completed);
    if (!hasBoss)
        co_return;
    static constexpr float secondsPerStroke = 0.22f;
    // All strokes are emptied before the first is drawn, or the later ones would stand there
    // finished. There is no wait since the status was set, so the full cross isn't seen in
    // between.
    for (const Ref<Image>& stroke : crossStrokes)
        stroke->SetFill(0);
    for (const Ref<Image>& stroke : crossStrokes)
    {
        EventManager::FireGuarded(Au_MapNode_Loop_Play{}, this);
        Tweens::To(*stroke, &Image::Fill, &Image::SetFill, 1, secondsPerStroke).Start();
        // One stroke after the other: two of them take 0.44 seconds.
        co_await Delay(secondsPerStroke);
    }
    EventManager::FireGuarded(Au_MapNode_Loop_Stop{}, this);
}

Task<> UI_CitySagaMapNode::ShowReached()
{
    static constexpr float secondsToUnfold = 0.35f;
    SetNodeStatus(NodeStatuses::Active);
    // Pressed flat only after the status has brought out the right houses, and before the tween,
    // which raises them from this height to their full one.
    houses->SetLocalScale({1, 0.1f, 1});
    Tweens::Scale(*houses, glm::vec3(1), secondsToUnfold).SetEase(Easing::OutBack).Start();
    co_await Delay(secondsToUnfold);
}

void UI_CitySagaMapNode::UI_MapNodeClicked()
{
    // The click is only announced; neither the status nor the journey changes.
    EventManager::FireGuarded(Au_MapNode_Selected{}, this);
}
