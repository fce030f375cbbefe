#pragma once

#include <deque>
#include <string>
#include <string_view>

// Writes the log into the folder "Logs" of the data folder, so that a player has something to send. Each start of the
// program has a file of its own; those of the last few starts are kept.
namespace LogFile
{
inline constexpr int keptFiles = 5;

void Open(std::string_view heading); // what can't be written is a warning: the game goes on without

// The last ones, marked as they are printed: "error: The vault is empty".
const std::deque<std::string>& LastLines();

// Somebody else who gets each error of the log; none for nobody.
void TellErrors(void (*listener)(std::string_view text));
} // namespace LogFile
