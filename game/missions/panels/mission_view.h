#pragma once

#include "engine/scene/component.h"
#include "game/missions/mission.h"

class Image;
class Label;
class UILocLabelTextMesh;

// Shows a mission: what it asks for, how far it is, what it pays, and whether that waits. A template leaves out the
// parts that it has no room for.
class MissionView : public Component
{
public:
    static void Describe(Class<MissionView>& c);

    void Show(const MissionRef& mission); // none hides it
    void ShowFromBefore(double added);    // the bar sets off where it was before that
    const MissionRef& CurrentMission() const { return mission; }
    double LastMoved() const { return lastMoved; }

    void UI_ClaimOrShowInfo(); // until it is done, a popup tells what it pays
    void UI_Claim();           // this mission, whatever else stands here by then

protected:
    void OnUpdate() override;
    void OnDisable() override { ShowFill(progress.Share()); }

private:
    bool StandsStill() const { return fill >= progress.Share(); }
    void ShowFill(float newFill);
    bool IsSecondTap() const;
    bool GoesOnClaiming();

    Ref<UILocLabelTextMesh> descriptionText;
    Ref<Image> iconDisplay;
    Ref<Image> progressBar;
    Ref<Label> progressText;
    Ref<SceneObject> progressContainer; // until it is done
    Ref<SceneObject> highlight;         // from then on
    Ref<Image> rewardImage;
    Ref<UILocLabelTextMesh> rewardText;
    float lerpTime = 0; // seconds in which the bar would fill

    MissionRef mission;
    double claimedAt = -1;     // the last one,
    double claimTappedAt = -1; // and the last of the quick taps that went on after it
    Mission::Progress progress;
    float fill = 0;       // that the bar shows of it
    double lastMoved = 0; // in real time
};
