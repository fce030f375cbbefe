#pragma once

#include "engine/scene/component.h"

class MansionRoomArt;

// Floats over the war room once it is open: gears turn while somebody is out, and a sign tells that somebody is back.
class WS_MansionRoomOperation : public Component
{
public:
    static void Describe(Class<WS_MansionRoomOperation>& c);

    void Init(MansionRoomArt& room);
    void UI_BtnClicked(); // opens the list

private:
    void OnLateUpdate() override;

    Ref<SceneObject> unlockedContent;
    Ref<SceneObject> restingContent; // nobody is out
    Ref<SceneObject> inProgressContent;
    Ref<SceneObject> leftGearIcon;
    Ref<SceneObject> rightGearIcon;
    float rotateSpeed = 45; // degrees a second
    Ref<SceneObject> claimableContent;

    Ref<MansionRoomArt> mansionRoomArt;
};
