/*
 * Draws one mission, moves its progress bar and claims it on a tap. Show takes the mission and
 * reads its progress from MissionService. ShowFill is the single place that writes the bar, the
 * number and the highlight, and OnUpdate calls it frame by frame until fill has reached the share.
 * Both tap handlers end in UI_Claim, whose two times tell quick repeated taps from new ones.
 */
#include "game/missions/panels/mission_view.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/missions/panels/pnl_missions.h"
#include "game/records/audio_cues.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include <cmath>

DESCRIBE(MissionView)
{
    c.Extends<Component>();
    FIELDS(descriptionText, iconDisplay, progressBar, progressText, progressContainer, highlight, rewardImage,
           rewardText, lerpTime);
    c.Operation("UI_ClaimOrShowInfo", &MissionView::UI_ClaimOrShowInfo);
    c.Operation("UI_Claim", &MissionView::UI_Claim);
}

void MissionView::Show(const MissionRef& newMission)
{
    GetObject().SetActive(newMission != nullptr);
    // The exchange stores the new mission and hands back the former one, so this compares with
    // what stood here before. newMission must not refer to this view's own mission, because the
    // exchange moves that out before it assigns.
    const bool isNew = newMission != std::exchange(mission, newMission);
    if (!mission)
        return;
    progress = Service::Get<MissionService>().GetProgress(*mission);
    descriptionText->Set(mission->Request());
    iconDisplay->SetPicture(mission->IconAddress);
    if (rewardImage)
        rewardImage->SetPicture(mission->Reward.Icon());
    if (rewardText)
        rewardText->Set(mission->Reward.Description());
    // The bar runs on from where it is only if the same mission has got further in a visible view;
    // otherwise it jumps to the share. A lerpTime of 0 turns the running off.
    const bool isRunning = lerpTime > 0 && !isNew && progress.Share() > fill && GetObject().IsActiveInTree();
    ShowFill(isRunning ? fill : progress.Share());
}

// Sets back the bar but not the progress, so OnUpdate then brings it up again. With a max of 20, a
// share of 0.5 and 4 added, it starts from 0.3. Show has to come first, as it fetches the
// progress.
void MissionView::ShowFromBefore(double added)
{
    ShowFill(std::max(0.0f, progress.Share() - float(added / progress.max)));
}

// The number counts up with the bar, and is never ahead of it. Once that is full it lights up.
void MissionView::ShowFill(float newFill)
{
    fill = newFill;
    lastMoved = Time::Unscaled();
    progressBar->SetFill(fill);
    // A float of 0.7 lies slightly under 0.7, and ten times that could be floored to 6; the 0.001
    // makes it 7. At rest the current value itself is shown.
    const double counted = StandsStill() ? progress.current : std::floor(fill * progress.max + 0.001);
    progressText->SetText(
        Format("{0}/{1}", UvUtils::AbbreviatedString(counted), UvUtils::AbbreviatedString(progress.max)));
    // OnDisable comes here too, perhaps without a mission, so that is checked before it is
    // dereferenced.
    const bool isDone = mission && StandsStill() && Service::Get<MissionService>().AreRequirementsMet(*mission);
    progressContainer->SetActive(!isDone);
    highlight->SetActive(isDone);
}

// lerpTime is for the whole bar: at 2 seconds, a frame of 0.1 adds 0.05. The minimum lets fill
// land exactly on the share, which is what ends the run.
void MissionView::OnUpdate()
{
    if (mission && !StandsStill())
        ShowFill(std::min(progress.Share(), fill + Time::UnscaledDelta() / lerpTime));
}

void MissionView::UI_ClaimOrShowInfo()
{
    if (!mission)
        return;
    if (Service::Get<MissionService>().AreRequirementsMet(*mission))
        return UI_Claim();
    // Asked only about a mission that isn't done, so a finished one can still be claimed in the
    // midst of quick taps.
    if (GoesOnClaiming())
        return;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.GetPanel<PNL_MissionInfo>().Refresh(mission);
    panels.Show(UIPanelIds::MissionInfo);
}

void MissionView::UI_Claim()
{
    const Rect& place = *Rect::Of(rewardImage ? rewardImage->GetObject() : GetObject());
    if (!mission || IsSecondTap() ||
        !Service::Get<MissionService>().ClaimMission(*mission, place.LocalToScreen(place.LocalArea().Middle())))
        return;
    // Only a claim that succeeded sets these. claimedAt then stays, while GoesOnClaiming moves
    // claimTappedAt along.
    claimedAt = claimTappedAt = Time::Unscaled();
    EventManager::FireGuarded(Au_MissionCompleteClaim{}, this);
}

// It means the mission before, which stood here a moment ago.
bool MissionView::IsSecondTap() const
{
    static constexpr double secondsToSeeTheNext = 0.4;
    return Time::Unscaled() - claimedAt < secondsToSeeTheNext;
}

// Until he pauses, quick taps claim, and ask nothing about a mission that isn't done.
bool MissionView::GoesOnClaiming()
{
    // Every tap inside the pause starts it anew: after a claim at 10.0, taps at 10.5 and 11.1 are
    // both swallowed, and the popup can open from 11.8 on.
    static constexpr double pause = 0.7;
    const bool goesOn = Time::Unscaled() - claimTappedAt < pause;
    if (goesOn)
        claimTappedAt = Time::Unscaled();
    return goesOn;
}
