#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/ui/texts/loc_label_text.h"

// Shows a text in the player's language, and follows when he chooses another. Whoever has times, names or sums to show
// hands over what they are made of:
//     timeText->Set(DurationText(90));
//     gainText->Set(LocSubstring("+[0]", {DurationText(90)}));
class UILocLabelBase : public Component, private LocStruct
{
public:
    static void Describe(Class<UILocLabelBase>& c);

    // Nothing happens when it would read the same.
    void Set(LocStruct text);
    bool Reads(const LocStruct& text) const { return wasSet && text == *this; }
    void SetTextDirectly(std::string words) { Set(LocSubstring(words)); } // the same in every language

    // Parts of the text
    LocID AssignedLocID() const { return locId; }
    void SetAssignedLocID(LocID id);
    void SetSubstituteStrings(std::vector<LocSubstring> substrings);
    void SetHighlightedTextColours(std::vector<glm::vec4> colours);

    const std::string& AssignedText() const { return assignedText; } // as it was looked up

    void Refresh(); // looks the text up again

protected:
    void OnEnable() override { Refresh(); }
    virtual void ApplyFontOverride() {} // the language may have another
    virtual void SetTextContent(const LocLabelText& text) = 0;

private:
    std::string assignedText;
    bool wasSet = false;
};
