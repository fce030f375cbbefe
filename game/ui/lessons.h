#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"
#include "game/ui/panels/panel_id.h"

#include <vector>

class SceneObject;

// On which side of a thing the arrow stands that points at it.
ENUM(EPointerPosition, Left, Right, Top, Bottom);

// What the rooms below ask the tutorial, and what they show it. As long as nobody teaches, nothing is forbidden.
class ILessons : public ActiveInterface<ILessons>
{
public:
    // While the screen is dark, only what is lit can be tapped.
    virtual bool IsTapAllowed(const SceneObject& /*inWorld*/) const { return true; }

    // A lesson asks by a text event what to tap next, such as "ftue_worker". Whoever lies on top answers with it.
    virtual void PointAt(std::vector<SceneObject*> /*next*/, EPointerPosition /*side*/) {}

    // The player has seen an arrow of the lesson that asks: this one comes back.
    virtual bool HasPointed() const { return false; }

    // Lights one thing in the dark, until somebody puts it out.
    virtual void Light(SceneObject& /*thing*/) {}
    virtual void PutOut() {}

    // An arrow and its line lock nothing: whoever has only these before him is free. But visitors wait a little.
    virtual bool IsArrow(PanelID /*open*/) const { return false; }
    virtual bool KeepsVisitorsWaiting() const { return false; }

    static bool AllowsTap(const SceneObject& inWorld) { return !Active || Active->IsTapAllowed(inWorld); }
    static void Answer(SceneObject* next,
                       EPointerPosition side = EPointerPosition::Top); // only of an uppermost screen; null: nothing
};
