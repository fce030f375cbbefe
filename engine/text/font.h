#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class FontFile;
template <class T>
class Class;

// The files of some scripts, by file name. A weight or slant without a file of its own takes the nearest one there is.
struct FontFiles
{
    std::string regular;
    std::string bold;
    std::string italic;
    std::string boldItalic;
    float scale = 1;         // fits the letters to those of the font's first files: their size,
    float baselineShift = 0; // and their height above the line, in ems

    static void Describe(Class<FontFiles>& c);
};

// A font as content names it.
struct FontDescription
{
    std::string name;
    std::vector<FontFiles> files; // the first that have a character show it
    float ascent = 0;             // room of a line above and below, in ems; 0 and 0 take the first file's own
    float descent = 0;

    static void Describe(Class<FontDescription>& c);
};

// An open font.
class Font
{
public:
    struct Face
    {
        std::shared_ptr<const FontFile> file;
        float scale;
        float baselineShift;
    };

    Font(const FontDescription& description, std::string_view language);

    // Spaces and marks stay with the face of the character before them.
    const Face& FaceFor(char32_t character, bool bold, bool italic, const Face* previous) const;

    const std::string name;
    const std::string language;
    float ascent;
    float descent;

private:
    using Faces = std::array<Face, 4>; // regular, bold, italic, both
    std::vector<Faces> faces;
};

// The fonts of the program by name, from content/theme.json. Main thread only.
namespace Fonts
{
// Opens a font, or shares it when it is open. It closes when its last owner lets go of it.
// No name is the first font of the theme. A name may ask for a language, whose readers want a look of their own for
// Chinese characters: "heading:zh-Hant", ":ja".
// An unknown name is an Error, and so is a missing first file; other missing files are logged.
std::shared_ptr<const Font> Load(std::string_view name);

void LoadTheme(); // reads the descriptions again, for fonts that are opened from now on
} // namespace Fonts
