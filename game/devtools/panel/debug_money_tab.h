/*
 * Declares the tab that pays and takes currencies and boosts income, with Options supplying the
 * currencies to choose from.
 */
#pragma once

#include "game/devtools/panel/debug_tab.h"

class DebugMoneyTab : public DebugTab
{
public:
    static void Describe(Class<DebugMoneyTab>& c);

    void UI_AddCurrency(const DebugValues& values);
    void UI_RemoveCurrency(const DebugValues& values);
    void UI_RunDoubleIncome();

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};
