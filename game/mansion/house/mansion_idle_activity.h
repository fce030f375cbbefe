#pragma once

#include "engine/scene/scene_object.h"

class Capo;

// A place where somebody has something to do.
//     "MansionIdleActivity": { "parameterName": "PlaysCards" }
class MansionIdleActivity : public Component
{
public:
    static void Describe(Class<MansionIdleActivity>& c);

    float GetDuration() const; // seconds that he stays

    bool isHiredActivity = true; // else it is for those who wait to be hired
    bool canFidget = false;
    std::string parameterName; // of his animation; he holds what belongs to it
    float minActivityDuration = 15;
    float maxActivityDuration = 60;

    Ref<MansionIdleActivity> partner; // whoever is there doesn't want to be alone

    const Capo* currentCapo = nullptr; // who has it, or is on his way there
};
