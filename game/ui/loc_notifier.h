#pragma once

#include "engine/scene/component.h"

// Lets buttons change the language, and keeps the choice.
class LocNotifier : public Component
{
public:
    static void Describe(Class<LocNotifier>& c);

    void ChangeToNextLanguage();
    void ChangeToPreviousLanguage();
    void ChangeLanguage(int language); // after the last comes the first
};
