#pragma once

#include "game/devtools/panel/debug_row.h"
#include "game/ui/panels/panel_id.h"

// A page of the developers' panel: rows, and the operations that their buttons name. To add one, write a template as
// content/templates/debug/money.json is, a class as DebugMoneyTab, and a line in
// content/templates/panels/Debug/City/Settings.json. An operation gets what stands in the row's fields:
//     void UI_AddCurrency(const DebugValues& values);
class DebugTab : public Component
{
public:
    static void Describe(Class<DebugTab>& c);

    // When it opens, after each of its operations, and when the player enters another place or gets a house: lists and
    // states are those of this moment.
    void Refresh();

protected:
    void OnUpdate() override;
    virtual std::vector<DebugOption> Options(const std::string& list) const; // of a list that a row names
    virtual void OnRefresh() {}                                              // for rows that tell a state

    SceneObject& Rows() const { return *GetObject().FindChild("View/Content"); }
    DebugRow& Row(const std::string& name) const; // by its key in content

    static void ShowInstead(PanelID panel);   // of this one, which would lie over half of it
    static bool IsAtHome();                   // in the city or in the house, and not on the way to another
    static std::vector<DebugOption> Family(); // by their instance ids, the rarest first

    template <NamedEnum T>
    static std::vector<DebugOption> NamesOf()
    {
        std::vector<DebugOption> names;
        for (const EnumTable::Member& member : EnumTableOf(T()).Members())
            names.push_back({member.name});
        return names;
    }

private:
    // Where the player is, and how many houses he has there
    struct Place
    {
        bool isAtHome = false, isInCity = false;
        int city = 0, houses = 0;
        bool operator==(const Place&) const = default;
    };
    static Place CurrentPlace();
    Place shownPlace;
};
