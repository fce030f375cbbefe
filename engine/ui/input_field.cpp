/*
 * Edits one line of text, kept in UTF-16 units with two places in it: caret and anchor enclose the
 * selection, and are equal when there is none. What the player types, pastes, composes or deletes
 * goes through ReplaceSelection, which keeps to the length, refreshes the label and sends changed.
 * ShowText fills the label; ShowCaret moves the line and places the bars, and runs again in each
 * update while the field is active, so that the caret blinks.
 */
#include "engine/ui/input_field.h"

#include "engine/core/value_types.h"
#include "engine/device/clipboard.h"
#include "engine/loop/time.h"
#include "engine/ui/picture_index.h"

#include <algorithm>
#include <cmath>

DESCRIBE(InputField)
{
    c.Extends<Control>();
    FIELDS(kind, maxLength);
    c.Field("text", &InputField::startText);
    FIELDS(label, placeholder, caretBar, selectionBar);
    c.Field("activePicture", &InputField::activePicture, pictureName);
}

std::string InputField::Text() const
{
    return ToUtf8(text);
}

void InputField::SetText(std::string_view newText)
{
    // The same text sends no signal, so a listener that sets it again doesn't go round in circles.
    if (Text() == newText)
        return;
    SetTextSilently(newText);
    changed(Text());
}

void InputField::SetTextSilently(std::string_view newText)
{
    // Neither the kind nor maxLength is applied here; they hold for what the player enters.
    text = ToUtf16(newText);
    caret = anchor = int(text.size());
    ShowText();
}

void InputField::OnFieldsChanged()
{
    Control::OnFieldsChanged();
    // Taken once and emptied, so that a later change of other fields doesn't bring it back over
    // what the player wrote.
    if (!startText.empty())
        text = ToUtf16(std::exchange(startText, ""));
    ShowText();
}

bool InputField::Accepts(char16_t character) const
{
    const bool isDigit = character >= u'0' && character <= u'9';
    switch (kind)
    {
    case InputKind::WholeNumber:
        return isDigit || character == u'-';
    case InputKind::Number:
        return isDigit || character == u'-' || character == u'.';
    default:
        // Leaves out control characters, line breaks and tabs among them, so pasted lines become
        // one.
        return character >= u' ' && character != 127;
    }
}

std::u16string InputField::Accepted(std::string_view typed) const
{
    std::u16string characters = ToUtf16(typed);
    // Each unit is judged by itself: "1-2" passes as a WholeNumber, so the text needn't be a
    // number.
    std::erase_if(characters, [this](char16_t character) { return !Accepts(character); });
    return characters;
}

void InputField::ReplaceSelection(std::u16string with)
{
    const int from = std::min(caret, anchor), to = std::max(caret, anchor);
    // What is selected makes room: with a maxLength of 10, 8 units of text and 3 of them selected,
    // 10 - 8 + 3 = 5 may come in. Text set by code may be longer than allowed; the 0 keeps the
    // difference from turning into a huge unsigned size.
    if (maxLength > 0)
        with.resize(std::min<size_t>(with.size(), std::max(maxLength - int(text.size()) + to - from, 0)));
    if (!with.empty() && with.back() >= 0xD800 && with.back() < 0xDC00)
        with.pop_back(); // half a character that takes two units
    // An empty replacement is how a selection is deleted; only without a selection is there
    // nothing to do, and no signal.
    if (with.empty() && from == to)
        return;
    text.replace(from, to - from, with);
    caret = anchor = from + int(with.size());
    ShowText();
    changed(Text());
}

// The caret never stands within a character that takes two units: it goes on to the next place.
int InputField::CaretPlace(int at, int direction) const
{
    at = std::clamp(at, 0, int(text.size()));
    // Such a place has the second unit of a pair after it. With a pair at 1 and 2, going right
    // from 1 gives 2 and then 3; going left from 3 gives 2 and then 1.
    const bool isInside = at > 0 && at < int(text.size()) && text[at] >= 0xDC00 && text[at] < 0xE000;
    return isInside ? at + direction : at;
}

void InputField::MoveCaret(int to, bool selects)
{
    caret = CaretPlace(to, 1);
    if (!selects)
        anchor = caret;
    // The blinking starts anew, so the caret is lit while it moves.
    blinkStart = Time::Unscaled();
    ShowCaret();
}

void InputField::SelectAll()
{
    anchor = 0;
    MoveCaret(int(text.size()), true);
}

int InputField::CharacterAt(glm::vec2 pixel) const
{
    std::optional<glm::vec2> point = label ? label->GetRect().ScreenToLocal(pixel) : std::nullopt;
    int nearest = 0;
    // Goes up to and including the size, since the caret can also stand behind the last character.
    // Without a label or a point on it, the answer is 0.
    for (int i = 0; point && i <= int(text.size()); ++i)
        if (std::abs(label->Caret(i).x - point->x) < std::abs(label->Caret(nearest).x - point->x))
            nearest = i;
    return nearest;
}

void InputField::OnPress(const Touch& touch)
{
    Control::OnPress(touch);
    MoveCaret(CharacterAt(touch.position), touch.held.shift);
}

void InputField::OnDrag(const Touch& touch)
{
    MoveCaret(CharacterAt(touch.position), true);
}

// Unless a finger then puts the caret somewhere, he writes over what is there.
void InputField::OnSelected(bool selected)
{
    // Set before ShowText, which picks the state's picture and hides a new password by it. The
    // signal comes last, when the field already looks left.
    isActive = selected;
    if (selected)
        SelectAll();
    else
        anchor = caret;
    ShowText();
    if (!selected)
        ended(Text());
}

void InputField::OnText(std::string_view typed)
{
    if (std::u16string characters = Accepted(typed); !characters.empty())
        ReplaceSelection(characters);
}

void InputField::OnCompose(std::string_view typed)
{
    // ReplaceSelection leaves nothing selected, so the anchor is put back to where the composition
    // began. With the caret at 3, "ni" leaves 3 to 5 selected, and the next version replaces just
    // that.
    const int from = std::min(caret, anchor);
    ReplaceSelection(Accepted(typed));
    anchor = std::min(from, caret);
    ShowCaret();
}

void InputField::OnComposed()
{
    anchor = caret;
    ShowCaret();
}

// Not of a password, which nobody shall read elsewhere.
bool InputField::CopySelection() const
{
    if (caret == anchor || kind == InputKind::Password || kind == InputKind::NewPassword)
        return false;
    Clipboard::SetText(ToUtf8(text.substr(std::min(caret, anchor), std::abs(caret - anchor))));
    return true;
}

bool InputField::OnKey(std::string_view key, Modifiers held)
{
    const int direction = key == "Left" || key == "Backspace" ? -1 : 1;
    // The inner call steps over a pair in the direction of the key; MoveCaret by itself would push
    // a step to the left back to the right.
    if (key == "Left" || key == "Right")
        MoveCaret(CaretPlace(caret + direction, direction), held.shift);
    else if (key == "Home" || key == "End")
        MoveCaret(key == "Home" ? 0 : int(text.size()), held.shift);
    else if (key == "A" && held.ctrl)
        SelectAll();
    else if (key == "V" && held.ctrl)
        OnText(Clipboard::Text());
    else if ((key == "C" || key == "X") && held.ctrl)
    {
        // Cuts only what was copied, so nothing is lost when copying is refused.
        if (CopySelection() && key == "X")
            ReplaceSelection(u"");
    }
    else if (key == "Backspace" || key == "Delete")
    {
        // Without a selection, the neighbouring character is selected and then deleted. At either
        // end the place is clamped to the caret, and nothing happens.
        if (caret == anchor)
            anchor = CaretPlace(caret + direction, direction);
        ReplaceSelection(u"");
    }
    else if (key == "Return" || key == "Keypad Enter")
    {
        Pointer::Select(nullptr);
        return false; // it presses the form's main button
    }
    // Takes keys that it has no use for as well, so they do nothing else in the form; Tab is left
    // to move on.
    return key != "Tab";
}

const std::string& InputField::StatePicture() const
{
    return isActive ? activePicture : Control::StatePicture();
}

void InputField::ShowText()
{
    ShowState();
    if (placeholder)
        placeholder->GetObject().SetActive(text.empty());
    if (!label)
        return;
    // What the player types is shown as it is, and on one line, whatever the content set for the
    // label.
    if (label->markup || label->wrap)
    {
        label->markup = label->wrap = false;
        label->OnFieldsChanged();
    }
    const bool isHidden = kind == InputKind::Password || (kind == InputKind::NewPassword && !isActive);
    // One dot for each unit of text, so that a caret's index means the same place in the label.
    label->SetText(ToUtf8(isHidden ? std::u16string(text.size(), u'•') : text));
    ShowCaret();
}

void InputField::ShowCaret()
{
    if (!label || !IsRunning())
        return;
    // The line moves so that its caret is seen, once the field has its size.
    Rect& line = label->GetRect();
    const Rect* view = line.Parent();
    const float at = label->Caret(caret).x - line.LocalArea().low.x;
    const float room = view && view->Size().x > 4 ? view->Size().x - 4 : at;
    // With room for 100 and the caret at 130, an offset of 0 becomes -30, which brings the caret
    // to the right edge. When it then goes back to 10, -30 becomes -10, and it stands at the left
    // edge. In between, the line rests.
    float moved = std::clamp(line.Offset().x, -at, std::max(room - at, -at));
    // Never to the right of its own place, so a short text stays at the left.
    line.SetOffset({std::min(moved, 0.0f), line.Offset().y});

    auto show = [&](const Ref<Image>& bar, bool visible, float from, float width)
    {
        if (!bar)
            return;
        bar->GetObject().SetActive(visible);
        RectPlace place = bar->GetRect().Place();
        // Fixed to the left edge, so that the offset is simply the distance from the start of the
        // line.
        place.anchorMin.x = place.anchorMax.x = 0;
        place.pivot.x = 0;
        place.offset.x = from - line.LocalArea().low.x;
        place.size.x = width;
        bar->GetRect().SetPlace(place);
    };
    const float start = label->Caret(std::min(caret, anchor)).x, end = label->Caret(std::max(caret, anchor)).x;
    show(selectionBar, isActive && caret != anchor, std::min(start, end), std::abs(end - start));
    // Lit for the first 0.55 of each second since the caret last moved.
    const bool isLit = std::fmod(Time::Unscaled() - blinkStart, 1.0) < 0.55;
    show(caretBar, isActive && isLit, label->Caret(caret).x, 2);
}

void InputField::OnUpdate()
{
    if (isActive)
        ShowCaret();
}
