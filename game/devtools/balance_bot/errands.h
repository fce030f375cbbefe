#pragma once

#include "engine/loop/task.h"
#include "game/city/city_overview_scene.h"
#include "game/hud/hud_navigation.h"
#include "game/missions/mission.h"
#include "game/records/card_events.h"
#include "game/records/placement_id.h"
#include "game/ui/panels/panel_id.h"

class UIPanel;
struct Capo;

// Ways that several actions of the automated player have in common.
namespace Errands
{
// What he has before him
UIPanel* UppermostPanel(); // null: nothing but the place itself
bool IsAnythingOpen();
bool IsInCity();                                // and the camera has come to rest
std::vector<MissionRef> UnmetMissions();        // that run
MissionRef UnmetMission(MissionCondition kind); // null: none asks for it

// Whatever he waits for has a name: when it doesn't come, the log says what it was.
Task<> WaitFor(std::string what, std::function<bool()> hasCome);
Task<> WaitFor(PanelID panel); // until it can be used
inline std::string waitsFor;

Task<> Answer(PanelID panel);                          // the button tagged "Main", if it costs nothing, else "Back"
Task<> GoBack(PanelID to = {});                        // to this panel, or out of all that is open
Task<> WatchAt(PanelID panel, PlacementId commercial); // if he wants to, and the panel has its button now

// A business is tapped where it floats: its panel opens, or the choice of a team where a rival has it.
Task<> SelectBuilding(Ref<CityBuilding_Block> building);

// A room of the mansion is tapped where nothing lies over it.
Task<> OpenRoom(MansionRoomType room, PanelID panel);

// Somebody's dossier. In the first city he is reached by his face at his business: who works nowhere can't be.
bool CanBeMet(const Capo& capo);
Task<PanelID> OpenCapoDetails(std::shared_ptr<Capo> capo);

// The tabs of the HUD are locked in the first city.
bool AreTabsOpen();
Task<> TapTab(NavigationTarget target);
Task<> OpenTab(NavigationTarget target, PanelID screen);
Task<> OpenInventory(CardRewardType kind);
Task<> OpenStore(std::string tab);
SceneObject& StorePart(std::string_view path);

// Cards
Task<> WaitForCase(double patience = 120); // it opens before him; then he goes back
Task<> TapCard(PanelID panel, CardRef details);
Task<> TapCard(Ref<SceneObject> list, CardRef details); // of a thing or a person, wherever it lies in the list
} // namespace Errands
