#pragma once

#include "engine/core/flags.h"
#include "game/tutorial/ui_darkenator_target.h"
#include "game/ui/panels/ui_panel.h"

ENUM(EDarkenatorType, Darkenate = 1, Point = 2, BlockRaycasts = 4);
FLAGS(EDarkenatorType);

// "Darkenator": the arrow of a lesson, and where it asks for it the darkness around what it points at. An arrow alone
// keeps nothing from being tapped.
class PNL_Darkenator : public UIPanel
{
public:
    static void Describe(Class<PNL_Darkenator>& c);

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
    bool IsDark() const;                        // and only what is lit can be tapped
    bool IsLit(const SceneObject& thing) const; // in the world

    Callback<void()> OnClick; // a target was tapped

private:
    static inline std::vector<Ref<UIDarkenatorTarget>> darkenatorTargets;
};
