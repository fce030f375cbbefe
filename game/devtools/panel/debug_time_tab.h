/*
 * Declares the tab that halves or doubles the game's speed, skips time and sets the login reward;
 * a refresh rewrites the speed it shows.
 */
#pragma once

#include "game/devtools/panel/debug_tab.h"

class DebugTimeTab : public DebugTab
{
public:
    static void Describe(Class<DebugTimeTab>& c);

    void UI_DecreaseTime() { ChangeSpeed(0.5f); }
    void UI_IncreaseTime() { ChangeSpeed(2); }
    void UI_SkipTime(const DebugValues& values);
    void UI_SetLoginReward(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    static void ChangeSpeed(float factor);
};
