#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"

ENUM(InputKind, Text, Name, Email, Password, WholeNumber, Number);

// One line of text that the player writes.
class InputField : public Control
{
public:
    static void Describe(Class<InputField>& c);

    Ref<Label> label;
    Ref<Label> placeholder; // seen while there is no text
    InputKind kind = InputKind::Text;
    int maxLength = 0; // in characters; 0 is without
    std::string activePicture;
    BoundOperation submit; // Return was pressed
    Signal<const std::string&> changed;
    Signal<const std::string&> ended; // no longer written into

    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    void SetTextSilently(std::string newText);

    void OnPress(const Touch& touch) override;
    bool TakesDrag(glm::vec2) const override { return true; }
    void OnDrag(const Touch& touch) override;
    bool TakesText() const override { return true; }
    void OnText(std::string_view typed) override;
    void OnKey(std::string_view key) override;
    void OnSelected(bool selected) override;
    void OnFieldsChanged() override;

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Replace(std::string_view with);
    void MoveCaret(int to, bool selecting);
    int CharacterAt(glm::vec2 pixel) const;
    void ShowText();
    void ShowCaret();

    std::string text;
    int caret = 0;  // in characters
    int anchor = 0; // the other end of the selection
    bool isActive = false;
    double shownSince = 0;
    Ref<Image> caretBar;
    Ref<Image> selectionBar;
};
