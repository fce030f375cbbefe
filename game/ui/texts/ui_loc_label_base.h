#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/ui/texts/loc_label_text.h"

ENUM(TextUsageTypes, IsUsingLocString, WasSetDirectly);

// Shows a text of the tables in the player's language, and follows when he chooses another; or words that are the same
// in every language.
class UILocLabelBase : public Component, private LocStruct
{
public:
    static void Describe(Class<UILocLabelBase>& c);

    // Nothing happens when it would read the same.
    void Set(LocStruct text);
    void SetTextDirectly(std::string words);

    // Parts of the text
    LocID AssignedLocID() const { return locId; }
    void SetAssignedLocID(LocID id);
    void SetSubstituteStrings(std::vector<LocSubstring> substrings);
    void SetHighlightedTextColours(std::vector<glm::vec4> colours);

    TextUsageTypes TextUsageType() const { return usage; }
    const std::string& AssignedText() const { return assignedText; } // as it was looked up, or set

    void Refresh(); // looks the text up again

protected:
    void OnEnable() override { Refresh(); }
    virtual void ApplyFontOverride() {} // the language may have another
    virtual void SetTextContent(const LocLabelText& text) = 0;

private:
    std::string assignedText;
    TextUsageTypes usage = TextUsageTypes::IsUsingLocString;
    bool wasSet = false;
};
