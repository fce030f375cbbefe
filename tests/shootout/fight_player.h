#pragma once

#include "engine/ui/button.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/shootout_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <gtest/gtest.h>

// Somebody who fights by the buttons, and whose shots always hit. The test below is a GameTest.
template <class Test>
class FightPlayer : public Test
{
protected:
    static UIPanel& Panel(PanelID id) { return Service::Get<DunmarrowUIPanelService>().GetPanel(id); }
    void Press(PanelID panel, std::string_view path)
    {
        SceneObject* button = Panel(panel).GetObject().FindChild(path);
        ASSERT_TRUE(button && button->IsActive()) << path;
        this->TapControl(*button);
    }
    void WaitFor(const std::string& state)
    {
        this->RunUntil([&] { return this->StatePath() == "ShootOut." + state; });
    }
    // From the choice of a team into the fight.
    void SendStrongest(PanelID choice)
    {
        this->Press(choice, "Window/Buttons/Strongest");
        this->Press(choice, "Window/Buttons/Fight");
        WaitFor("Gameplay_Main");
    }
    static void KnockOut(ShootoutTeam team)
    {
        for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(team))
            Service::Get<DamageService>().DoDamageDirect(1e9, *fighter);
    }
};
