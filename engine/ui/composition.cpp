/*
 * Holds the text that an input method is composing and, for half a second after the player has
 * left it, recognises its late arrival.
 */
#include "engine/ui/composition.h"

#include "engine/loop/time.h"

#include <utility>

bool Composition::Change(std::string_view newText)
{
    if (text.empty() && newText.empty())
        return false;
    text = newText;
    left.clear();
    return true;
}

bool Composition::Finish(std::string_view typed)
{
    constexpr double latest = 0.5;
    // With "abc" left, "ab" matches its front and leaves "c" for the next piece.
    const bool isLeft = left.starts_with(typed) && Time::Unscaled() - leftAt < latest;
    if (isLeft)
        left.erase(0, typed.size()); // a long one comes in pieces
    else
        text.clear();
    return !isLeft;
}

bool Composition::Leave()
{
    if (text.empty())
        return false;
    left = std::exchange(text, "");
    leftAt = Time::Unscaled();
    isJustLeft = true;
    return true;
}

bool Composition::TakeLeft()
{
    // The flag falls whatever the answer.
    return std::exchange(isJustLeft, false) && !left.empty();
}
