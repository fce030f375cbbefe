#pragma once

#include "engine/core/flags.h"
#include "game/tutorial/ui_darkenator_target.h"
#include "game/ui/panels/panel_animation.h"
#include "game/ui/panels/ui_panel.h"

class BaseState;
class DarkenatorVeil;
class UI_DarkenatorPointer;

ENUM(EDarkenatorType, Darkenate = 1, Point = 2, BlockRaycasts = 4);
FLAGS(EDarkenatorType);

// "Darkenator": the arrows of a lesson, and where it asks for it the darkness around what they point at. An arrow alone
// keeps nothing from being tapped.
//
// A lesson whose target is lost or hidden for 5 seconds ends: "CancelAllFtueEvent". So does one that the player taps
// beside three times in the dark, and one over which another begins before Disable.
class PNL_Darkenator : public UIPanel, public IPanelAnimationHandler
{
public:
    static void Describe(Class<PNL_Darkenator>& c);
    static PNL_Darkenator& Get();

    // What the next EnableMultiple is about: a lesson names its target, or whoever was asked hands it over.
    static void SetDarkenatorTargets(const std::vector<SceneObject*>& targets, EPointerPosition side);
    static void SetDarkenatorTargets(std::vector<Ref<UIDarkenatorTarget>> targets);
    static const std::vector<Ref<UIDarkenatorTarget>>& DarkenatorTargets() { return darkenatorTargets; }

    Task<> Enable(Ref<UIDarkenatorTarget> target, EDarkenatorType type);
    Task<bool> EnableMultiple(EDarkenatorType type); // false, and nothing is shown, when there is no target
    void EnableFullscreenBlocker();                  // nothing can be tapped until Disable
    void Disable();
    void HideAll(); // its content; it stays open

    bool HasButton() const; // one of the targets is a control
    bool IsPointerAboveCenterOfScreen() const;
    bool IsAnyPointerVisible() const;
    bool PointsInto(const Area& pixels) const;  // an arrow or its target lies there
    bool IsDark() const;                        // and only what is lit can be tapped
    bool IsLit(const SceneObject& thing) const; // in the world

    Callback<void()> OnClick; // a target was tapped

    Task<> TurnOn() override { return {}; }
    Task<> TurnOff() override; // it gets light again

protected:
    void OnInit() override;
    void OnTurnOff() override { PutAway(); }
    void OnNavBack() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowTargets(const std::vector<Ref<UIDarkenatorTarget>>& targets, EDarkenatorType type);
    void Lock(bool locked);
    void PutAway();
    void Follow();
    void OnTargetTapped();
    void OnTappedBeside(glm::vec2 pixel);
    void OnPlaceChanged(BaseState&) { Disable(); }
    void EndLesson();
    UI_DarkenatorPointer& FreePointer();

    static inline std::vector<Ref<UIDarkenatorTarget>> darkenatorTargets;

    Ref<UI_DarkenatorPointer> pointerSource;
    Ref<DarkenatorVeil> veil;

    std::vector<Ref<UI_DarkenatorPointer>> pointers; // those in use are switched on
    int tapsBeside = 0;
};
