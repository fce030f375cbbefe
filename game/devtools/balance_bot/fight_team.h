#pragma once

#include "engine/loop/task.h"
#include "game/records/capo.h"
#include "game/ui/panels/panel_id.h"

#include <memory>
#include <vector>

struct ShootoutInfo;

using TeamList = std::vector<std::shared_ptr<Capo>>;

// Those whom the automated player may fight, and what his own people are worth against them.
class Rivals
{
public:
    Rivals() = default;
    explicit Rivals(const ShootoutInfo& fight);

    TeamList BestTeam() const;                       // as many as may go
    double PowerAgainst(const TeamList& team) const; // some classes hit others harder

    double power = 0; // as the choice of a team shows it

private:
    double AdvantageOf(Capo::Stats ours) const;

    std::vector<Capo::Stats> classes;
    int places = 0;
};

// In the choice of a team: nobody but these.
Task<> ChooseTeam(PanelID chooser, TeamList team);
