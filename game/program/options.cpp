/*
 * Turns the command line into ProgramOptions with the help of one table. Each entry has a name,
 * the value it takes, its line in the help and a function that reads the value into its field.
 * ReadOptions finds the entry for each argument and lets it read, and throws when that fails;
 * OptionsHelp prints the same entries, so a new option is a new entry and a field for it.
 */
#include "game/program/options.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"

#include <functional>
#include <vector>

struct Option
{
    std::string name;
    std::string value; // what it takes, for the help; empty for a switch
    std::string meaning;
    std::function<bool(ProgramOptions&, const std::string&)> read; // false: not such a value
};

// The text has to be a number to its very end: stod takes the 2 from "2x" and reports one
// character read of two, so it is refused. Text without a number makes stod throw, which is a
// refusal here as well. 0, negative numbers and NaN fail the comparison with 0, infinity the one
// with the upper limit.
static bool ReadPositive(double& number, const std::string& text)
{
    size_t read = 0;
    try
    {
        number = std::stod(text, &read);
    }
    catch (const std::exception&)
    {
        return false;
    }
    return read == text.size() && number > 0 && number < 1e9;
}

// %n stores how many characters were read, and isn't counted in the result of sscanf. "800x600"
// gives 2 numbers and 7 characters of 7; "800x600px" also stops after 7, but has 9, and is
// refused. The size is filled in before it is checked, so it means something only when this
// returns true.
static bool ReadSize(std::optional<glm::ivec2>& read, const std::string& text)
{
    glm::ivec2& size = read.emplace();
    int end = 0;
    return std::sscanf(text.c_str(), "%dx%d%n", &size.x, &size.y, &end) == 2 && end == int(text.size()) &&
           size.x >= 16 && size.y >= 16 && size.x <= 16384 && size.y <= 16384;
}

static bool ReadWhole(int& number, const std::string& text)
{
    double read = 0;
    // 3.5 is refused because it differs from int(3.5), which is 3; "1e3" passes as 1000. As
    // ReadPositive is asked first, 0 is no valid number here either.
    const bool isWhole = ReadPositive(read, text) && read == int(read);
    number = int(read);
    return isWhole;
}

static bool ReadLevel(std::optional<Severity>& level, const std::string& text)
{
    // The place in this list becomes the value of the Severity, so the order has to be that of the
    // enum: "warning" is at 1 and gives Severity(1). Only the player's text is lowered, so the
    // names here must be in small letters.
    const std::vector<std::string> names{"info", "warning", "error"};
    for (size_t i = 0; i < names.size(); ++i)
        if (names[i] == ToLower(text))
        {
            level = Severity(i);
            return true;
        }
    return false;
}

static bool ReadLanguage(std::optional<LocLanguages>& language, const std::string& text)
{
    // Goes through the enum's own table, as LanguageNames does for the help, so both know the same
    // languages. Capitals make no difference.
    for (const EnumTable::Member& known : EnumTableOf(LocLanguages()).Members())
        if (ToLower(known.name) == ToLower(text))
            language = LocLanguages(known.value);
    return language.has_value();
}

static std::string LanguageNames()
{
    return Join(EnumTableOf(LocLanguages()).Members(), ", ", std::mem_fn(&EnumTable::Member::name));
}

static const std::vector<Option>& AllOptions()
{
    // Made at the first call and kept, so each call returns the same list; ReadOptions needs that,
    // as it takes the begin and the end of its search from separate calls. A switch's function
    // returns the true that it assigns, so it can't fail. Those for folders, files and the profile
    // store the text and refuse an empty one.
    static const std::vector<Option> options{
        {"--headless", "", "without window and sound, on a clock of its own",
         [](ProgramOptions& o, const std::string&) { return o.headless = true; }},
        {"--data", "FOLDER", "where saved games and choices lie",
         [](ProgramOptions& o, const std::string& value) { return !(o.dataFolder = value).empty(); }},
        {"--outside", "FOLDER", "where accounts lie, also next time; two devices may share it",
         [](ProgramOptions& o, const std::string& value) { return !(o.outsideFolder = value).empty(); }},
        {"--run-seconds", "N", "quit after so much game time",
         [](ProgramOptions& o, const std::string& value) { return ReadPositive(o.runSeconds, value); }},
        {"--speed", "X", "let time pass X times as fast",
         [](ProgramOptions& o, const std::string& value) { return ReadPositive(o.speed, value); }},
        {"--screenshot", "FILE", "write a picture (PNG) of the last frame",
         [](ProgramOptions& o, const std::string& value) { return !(o.screenshot = value).empty(); }},
        {"--size", "WxH", "size of the window",
         [](ProgramOptions& o, const std::string& value) { return ReadSize(o.size, value); }},
        {"--language", "NAME", LanguageNames(),
         [](ProgramOptions& o, const std::string& value) { return ReadLanguage(o.language, value); }},
        {"--log", "LEVEL", "what is printed: info, warning or error",
         [](ProgramOptions& o, const std::string& value) { return ReadLevel(o.log, value); }},
        {"--scene", "FILE", "look at a scene file in place of the game",
         [](ProgramOptions& o, const std::string& value) { return !(o.scene = value).empty(); }},
        {"--bot", "PROFILE", "an automated player plays, in a folder of his own; usual is one",
         [](ProgramOptions& o, const std::string& value) { return !(o.bot.profile = value).empty(); }},
        {"--until-city", "N", "he stops there; else at the end of the last city",
         [](ProgramOptions& o, const std::string& value) { return ReadWhole(o.bot.untilCity, value); }},
        {"--seed", "N", "of his luck: the same number, the same run",
         [](ProgramOptions& o, const std::string& value) { return ReadWhole(o.bot.seed, value); }},
        {"--continue", "", "he goes on where he was",
         [](ProgramOptions& o, const std::string&) { return o.bot.goesOn = true; }},
        {"--tools", "", "for developers: the key D brings their tools; needs --data",
         [](ProgramOptions& o, const std::string&) { return o.tools = true; }},
        {"--help", "", "this list", [](ProgramOptions& o, const std::string&) { return o.help = true; }},
    };
    return options;
}

ProgramOptions ReadOptions(int count, const char* const* arguments)
{
    ProgramOptions options;
    for (int i = 1; i < count; ++i)
    {
        std::string name = arguments[i];
        auto isNamed = [&](const Option& option) { return option.name == name; };
        auto option = std::find_if(AllOptions().begin(), AllOptions().end(), isNamed);
        if (option == AllOptions().end())
            throw ArgumentError(Format("There is no option '{0}'\n\n{1}", name, OptionsHelp()));
        std::string value;
        if (!option->value.empty())
        {
            // Moves on to the value, so that the loop doesn't take it for an option. Whatever
            // comes next is the value, even if it begins with dashes.
            if (++i == count)
                throw ArgumentError(Format("{0} needs {1}", name, option->value));
            value = arguments[i];
        }
        // Switches get an empty value and never fail, so the message can count on a value to name.
        // For a language, the meaning is the list of names, and so the player sees what he can
        // choose.
        if (!option->read(options, value))
            throw ArgumentError(Format("'{0}' is no {1} for {2}: {3}", value, option->value, name, option->meaning));
    }
    return options;
}

std::string OptionsHelp()
{
    std::string text = "Dunmarrow\n\n";
    for (const Option& option : AllOptions())
    {
        std::string name = "  " + option.name + " " + option.value;
        // Pads the first column to 24 characters: "  --screenshot FILE" has 19 and gets 5 spaces.
        // It would also cut a longer one, so a new name and its value have to fit in, with a space
        // to spare.
        name.resize(24, ' ');
        text += name + option.meaning + "\n";
    }
    return text;
}
