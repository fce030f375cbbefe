#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"

#include <array>

class Label;

// Measures what the game costs, for reports and for developers, who can read it over the game.
class DebugStatsService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<DebugStatsService>& c);

    static inline bool ShowStats = false;

    void InitEssentials() override {}
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    void MeasureFrame();
    static void MeasureMemory();
    void ShowText();
    std::string Text() const;

    std::array<float, 15> pictures{}; // seconds that each took; those that are still to come count as 0
    size_t next = 0;
    double averageFrame = 0; // seconds
    double memoryDue = 0;    // in real time since the start
    Ref<Label> statsText;
};
