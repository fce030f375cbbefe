#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

std::string_view Intern(const std::string& text); // the same characters for good, kept once for all equal texts

// A name that designers give. A blank one is none, and prints as "<None>". Literals stay where they are and other
// texts are kept for good, so that a name is cheap to hand on.
template <class Kind>
class PanelName
{
public:
    constexpr PanelName() = default;
    consteval PanelName(const char* literal) : text(literal) {}
    explicit PanelName(const std::string& name) : text(Intern(name)) {}

    bool IsNone() const { return text.find_first_not_of(" \t\r\n") == std::string_view::npos; }
    friend std::string ToText(PanelName name) { return name.IsNone() ? "<None>" : std::string(name.text); }
    friend bool operator==(PanelName a, PanelName b) { return a.text == b.text || (a.IsNone() && b.IsNone()); }

private:
    std::string_view text;
};

using PanelID = PanelName<class UIPanel>;      // names one panel: "HUD", "City/Settings"
using PanelTag = PanelName<class UIPanelTags>; // groups panels, so that they are shown and hidden together

// Panels that are open at the same time.
class PanelSet
{
public:
    PanelSet() = default;
    PanelSet(std::initializer_list<PanelID> panels) : ids(panels) {}

    bool Contains(PanelID id) const { return std::ranges::find(ids, id) != ids.end(); }
    void Add(PanelID id)
    {
        if (!Contains(id))
            ids.push_back(id);
    }
    void Remove(PanelID id) { std::erase(ids, id); }

    auto begin() const { return ids.begin(); }
    auto end() const { return ids.end(); }
    size_t size() const { return ids.size(); }

private:
    std::vector<PanelID> ids; // in the order in which they were opened
};

class UIPanelTags
{
public:
    static constexpr PanelTag DebugMenu = "DebugMenu";
    static constexpr PanelTag HUD = "HUD";
    static constexpr PanelTag CityOverview_HUD = "CityOverview_HUD";
    static constexpr PanelTag CityOverview_Building = "CityOverview_Building";
    static constexpr PanelTag CityOverview_Block = "CityOverview_Block";
};
