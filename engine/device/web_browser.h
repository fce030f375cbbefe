#pragma once

#include <functional>
#include <string>

// The player's browser. It opens pages of the web and nothing else: addresses may come from downloaded tables.
namespace WebBrowser
{
bool Open(const std::string& address); // false, with an error in the log, when it can't be opened

// For tests, and for runs that nobody watches: takes the addresses instead. None gives them back to the browser.
void SetOpener(std::function<void(const std::string& address)> opener);
} // namespace WebBrowser
