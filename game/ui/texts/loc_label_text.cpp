/*
 * Prepares what a label draws. ResolveLabelText fetches the text and settles what to show when it
 * is missing, and whether it reads from right to left. ParseTextEffects replaces effect tags with
 * the markup for bold, italic and size, and records the characters each effect covers, using
 * FindPair to locate tags and CountCharacters to turn byte positions into character positions.
 */
#include "game/ui/texts/loc_label_text.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/ui/texts/loc_manager.h"

#include <algorithm>
#include <optional>

LocLabelText ResolveLabelText(const LocStruct& wanted, std::string_view labelName, bool developerBuild)
{
    LocLabelText result;
    // On failure the text holds the message that says what is missing; it is logged before the
    // English text can overwrite it.
    if (LocManager::TryGetTextViaLocHashID(wanted, result.text) != LocStatus::Success)
    {
        Log::Error(Format("'{0}' => {1}", labelName, result.text));
        result.isMessage = developerBuild;
        if (!developerBuild &&
            LocManager::TryGetTextViaLocHashID(wanted, LocLanguages::English, result.text) != LocStatus::Success)
            result.text.clear();
    }
    // A byte from 0x80 up belongs to a character outside ASCII. So "100" stays left to right even
    // in Arabic, as does a text without an id, such as one of plain words.
    result.rightToLeft = wanted.locId != LocID() && IsLanguageRightToLeft(LocManager::CurrentLanguage()) &&
                         std::ranges::any_of(result.text, [](char c) { return (unsigned char)c >= 0x80; });
    return result;
}

// How many laid-out characters stand before a place in the text.
static int CountCharacters(std::string_view text, size_t end)
{
    int count = 0;
    for (size_t i = 0; i < end && i < text.size(); ++i)
    {
        // A tag is skipped up to its first closing sign of either kind. Without one, the opening
        // sign counts as a character.
        size_t tagEnd = text[i] == '{' || text[i] == '<' ? text.find_first_of(">}", i) : text.npos;
        if (tagEnd != text.npos)
            i = tagEnd;
        else if ((text[i] & 0xC0) != 0x80) // one for all bytes of a letter
            ++count;
    }
    return count;
}

struct TagPair
{
    size_t open, close;
};

// The first outermost pair of tags.
static std::optional<TagPair> FindPair(const std::string& text, const std::string& openTag, const std::string& closeTag)
{
    // Only the search uses the folded copy. The positions found are applied to the original, so
    // folding must not change the number of bytes.
    std::string folded = ToLower(text);
    size_t open = 0;
    // Counts nested tags of the same effect: in "{a}x{a}y{/a}z{/a}" the first opening tag is
    // paired with the last closing one. The inner pair is left for the next call.
    int depth = 0;
    for (size_t i = folded.find('{'); i != std::string::npos; i = folded.find('{', i + 1))
    {
        if (folded.compare(i, openTag.size(), openTag) == 0)
        {
            if (depth == 0)
                open = i;
            ++depth;
        }
        else if (folded.compare(i, closeTag.size(), closeTag) == 0 && --depth == 0)
            return TagPair{open, i};
    }
    return {};
}

std::string ParseTextEffects(std::string text, std::span<const TextEffectTag> effects,
                             std::vector<TextEffectSpan>& spans, std::string_view labelName)
{
    spans.clear();
    for (size_t i = 0; i < effects.size(); ++i)
    {
        const TextEffectTag& effect = effects[i];
        std::string openTag = "{" + ToLower(effect.code) + "}", closeTag = "{/" + ToLower(effect.code) + "}";
        std::string prefix = std::string(effect.bold ? "<b>" : "") + (effect.italic ? "<i>" : "");
        std::string suffix = std::string(effect.bold ? "</b>" : "") + (effect.italic ? "</i>" : "");
        if (effect.size != 1)
        {
            prefix += Format("<size={0}%>", effect.size * 100);
            suffix += "</size>";
        }
        // Each round removes one pair from the text, until none is left for this effect.
        while (auto pair = FindPair(text, openTag, closeTag))
        {
            // The closing tag goes first, since replacing the opening one may shift everything
            // behind it.
            text.replace(pair->close, closeTag.size(), suffix);
            text.replace(pair->open, openTag.size(), prefix);
            // Where the words end after both replacements. For "{a}Hi{/a}" in bold, close is 5,
            // and 5 - 3 + 3 = 5 in "<b>Hi</b>"; the span runs from character 0 to 2. Tags of
            // effects still to come do not disturb the count, as markup is skipped.
            size_t end = pair->close - openTag.size() + prefix.size();
            spans.push_back({int(i), CountCharacters(text, pair->open), CountCharacters(text, end)});
        }
    }
    // Any brace left over leads here, be it an unknown code, a tag without its partner or an
    // unfilled "{0}".
    if (text.find('{') != std::string::npos)
        Log::Warning(Format("May not have successfully replaced all text tags in text: {0}, using {1} effects on {2}",
                            text, effects.size(), labelName));
    return text;
}
