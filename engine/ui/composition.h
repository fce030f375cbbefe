#pragma once

#include <string>
#include <string_view>

// What an input method is still working at, as it does for Korean, Chinese and Japanese. The field shows it already,
// and keeps it when the player goes on. Some methods send it only then, when he may have selected another field.
class Composition
{
public:
    bool Change(std::string_view newText); // false: there is none, and was none
    bool Finish(std::string_view typed);   // false: he has left this in a field
    bool Leave();                          // false: there is none
    bool TakeLeft();                       // once after he has left one that the method still works at

private:
    std::string text;
    std::string left; // and not sent since then
    double leftAt = 0;
    bool isJustLeft = false;
};
