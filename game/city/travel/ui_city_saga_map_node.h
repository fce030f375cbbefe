#pragma once

#include "engine/core/enum_names.h"
#include "engine/loop/task.h"
#include "engine/scene/component.h"

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <map>

class Camera;
class Image;
class Model;
class UI_IconElement;
class UILocLabelTextMesh;

// How far the player has come with a city.
ENUM(NodeStatuses, Completed, Active, Upcoming);

// A city on a map: its ground with a few houses on the sheet, and over it, on the panel, the sign with its name and the
// face of its boss.
class UI_CitySagaMapNode : public Component
{
public:
    static void Describe(Class<UI_CitySagaMapNode>& c);

    struct Look
    {
        static void Describe(Class<Look>& c);

        glm::vec4 region{1};
        glm::vec4 coast{1};
        glm::vec4 plate{1};
        glm::vec4 name{1};
        float size = 1; // of the plate
    };

    void Setup(int cityIndex, SceneObject& sheet, Camera& eye); // throws when the city has no place
    int LevelIndex() const { return levelIndex; }
    glm::vec3 Place() const; // on the sheet

    void SetNodeStatus(NodeStatuses newStatus);
    NodeStatuses VisibleNodeStatus() const { return status; }
    Task<> ShowBeaten();  // the face of its boss is crossed out
    Task<> ShowReached(); // the grey card unfolds into houses

    void UI_MapNodeClicked();

private:
    void CheckReferences() const;
    void ShowBoss(const std::string& bossId);

    std::map<NodeStatuses, Look> looks;
    Ref<SceneObject> regionTemplate;
    Ref<Image> plate;
    Ref<UILocLabelTextMesh> cityNameTextRef;
    Ref<UI_IconElement> bossEncounterIconRef;
    Ref<UI_IconElement> activeBossEncounterIconRef; // larger, and with his name
    Ref<UILocLabelTextMesh> bossNameTextRef;
    std::vector<Ref<Image>> crossStrokes;

    int levelIndex = 0;
    NodeStatuses status = NodeStatuses::Upcoming;
    bool hasBoss = false;
    Ref<Model> region;
    Ref<SceneObject> houses;
};
