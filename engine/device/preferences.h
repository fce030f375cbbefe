#pragma once

#include <string>
#include <string_view>

// Small choices that belong to this device, kept by key in the data folder. A value of another kind reads as missing.
namespace Preferences
{
int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = "");

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);

// For what an account hangs on: this value also stands in a second file, and comes from there when the preferences are
// damaged or gone. Both are written at once if it is new.
void KeepTwice(std::string_view key);

// Writes what has changed, beside the frames. A failure is logged, and the next flush tries again.
void Flush();
bool FinishWriting(); // the same, and waits for the disk; false when something couldn't be written

// Forgets what was not flushed; the file is read again at the next use.
void Reload();
} // namespace Preferences
