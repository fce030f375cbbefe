/*
 * Builds a row of controls from its field descriptions and turns what they hold into text values.
 * OnCreate makes one control per field, and an index means the same field in fields, controls,
 * choices and DebugValues. A change or a press leads to UI_PressRow, which calls the bound
 * operation with the values as JSON and then refreshes the tab. SetValue and SetOptions write to
 * the controls silently, so they don't set off another press.
 */
#include "game/devtools/panel/debug_row.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "game/devtools/panel/debug_tab.h"

#include <cmath>

DESCRIBE(DebugField)
{
    FIELDS(list, hint, text, tick, on, slider);
}

DESCRIBE(DebugValues)
{
    FIELDS(fields);
}

DESCRIBE(DebugRow)
{
    c.Extends<Component>();
    FIELDS(fields, click, nameLabel, fieldsRoot, button);
    c.Operation("UI_PressRow", &DebugRow::UI_PressRow);
}

// Values

const std::string& DebugValues::Text(size_t field) const
{
    // Static because a reference to it is returned; a field past the end thus reads as empty text.
    static const std::string nothing;
    return field < fields.size() ? fields[field] : nothing;
}

std::optional<double> DebugValues::Number(size_t field) const
{
    double number = 0;
    // Infinity and NaN are refused even if they parse, so callers can compare and calculate with
    // the result.
    const bool isNumber = TryParseInvariantCulture::Double(Text(field), number) && std::isfinite(number);
    return isNumber ? std::optional(number) : std::nullopt;
}

std::optional<int> DebugValues::Whole(size_t field) const
{
    int number = 0;
    const bool isNumber = TryParseInvariantCulture::Int(Text(field), number);
    return isNumber ? std::optional(number) : std::nullopt;
}

// The row

void DebugRow::OnCreate()
{
    for (const DebugField& field : fields)
        controls.push_back(&MakeField(field));
    choices.resize(fields.size());
    const Label* caption = button->FindInChildren<Label>();
    // A button without a caption is hidden, and OnFieldChanged takes that as the sign to act at
    // once.
    button->SetActive(caption && !caption->Text().empty());
}

Control& DebugRow::MakeField(const DebugField& field)
{
    // The first match decides: a list makes a dropdown even if tick is set too, and a field with
    // no list, tick or slider becomes a text input.
    if (!field.list.empty())
    {
        auto& dropdown = Instantiate("debug/choice", fieldsRoot.Get()).Need<Dropdown>();
        dropdown.changed.Add(Callback<void(int)>([this](int) { OnFieldChanged(); }));
        return dropdown;
    }
    if (!field.tick.empty())
    {
        const Json::Members settings{{"label", field.tick}, {"on", field.on}};
        auto& toggle = *Instantiate("debug/tick", settings, fieldsRoot.Get()).FindInChildren<Toggle>();
        toggle.changed.Add(Callback<void(bool)>([this](bool) { OnFieldChanged(); }));
        return toggle;
    }
    // Zero is a valid slider value; a negative one means that the field is no slider.
    if (field.slider >= 0)
    {
        auto& slider =
            *Instantiate("debug/slider", {{"value", field.slider}}, fieldsRoot.Get()).FindInChildren<Slider>();
        slider.changed.Add(Callback<void(float)>([this](float) { OnFieldChanged(); }));
        return slider;
    }
    const Json::Members settings{{"text", field.text}, {"hint", field.hint}};
    auto& input = *Instantiate("debug/input", settings, fieldsRoot.Get()).FindInChildren<InputField>();
    input.ended.Add(Callback<void(const std::string&)>([this](const std::string&) { OnFieldChanged(); }));
    return input;
}

void DebugRow::OnFieldChanged()
{
    // With a button in view the row waits for the press, so several fields can be filled in first.
    if (!button->IsActive())
        UI_PressRow();
}

void DebugRow::UI_PressRow()
{
    // Looked up before the call, because the operation may destroy this row; afterwards just this
    // local reference is used.
    const Ref<DebugTab> tab(GetObject().FindInParents<DebugTab>());
    click.Call(*this, ToJson(Values()));
    if (tab) // it may have closed the panel, or the game
        tab->Refresh();
}

void DebugRow::SetName(const std::string& text)
{
    nameLabel->SetText(text);
}

DebugValues DebugRow::Values() const
{
    DebugValues values;
    for (size_t i = 0; i < controls.size(); ++i)
    {
        // A dropdown with nothing to offer gives empty text, because its N/A has no entry in
        // choices.
        std::string& value = values.fields.emplace_back();
        if (auto* dropdown = dynamic_cast<const Dropdown*>(controls[i].Get()))
            value = size_t(dropdown->Value()) < choices[i].size() ? choices[i][dropdown->Value()] : "";
        else if (auto* toggle = dynamic_cast<const Toggle*>(controls[i].Get()))
            value = toggle->IsOn() ? "1" : "0";
        else if (auto* slider = dynamic_cast<const Slider*>(controls[i].Get()))
            value = ToText(slider->Value());
        else
            value = dynamic_cast<const InputField&>(*controls[i]).Text();
    }
    return values;
}

void DebugRow::SetValue(size_t field, const std::string& value)
{
    // The index must be that of an existing field, or at throws.
    Control* control = controls.at(field).Get();
    if (auto* dropdown = dynamic_cast<Dropdown*>(control))
        dropdown->SetSilently(int(std::ranges::find(choices[field], value) - choices[field].begin()));
    else if (auto* toggle = dynamic_cast<Toggle*>(control))
        toggle->SetSilently(value == "1");
    else if (auto* slider = dynamic_cast<Slider*>(control))
        slider->SetSilently(float(DebugValues{{value}}.Number(0).value_or(0)));
    else
        dynamic_cast<InputField&>(*control).SetTextSilently(value);
}

void DebugRow::SetOptions(size_t field, const std::vector<DebugOption>& options)
{
    auto& dropdown = dynamic_cast<Dropdown&>(*controls.at(field));
    // Remembered by value, since its place may change: if the second entry comes first in the new
    // list, index 0 is selected. It must be read before choices is cleared.
    const std::string chosen = Values().Text(field);
    choices[field].clear();
    dropdown.options.clear();
    for (const DebugOption& option : options)
    {
        choices[field].push_back(option.value);
        dropdown.options.push_back({option.text.empty() ? option.value : option.text, option.picture});
    }
    if (options.empty())
        dropdown.options.push_back({"N/A"});
    const auto same = std::ranges::find(choices[field], chosen);
    // A value that is gone from the list falls back to the first entry.
    dropdown.SetSilently(same == choices[field].end() ? 0 : int(same - choices[field].begin()));
}
