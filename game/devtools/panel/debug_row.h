#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/ui/control.h"

#include <optional>

class Label;

// What a row of the developers' panel asks for. Content gives one of these:
//     { "list": "Currencies" }               one of a list, which the tab fills
//     { "hint": "Amount", "text": "1000" }   something to write, and what stands there at first
//     { "tick": "With rewards", "on": true }
//     { "slider": 50 }                       0 to 100
struct DebugField
{
    static void Describe(Class<DebugField>& c);

    std::string list;
    std::string hint;
    std::string text;
    std::string tick;
    bool on = false;
    int slider = -1;
};

// One entry of a list. What it reads back as need not be what is seen.
struct DebugOption
{
    std::string value;
    std::string text; // empty: the value
    std::string picture;
};

// What stands in the fields of a row when its button is pressed: handed to the operation. Developers write anything.
struct DebugValues
{
    static void Describe(Class<DebugValues>& c);

    std::vector<std::string> fields;

    const std::string& Text(size_t field) const; // empty where there is no such field, or nothing to choose
    bool IsOn(size_t field) const { return Text(field) == "1"; }
    std::optional<double> Number(size_t field) const; // none for a word, or what has no end
    std::optional<int> Whole(size_t field) const;
    template <NamedEnum T>
    std::optional<T> Member(size_t field) const
    {
        return EnumFromText<T>(Text(field));
    }
};

// A name, up to three fields, and a button that names its operation. Without a button the operation is called whenever
// a field has changed: so a row with a tick is a switch.
//     "Give": { "use": "debug/row", "name": "Give money", "fields": [{ "list": "Currencies" }, { "text": "1000" }],
//               "button": "Give", "click": "UI_AddCurrency" }
class DebugRow : public Component
{
public:
    static void Describe(Class<DebugRow>& c);

    void SetName(const std::string& text); // for what it tells: a state, a speed
    DebugValues Values() const;
    void SetValue(size_t field, const std::string& value); // tells nobody
    void SetOn(size_t field, bool on) { SetValue(field, on ? "1" : "0"); }
    void SetOptions(size_t field, const std::vector<DebugOption>& options); // what was chosen stays so, if it is there
    const std::vector<DebugField>& Fields() const { return fields; }
    const std::vector<std::string>& Choices(size_t field) const { return choices[field]; } // none where it is no list

    void UI_PressRow();

protected:
    void OnCreate() override;

private:
    Control& MakeField(const DebugField& field);
    void OnFieldChanged();

    std::vector<DebugField> fields;
    BoundOperation click;
    Ref<Label> nameLabel;
    Ref<SceneObject> fieldsRoot;
    Ref<SceneObject> button;
    std::vector<Ref<Control>> controls;
    std::vector<std::vector<std::string>> choices; // what the entries of each list read back as
};
