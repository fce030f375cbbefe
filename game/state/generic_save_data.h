#pragma once

#include <string>

// Values by key in the live save model, for stories and events that need no field of their own. Setting one does not
// save.
namespace GenericSaveData
{
int GetInt(const std::string& key, int defaultVal);
void SetInt(const std::string& key, int value);
bool GetBool(const std::string& key, bool defaultVal);
void SetBool(const std::string& key, bool value);
std::string GetString(const std::string& key, const std::string& defaultVal);
void SetString(const std::string& key, const std::string& value);
} // namespace GenericSaveData
