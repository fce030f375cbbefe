#pragma once

#include "engine/scene/component.h"

// Stands in the first scene: makes the framework object, then goes.
class GameFrameworkLoader : public Component
{
public:
    static void Describe(Class<GameFrameworkLoader>& c);

protected:
    void OnStart() override;

private:
    Task<> Load();

    std::string gameFrameworkTemplate = "framework/framework";
};
