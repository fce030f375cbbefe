#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"

// A new password can be read while it is written, since nothing else would show a slip.
ENUM(InputKind, Text, Name, Email, Password, NewPassword, WholeNumber, Number);

// One line that the player writes. Its label stands in a Clip, and moves when the line is longer.
class InputField : public Control
{
public:
    static void Describe(Class<InputField>& c);
    InputField() { pressedScale = 1; }

    InputKind kind = InputKind::Text;
    int maxLength = 0; // in characters; 0 is without
    Ref<Label> label;
    Ref<Label> placeholder; // seen while there is no text
    Ref<Image> caretBar;    // both below the label
    Ref<Image> selectionBar;
    std::string activePicture;
    Signal<const std::string&> changed;
    Signal<const std::string&> ended; // the player is done with it

    std::string Text() const;
    void SetText(std::string_view newText);
    void SetTextSilently(std::string_view newText);

    void OnPress(const Touch& touch) override;
    bool CanDrag(glm::vec2) const override { return true; }
    void OnDrag(const Touch& touch) override;
    void OnSelected(bool selected) override;
    bool AcceptsText() const override { return true; }
    void OnText(std::string_view typed) override;
    void OnCompose(std::string_view typed) override; // it is marked like a selection
    void OnComposed() override;
    bool OnKey(std::string_view key, Modifiers held) override;
    void OnFieldsChanged() override;

protected:
    void OnUpdate() override;
    const std::string& StatePicture() const override;

private:
    bool Accepts(char16_t character) const;
    std::u16string Accepted(std::string_view typed) const;
    void ReplaceSelection(std::u16string with);
    bool CopySelection() const;
    void MoveCaret(int to, bool selects);
    void SelectAll();
    int CaretPlace(int at, int direction) const;
    int CharacterAt(glm::vec2 pixel) const;
    void ShowText();
    void ShowCaret();

    std::string startText; // as content sets it
    std::u16string text;
    int caret = 0;
    int anchor = 0; // where the selection began
    bool isActive = false;
    double blinkStart = 0;
};
