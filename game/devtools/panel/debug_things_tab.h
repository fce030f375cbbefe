/*
 * Declares two tabs of the developers' panel, one for perks and weapons and one for cases. Each
 * offers its lists through Options, and what is chosen from them comes back to its operations in
 * DebugValues, together with the numbers typed beside it.
 */
#pragma once

#include "game/devtools/panel/debug_tab.h"

// Perks and guns.
class DebugThingsTab : public DebugTab
{
public:
    static void Describe(Class<DebugThingsTab>& c);

    void UI_AddPerk(const DebugValues& values);
    void UI_SetPerkLevel(const DebugValues& values);
    void UI_AddWeapon(const DebugValues& values);
    void UI_SetWeaponLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};

// The cases in which things and people come.
class DebugCasesTab : public DebugTab
{
public:
    static void Describe(Class<DebugCasesTab>& c);

    void UI_SetBriefcaseLevel(const DebugValues& values);
    void UI_OpenBriefcase(const DebugValues& values);
    void UI_ClearSeenCases();
    void UI_UnlockAllCases();

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};
