#pragma once

#include <functional>
#include <map>
#include <vector>

class Actor_Shootout;
class ShootoutScene;

// Somebody who plays a fight: he sees, thinks and taps, one thing after the other. Asked once a frame.
class FightHand
{
public:
    struct Skill
    {
        bool firesPerks = true;
        bool ducks = true; // whoever is wounded and aimed at
    };
    explicit FightHand(Skill skill) : skill(skill) {}

    void operator()(ShootoutScene& scene);

    // How he does it; without these it happens by itself.
    std::function<void(Actor_Shootout& fighter)> firePerk;
    std::function<void(Actor_Shootout& fighter)> tap;

private:
    bool HasSeen(const void* what, bool isSo);
    bool IsAimedAt(const Actor_Shootout& fighter) const;
    Actor_Shootout* WhoShouldDuck(const std::vector<Actor_Shootout*>& ours) const;
    void Select(ShootoutScene& scene, Actor_Shootout& fighter) const;

    Skill skill;
    std::vector<Actor_Shootout*> rivals; // who stand
    std::map<const void*, double> seenSince;
    double lastTap = 0;
};
