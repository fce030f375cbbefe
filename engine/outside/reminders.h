#pragma once

#include <string>
#include <vector>

// Reminders for a player who looks elsewhere: notifications of the desktop, planned ahead. On a desktop that shows
// none, nobody is reminded.
namespace Reminders
{
struct Reminder
{
    std::string id;
    std::string title;
    std::string text;
    double seconds = 0; // until it is due
};
inline std::string icon; // the file of a picture that all of them show
void Plan(Reminder reminder);
const std::vector<Reminder>& Planned();
void Clear(); // the planned ones, and those that the desktop still shows

// For the program, in each frame: shows what is due while the player looks elsewhere. True when he has tapped one.
bool Update();
std::string TakeTapped(); // its id, once; empty when there is none

void Close(); // at the end of the program, so that nothing of it stays behind
} // namespace Reminders
