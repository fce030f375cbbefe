#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Font;
template <class T>
class Class;

// Font files of one script, by file name. A weight or slant without a file of its own takes the nearest one there is.
struct FontFiles
{
    std::string regular;
    std::string bold;
    std::string italic;
    std::string boldItalic;
    float scale = 1; // letters beside those of the font's first files: size,
    float rise = 0;  // and height above the line, in ems

    static void Describe(Class<FontFiles>& c);
};

// A font as content names it: files in the order in which they are asked for a character.
struct FontDescription
{
    std::string name;
    std::string language; // "ja", "zh-Hant": Chinese characters look different from language to language
    std::vector<FontFiles> files;
    float ascent = 0; // room of a line above and below its letters, in ems; 0 and 0 take the first file's own
    float descent = 0;

    static void Describe(Class<FontDescription>& c);
};

// The fonts of the program. "text" and "heading" are there from the start. Main thread only.
namespace Fonts
{
// Makes a font known, or describes it anew for those who load it from now on. Opens no file.
void Define(const FontDescription& description);

// Opens a font, or shares it when it is open. It closes when its last owner lets go of it.
// An unknown name or a missing first file is an Error that names it.
std::shared_ptr<const Font> Load(std::string_view name);
} // namespace Fonts
