/*
 * Maps locale names and stored numbers to the languages of the game. GetInstalledLanguage tries
 * the device's locales in turn through Find, which leaves Chinese to ChineseOf because its
 * language code alone does not tell the script. LocLanguageFromNumber accepts any number, and so
 * serves both stepping through languages and reading a stored choice.
 */
#include "game/ui/texts/loc_languages.h"

#include "engine/core/text.h"

#include <optional>
#include <string>

bool IsLanguageRightToLeft(LocLanguages language)
{
    return language == LocLanguages::Arabic;
}

static LocLanguages ChineseOf(const std::string& locale)
{
    // Expects the form that Find makes: lower case, with underscores.
    auto names = [&](std::string_view part) { return locale.find(part) != std::string::npos; };
    // The script is asked before the country, so "zh_hans_hk" is Simplified although Hong Kong
    // alone would mean Traditional.
    if (names("hant"))
        return LocLanguages::Chinese_Traditional;
    if (names("hans"))
        return LocLanguages::Chinese_Simplified;
    if (names("_tw") || names("_hk") || names("_mo"))
        return LocLanguages::Chinese_Traditional;
    if (names("_cn") || names("_sg"))
        return LocLanguages::Chinese_Simplified;
    return LocLanguages::English;
}

static std::optional<LocLanguages> Find(std::string_view locale)
{
    static constexpr std::pair<std::string_view, LocLanguages> codes[] = {
        {"en", LocLanguages::English},  {"ar", LocLanguages::Arabic}, {"pt", LocLanguages::Brazilian_Portuguese},
        {"fr", LocLanguages::French},   {"de", LocLanguages::German}, {"it", LocLanguages::Italian},
        {"ja", LocLanguages::Japanese}, {"ko", LocLanguages::Korean}, {"ru", LocLanguages::Russian},
        {"es", LocLanguages::Spanish},  {"th", LocLanguages::Thai},
    };

    std::string name = ToLower(locale);
    for (char& c : name)
        if (c == '-')
            c = '_';
    // Cuts off country, encoding and variant: "de_at.utf-8" becomes "de". Hyphens must be
    // underscores by now, or "de-at" would stay whole and match nothing.
    std::string_view code = std::string_view(name).substr(0, name.find_first_of("_.@"));
    if (code == "zh")
        return ChineseOf(name);
    for (auto [known, language] : codes)
        if (known == code)
            return language;
    // Empty rather than English, so that the caller goes on to the next locale.
    return {};
}

LocLanguages GetInstalledLanguage(std::string_view locales)
{
    for (std::string_view locale : Split(locales, ':'))
        if (const auto language = Find(locale))
            return *language;
    return LocLanguages::English;
}

LocLanguages LocLanguageFromNumber(int number)
{
    // Not a true modulo: -1 and -5 both give the last language, and 13 or 40 both give the first
    // of the 13.
    if (number < 0)
        return LocLanguages(LocLanguagesCount - 1);
    return LocLanguages(number < LocLanguagesCount ? number : 0);
}
