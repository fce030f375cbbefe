#pragma once

#include "engine/scene/scene_object.h"
#include "game/ui/panels/panel_id.h"

#include <map>

class Camera;
class UICanvasSettings;

// How panels are shown: content/settings/UIPanelSettings.json.
class UIPanelSettings : public Object
{
public:
    static void Describe(Class<UIPanelSettings>& c);

    bool Landscape = true;              // the panels are made for 1920 x 1080, else for 1080 x 1920
    bool LogInstantiationTimes = false; // of each panel
    bool PushInitialState = true;       // what is open when the services have started can be gone back to
    bool SpawnUICamera = true;          // the panels have a camera of their own, else they are seen by the main one
    bool LockUICameraToMainCameraPos = true; // their own goes where the main one goes, and sees as much as that
    Ref<SceneObject> UICameraTemplate;       // else one that shows the layer "UI" over everything before it
    Ref<UICanvasSettings> DefaultCanvas;
    PanelID StartupPanel;                           // shown before anything else
    std::map<std::string, Ref<SceneObject>> Panels; // by id, for tests: these alone, in place of the game's

    Ref<Camera> CreateUICamera(SceneObject& container) const;
};
