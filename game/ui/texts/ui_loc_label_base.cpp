/*
 * Keeps what a label's text is made of and turns it into finished words on Refresh. The setters
 * build a whole LocStruct and go through Set, which looks the text up only when it would read
 * differently.
 */
#include "game/ui/texts/ui_loc_label_base.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scene_value_types.h"
#include "game/records/current_bundle_version.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(UILocLabelBase)
{
    c.Extends<Component>();
    // LocStruct is a private base, so its member pointers are converted here, where that base can
    // be reached.
    c.Field("text", static_cast<LocID UILocLabelBase::*>(&LocStruct::locId));
    c.Field("substitutes", static_cast<std::vector<LocSubstring> UILocLabelBase::*>(&LocStruct::locSubstrings));
    c.Field("highlights", static_cast<std::vector<glm::vec4> UILocLabelBase::*>(&LocStruct::highlightedTextColours));
}

void UILocLabelBase::Set(LocStruct text)
{
    // What reads the same now may read differently in another language.
    const bool readsTheSame = Reads(text);
    static_cast<LocStruct&>(*this) = std::move(text);
    // This comes before Refresh, which would otherwise return early for plain words without an id.
    wasSet = true;
    if (!readsTheSame)
        Refresh();
}

void UILocLabelBase::SetAssignedLocID(LocID id)
{
    // The new LocStruct has no plain words, so those set before are dropped.
    Set({id, locSubstrings, highlightedTextColours});
}

void UILocLabelBase::SetSubstituteStrings(std::vector<LocSubstring> substrings)
{
    Set({locId, std::move(substrings), highlightedTextColours});
}

void UILocLabelBase::SetHighlightedTextColours(std::vector<glm::vec4> colours)
{
    Set({locId, locSubstrings, std::move(colours)});
}

void UILocLabelBase::Refresh()
{
    ApplyFontOverride();
    if (!wasSet && locId == LocID())
        return; // others say what stands there
    LocLabelText text = ResolveLabelText(*this, GetObject().Path(), isDeveloperBuild);
    assignedText = text.text;
    SetTextContent(text);
}
