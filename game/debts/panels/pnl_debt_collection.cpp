/*
 * Shows the row of debts in the player's stage and the details of one of them. Refresh works out
 * which debts the row holds and ends in PreviewShootoutInfo, which a node can call too. They share
 * firstDebt and previewedDebt, which SetUpNode reads to turn a placement into a debt and to mark
 * the chosen one. A fight starts from the saved index, whatever is previewed.
 */
#include "game/debts/panels/pnl_debt_collection.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"
#include "engine/ui/scroll_view.h"
#include "game/debts/debt_collector_service.h"
#include "game/debts/panels/ui_debt_collection_node.h"
#include "game/family/cards/reward_widgets.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/shootout/fsm_shootout.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/pooled_scroll_rect.h"
#include "game/ui/widgets/stage_picture.h"

#include <algorithm>

DESCRIBE(PNL_DebtCollection)
{
    using T = PNL_DebtCollection;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(scroller, progressSlider, rateContent, currentRateLabel, nextRateIncreaseLabel, whenFullText, areaText,
           debtorText, bookText, shootoutVideo, shootoutVideoImage, fightButton, instantButton, stateContents,
           rewardsParent, rewardTemplate);
    c.Operation("UI_StartShootout", &T::UI_StartShootout);
    c.Operation("UI_Close", &T::UI_Close);
    c.Operation("UI_ShowInstantFightPopup", &T::UI_ShowInstantFightPopup);
    c.Operation("UI_ShowRoomInfoPopup", &T::UI_ShowRoomInfoPopup);
}

static int PlayersDebt()
{
    return SaveGameService::SaveData().DebtCollectorIndex;
}

void PNL_DebtCollection::OnInit()
{
    DunmarrowUIPanel::OnInit();
    // A round of instant fights moves the saved index without firing OnDebtCollectorMoved. The row
    // catches up on this event, which comes when the winnings are claimed.
    EventManager::Listen("OnInstantFightWin", {this, [this] { Refresh(); }});
    auto follow = [this]
    {
        if (IsOpen())
            Refresh();
    };
    EventManager::Listen("OnDebtCollectorMoved", {this, follow});
}

void PNL_DebtCollection::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    Refresh();
}

void PNL_DebtCollection::OnShown()
{
    DunmarrowUIPanel::OnShown();
    // Comes up at each showing until UI_Confirm of that panel sets the flag.
    if (!SaveGameService::SaveData().HasSeenDebtCollector)
        GetPanelService().Show(UIPanelIds::Mansion_DebtCollectors_FTUE);
}

void PNL_DebtCollection::OnHidden()
{
    shootoutVideo->Clear();
    // Otherwise PlayVideo would take the cleared film for one still running and leave the picture
    // empty at the next opening.
    currentVideoClipId.clear();
    DunmarrowUIPanel::OnHidden();
}

// The row

void PNL_DebtCollection::Refresh()
{
    auto [stage, place] = Service::Get<DebtCollectorService>().GetStageData(PlayersDebt());
    const int count = Service::Get<DebtCollectorService>().CountOf(stage);
    // Here the place can exceed the row, so he is held at its middle: with a count of 20, place 3
    // stays 3, but place 50 becomes 10 and the row begins 10 debts before his.
    if (stage == DebtCollectorStage::Repeating)
        place = std::min(place, count / 2);
    // Both must be set before the scroller fills its nodes, since SetUpNode reads them.
    previewedDebt = PlayersDebt();
    firstDebt = PlayersDebt() - place;
    scroller->Init(count, {this, &PNL_DebtCollection::SetUpNode});
    // Runs from 0 at the first debt to 1 at the last; the max keeps a row of one from dividing by
    // 0. The slider below ends in the middle of a debt's share: place 3 of 10 fills 0.35.
    scroller->GetObject().Need<ScrollView>().SetNormalizedPosition({float(place) / float(std::max(count - 1, 1)), 0});
    progressSlider->SetFill(count > 0 ? std::min((float(place) + 0.5f) / float(count), 1.0f) : 0);
    instantButton->SetActive(PlayersDebt() > 0);
    RefreshRate();
    PreviewShootoutInfo(previewedDebt);
}

void PNL_DebtCollection::SetUpNode(SceneObject& node, int placement)
{
    auto& shown = node.Need<UI_DebtCollectionNode>();
    const int debt = firstDebt + placement;
    shown.onPreviewShootout = {this, &PNL_DebtCollection::PreviewShootoutInfo};
    shown.Refresh(debt, PlayersDebt());
    shown.SetPreviewed(debt == previewedDebt);
}

// What the mansion's garden grows, and what the next debt adds to it.
void PNL_DebtCollection::RefreshRate()
{
    static constexpr double minutes = 60;
    // The rates are per minute: 0.5 at this debt and 0.6 at the next show as 30 an hour and +6.
    // They follow the player's own debt, so a preview doesn't change them.
    const double rate = RewardService::GetShootoutRewards_Roses_DC(PlayersDebt());
    const double next = RewardService::GetShootoutRewards_Roses_DC(PlayersDebt() + 1);
    rateContent->SetActive(SaveGameService::SaveData().mansionRooms.contains(MansionRoomType::Garden));
    currentRateLabel->Set({"Debts_RosesAnHour", {UvUtils::AbbreviatedString(rate * minutes)}});
    nextRateIncreaseLabel->SetText("+" + UvUtils::AbbreviatedString((next - rate) * minutes));
}

void PNL_DebtCollection::OnUpdate()
{
    // Without an active garden the text keeps what it had.
    if (IsOpen() && rateContent->IsActive() && IRoseGarden::Active)
        whenFullText->Set(IRoseGarden::Active->WhenGardenIsFull());
}

// One debt

PNL_DebtCollection::State PNL_DebtCollection::StateOfPreview() const
{
    return previewedDebt < PlayersDebt()    ? State::Completed
           : previewedDebt == PlayersDebt() ? State::Current
                                            : State::Locked;
}

void PNL_DebtCollection::PreviewShootoutInfo(int ladderIndex)
{
    // Set before the scroller refreshes, so that SetUpNode marks the new choice.
    previewedDebt = ladderIndex;
    scroller->Refresh();

    const State state = StateOfPreview();
    for (size_t i = 0; i < stateContents.size(); ++i)
        stateContents[i]->SetActive(i == size_t(state));
    // UI_StartShootout fights the player's own debt, so the button is open just while that one is
    // previewed.
    fightButton->SetInteractable(state == State::Current);
    shootoutVideoImage->grey = state == State::Locked;
    areaText->SetText(Service::Get<DebtCollectorService>().NameOf(ladderIndex));
    debtorText->Set(Service::Get<DebtCollectorService>().DebtorOf(ladderIndex));
    bookText->Set(Service::Get<DebtCollectorService>().StageOf(ladderIndex).bookEntry);
    RefreshRewards();
    Run(PlayVideo());
}

void PNL_DebtCollection::RefreshRewards()
{
    // The old rewards go first, or they would pile up with each preview.
    for (const Ref<SceneObject>& reward : rewardsParent->Children())
        reward->Destroy();
    for (const RewardObject& reward :
         RewardService::Promise(Service::Get<DebtCollectorService>().GetShootout(previewedDebt).DebtReward()))
        Instantiate(rewardTemplate, rewardsParent.Get()).Show(reward);
}

// The screen is there first, and then the room in it. A stage's film goes on while he looks at its other debts.
Task<> PNL_DebtCollection::PlayVideo()
{
    co_await NextFrame();
    // Read after the wait, so of several quick taps the first to resume starts the film of the
    // latest choice, and the others find its id and stop. An empty id leaves the picture as it is.
    const std::string clip = Service::Get<DebtCollectorService>().StageOf(previewedDebt).VideoId;
    if (clip == currentVideoClipId || clip.empty() || !Screen::IsSeen())
        co_return;
    shootoutVideo->Show(*Templates::Get(clip));
    currentVideoClipId = clip;
}

// Ways on

void PNL_DebtCollection::UI_StartShootout()
{
    // A fight without rooms, as an empty ladder gives, starts nothing.
    if (const ShootoutData fight = Service::Get<DebtCollectorService>().GetShootout(PlayersDebt());
        !fight.rooms.empty())
        FSM_Shootout::ChooseTeam(fight);
}

void PNL_DebtCollection::UI_Close()
{
    UI_ClosePopup_Cancel();
    EventManager::FireGuarded("OnDebtLadderClosed", this);
}

void PNL_DebtCollection::UI_ShowInstantFightPopup()
{
    GetPanelService().Show(UIPanelIds::Mansion_DebtCollectors_InstantFight);
}

void PNL_DebtCollection::UI_ShowRoomInfoPopup()
{
    GetPanelService().Show(UIPanelIds::Mansion_DebtCollectors_FTUE);
}
