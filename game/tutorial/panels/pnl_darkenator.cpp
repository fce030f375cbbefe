/*
 * Shows the arrows of a lesson and the veil around their targets. A lesson first sets the shared
 * list of targets, then EnableMultiple gives each living one a pointer from a pool and covers the
 * rest if asked. While the panel is enabled, Follow keeps the pointers on their targets at the end
 * of each frame. A lost target, repeated taps beside or the back button lead to EndLesson, which
 * cancels the lesson and puts everything away.
 */
#include "game/tutorial/panels/pnl_darkenator.h"

#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/rect.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/records/global_state.h"
#include "game/tutorial/darkenator_veil.h"
#include "game/tutorial/ui_darkenator_pointer.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

DESCRIBE(PNL_Darkenator)
{
    c.Extends<UIPanel>();
    FIELDS(pointerSource, veil);
}

PNL_Darkenator& PNL_Darkenator::Get()
{
    return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Darkenator>(UIPanelIds::Darkenator);
}

void PNL_Darkenator::OnInit()
{
    // The list is static and would otherwise still hold what was set before this panel was
    // initialised.
    darkenatorTargets.clear();
    veil->tappedBeside = {this, &PNL_Darkenator::OnTappedBeside};
    if (GameFSM::Exists())
        GameFSM::FSM().onStateEntered.Add(this, &PNL_Darkenator::OnPlaceChanged);
}

// Targets

void PNL_Darkenator::SetDarkenatorTargets(const std::vector<SceneObject*>& targets, EPointerPosition side)
{
    std::vector<Ref<UIDarkenatorTarget>> found;
    for (SceneObject* object : targets)
    {
        if (!object)
            continue;
        // An object without a target component gets one. One that has it keeps it, but its pointer
        // side is overwritten.
        auto target = object->Find<UIDarkenatorTarget>();
        found.emplace_back(target ? target : &object->Add<UIDarkenatorTarget>());
        found.back()->PointerType = side;
    }
    darkenatorTargets = std::move(found);
}

void PNL_Darkenator::SetDarkenatorTargets(std::vector<Ref<UIDarkenatorTarget>> targets)
{
    darkenatorTargets = std::move(targets);
}

bool PNL_Darkenator::HasButton() const
{
    // A target may have been destroyed since it was listed, hence the check. Show_Darkenator asks
    // this before it waits for a tap, which could not come without a control.
    return std::ranges::any_of(darkenatorTargets, [](const auto& target) { return target && target->GetControl(); });
}

// Showing

Task<> PNL_Darkenator::Enable(Ref<UIDarkenatorTarget> target, EDarkenatorType type)
{
    HideAll();
    if (!target)
        return {};
    darkenatorTargets.clear();
    ShowTargets({target}, type);
    return {};
}

Task<bool> PNL_Darkenator::EnableMultiple(EDarkenatorType type)
{
    HideAll();
    // Dead targets are dropped from a copy. The shared list stays as it was set, and a running
    // step compares it with its own to notice a change.
    std::vector<Ref<UIDarkenatorTarget>> targets = darkenatorTargets;
    std::erase_if(targets, [](const auto& target) { return !target; });
    if (!targets.empty())
        ShowTargets(targets, type);
    co_return !targets.empty();
}

void PNL_Darkenator::ShowTargets(const std::vector<Ref<UIDarkenatorTarget>>& targets, EDarkenatorType type)
{
    Service::Get<DunmarrowUIPanelService>().ShowExplicit(PanelId());
    for (const Ref<UIDarkenatorTarget>& target : targets)
        FreePointer().Point(*target, {this, &PNL_Darkenator::OnTargetTapped});
    // Each target has its arrow by now, whatever the type; the flags decide only about the veil.
    // Darkenate with Point is 3, and 3 & 1 makes it dark. BlockRaycasts with Point is 6: 6 & 1 is
    // 0 and 6 & 4 is 4, so it covers without darkness.
    const bool isDark = (type & EDarkenatorType::Darkenate) != EDarkenatorType();
    if (isDark || (type & EDarkenatorType::BlockRaycasts) != EDarkenatorType())
        veil->Cover(targets, isDark);
    Lock(veil->IsCovering());
}

void PNL_Darkenator::EnableFullscreenBlocker()
{
    HideAll();
    veil->Cover({}, false);
    Lock(true);
    Service::Get<DunmarrowUIPanelService>().ShowExplicit(PanelId());
}

UI_DarkenatorPointer& PNL_Darkenator::FreePointer()
{
    auto isFree = [](const auto& pointer) { return !pointer->GetObject().IsActive(); };
    // A pointer is free while its object is switched off. Point has to switch it on before the
    // next call, or two targets would share one.
    if (auto found = std::ranges::find_if(pointers, isFree); found != pointers.end())
        return **found;
    SceneObject& source = pointerSource->GetObject();
    pointers.emplace_back(&Instantiate(source, source.Parent(), false).Need<UI_DarkenatorPointer>());
    return *pointers.back();
}

void PNL_Darkenator::Lock(bool locked)
{
    // Only a real change goes on, so calling this repeatedly doesn't refresh the camera inputs
    // each time. The flag is also set by a veil that blocks without being dark. Back is heard by
    // this panel only while locked.
    if (std::exchange(TutorialState::IsScreenDark, locked) == locked)
        return;
    ignoreNavBack = !locked;
    DunmarrowUIPanel::RefreshCameraInputs();
}

// Hiding

void PNL_Darkenator::HideAll()
{
    for (const Ref<UI_DarkenatorPointer>& pointer : pointers)
        pointer->Hide();
    veil->Uncover();
    // Each new showing starts counting from nothing.
    tapsBeside = 0;
    Lock(false);
}

void PNL_Darkenator::PutAway()
{
    HideAll();
    for (const Ref<UI_DarkenatorPointer>& pointer : pointers)
        pointer->GetObject().SetActive(false);
}

void PNL_Darkenator::Disable()
{
    PutAway();
    if (IsOpen())
        GetPanelService().Hide(PanelId());
}

Task<> PNL_Darkenator::TurnOff()
{
    // This only waits for the light. Lifting the veil is up to PutAway, which OnTurnOff calls.
    while (veil->IsSeen())
        co_await NextFrame();
}

void PNL_Darkenator::OnEnable()
{
    FrameLoop::Current().Add(Phase::EndOfFrame, {this, &PNL_Darkenator::Follow});
}

// However it goes, nothing stays dark or deaf.
void PNL_Darkenator::OnDisable()
{
    FrameLoop::Current().Remove(Phase::EndOfFrame, {this, &PNL_Darkenator::Follow});
    PutAway();
}

// Meanwhile

static std::vector<Area> KeptFree()
{
    std::vector<Area> areas;
    const SceneObject& hud = Service::Get<DunmarrowUIPanelService>().GetPanel(UIPanelIds::HUD).GetObject();
    for (const NeverCovered* part : hud.FindAll<NeverCovered>(false))
        areas.push_back(part->GetObject().Need<Rect>().ScreenArea());
    return areas;
}

void PNL_Darkenator::Follow()
{
    const std::vector<Area> keptFree = KeptFree();
    bool isLost = false;
    // Going by index and holding a Ref keeps the loop valid even if the list grows meanwhile. All
    // active pointers are moved, even after one is lost; the lesson ends only after the loop,
    // since that switches them off.
    for (size_t i = 0; i < pointers.size(); ++i)
        if (const Ref<UI_DarkenatorPointer> pointer = pointers[i]; pointer->GetObject().IsActive())
            isLost |= !pointer->Follow(keptFree);
    if (isLost)
        EndLesson();
}

// Whoever runs it hides the panel; nobody may be there to do so.
void PNL_Darkenator::EndLesson()
{
    // The lesson hears of it first and may already disable the panel in answer. Disable can then
    // run again, as it hides the panel only if it is open.
    EventManager::FireGuarded("CancelAllFtueEvent", this);
    Disable();
}

void PNL_Darkenator::OnTargetTapped()
{
    if (OnClick)
        OnClick();
}

// Who taps what Tino says has only read it.
static bool IsOnSpeech(glm::vec2 pixel)
{
    const auto boxes = World::Current().FindAll<NarrativeDialogueBox>(false);
    return std::ranges::any_of(boxes, [&](const auto* box)
                               { return box->GetObject().template Need<Rect>().ScreenArea().Contains(pixel); });
}

void PNL_Darkenator::OnTappedBeside(glm::vec2 pixel)
{
    // A tap on speech isn't counted, because the increment comes second. The third other tap makes
    // 3 > 2 and ends the lesson.
    if (!IsOnSpeech(pixel) && ++tapsBeside > 2)
        EndLesson();
}

void PNL_Darkenator::OnNavBack()
{
    EndLesson();
}

bool PNL_Darkenator::IsAnyPointerVisible() const
{
    return std::ranges::any_of(pointers, [](const auto& pointer) { return pointer->IsVisible(); });
}

bool PNL_Darkenator::PointsInto(const Area& pixels) const
{
    return std::ranges::any_of(pointers, [&](const auto& pointer) { return pointer->PointsInto(pixels); });
}

bool PNL_Darkenator::IsPointerAboveCenterOfScreen() const
{
    // Only the first pointer is asked, and having none yet counts as above.
    return pointers.empty() || pointers.front()->IsInUpperHalf();
}

bool PNL_Darkenator::IsDark() const
{
    // This is true for a veil that merely blocks, too.
    return veil->IsCovering();
}

bool PNL_Darkenator::IsLit(const SceneObject& thing) const
{
    return veil->IsLit(thing);
}
