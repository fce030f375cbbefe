#pragma once

struct SDL_Window;

// What SDL leaves out where the desktop is an X server. Elsewhere nothing happens.
namespace X11
{
void OnServerLost(void (*end)());  // in whose place Xlib would end the program at once
void Activate(SDL_Window* window); // as a task bar does it: desktops refuse a program that hasn't been used last
} // namespace X11
