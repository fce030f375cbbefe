#pragma once

#include "engine/scene/scene_object.h"
#include "game/records/mansion_records.h"
#include "game/state/mansion_settings.h"

class Model;

// A room of the house. It looks as rich as its furniture is; one that is still closed lies under dust sheets.
class MansionRoomArt : public Component
{
public:
    static void Describe(Class<MansionRoomArt>& c);

    void Init(SceneObject& widgets);
    MansionRoomType Type() const { return type; }
    const MansionRoomSettings& Settings() const;
    bool StaticArt() const { return staticArt; }
    bool HasBubble() const;
    SceneObject& BubblePlace() const { return *bubblePlace; }

    bool Refresh();                      // true when it looks different now
    Ref<SceneObject> ShowSparks() const; // until somebody takes them away

    // A tap or an arrow has led here. A room that waits for it opens, others show their window.
    void OnSelect();
    void OnUnselect();
    bool OpensPanel() const;
    bool OpensWindow() const;
    bool IsPanelOpen() const;

private:
    void OnUpdate() override;
    void ShowWork();
    void CollectModels();
    void SetRoomMaterial(float intensity);

    MansionRoomType type{};
    bool staticArt = false; // stands in the scene
    Ref<SceneObject> bubblePlace;
    Ref<SceneObject> upgradeLoopingPfxTemplate;  // while somebody works there
    Ref<SceneObject> upgradeCompletePfxTemplate; // when the furniture comes
    float lockedAlpha = 0.75f;                   // of its light
    float unlockedAlpha = 1;
    float alphaMS = 2; // how fast that changes

    Ref<SceneObject> bubble; // floats over it
    int prevArtStateIndex = -1;
    Ref<SceneObject> currentArtInstance;
    std::vector<Ref<Model>> models;
    Ref<SceneObject> roomLevelUpPfx;
    float currentAlpha = 0;
    bool isSelected = false;
};
