#pragma once

#include <string>
#include <string_view>

// Texts that nobody but this user on this device may read, such as a password. They lie encrypted in the data folder,
// with a key that is drawn at first use.
namespace Secrets
{
std::string Get(std::string_view name); // empty where there is none, or none that this device can read
void Set(std::string_view name, std::string_view text);
void Forget(std::string_view name);

// Sets a key aside that can't be read, so that there can be secrets again. What it locked is lost.
void ReplaceLostKey();
} // namespace Secrets
