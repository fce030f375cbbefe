/*
 * Declares the tab that adds people, cards and tokens and sets levels and city skills; Options
 * supplies the lists for its dropdowns, and input arrives as the values of a row.
 */
#pragma once

#include "game/devtools/panel/debug_tab.h"

// The family: who belongs to it, and how strong he is.
class DebugPeopleTab : public DebugTab
{
public:
    static void Describe(Class<DebugPeopleTab>& c);

    void UI_AddCapo(const DebugValues& values);
    void UI_AddCapoCard(const DebugValues& values);
    void UI_AddCapoToken(const DebugValues& values);
    void UI_SetCapoLevel(const DebugValues& values);
    void UI_UnlockAllItemsButtonClick(const DebugValues& values);
    void UI_RemoveAllOwnedItems();
    void UI_AssignPassiveCitySkillToCapo(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};
