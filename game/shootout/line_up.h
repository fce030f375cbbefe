#pragma once

#include "game/records/capo.h"

struct ShootoutInfo;

// Whom the player sends into a fight, in the order in which he chose them. The save holds one such team for blocks, and
// one for debts; a login may replace it at any time, so nothing is kept here.
class LineUp
{
public:
    using Team = std::vector<std::shared_ptr<Capo>>;
    explicit LineUp(const ShootoutInfo& fight);

    Team People() const;
    bool Has(const Capo& capo) const;
    bool IsFull() const;

    void Toggle(const Capo& capo); // whoever chooses him has asked whether there is a place for him
    void Clear();
    void FillWithStrongest(); // who have a gun; in place of those who can't fight, too

    // The last team, and the strongest in places that it leaves free. Who has sent everybody home, or collects his
    // first debt, chooses himself.
    void CallLastTeam();

private:
    std::vector<int>& Ids() const;

    bool isForDebt;
    int places;
};
