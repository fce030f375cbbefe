#pragma once

#include "engine/core/enum_names.h"

#include <string_view>

// The names head the columns of the tables, the numbers are stored on the device.
ENUM(LocLanguages, English, Arabic, Brazilian_Portuguese, Chinese_Simplified, Chinese_Traditional, French, German,
     Italian, Japanese, Korean, Russian, Spanish, Thai);
constexpr int LocLanguagesCount = MemberCountOf(LocLanguages());

bool IsLanguageRightToLeft(LocLanguages language);

// The game's language for a device's locale ("de_AT", "zh-Hant-TW"); of several ("ca:es:en") the first that the game
// speaks. English where it speaks none of them, and for a Chinese that names neither script nor country.
LocLanguages GetInstalledLanguage(std::string_view locales);

// Walks the languages in a circle: after the last comes the first, before the first the last.
LocLanguages LocLanguageFromNumber(int number);
