#pragma once

#include <string>

// What the player has to know of his saves. He reads it once he is free.
namespace SaveMessages
{
void Forget(); // of an earlier start
void ExpectReader();

// Once: he can play on, and each save tries again.
void TellThatDiskFailed(const std::string& reason);
void NoteThatDiskWorks(); // the next failure is news

// The text names the file, which lies on this device. The message waits in the profile until he has read it.
void TellOfFile(const char* title, const char* body, const std::string& path);
void TellOfUnreadSave(); // a new game begins, though he has played here before
} // namespace SaveMessages
