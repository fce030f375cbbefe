/*
 * Opens the fonts that theme.json describes and picks the face that shows a character. A Font
 * holds its files in groups of four faces, and the first group that has the character wins. Load
 * finds the description by name, reading the theme when none is known yet, and shares one open
 * Font per language through weak pointers. LoadTheme drops these too: fonts in use live on with
 * their owners, but the next Load opens new ones.
 */
#include "engine/text/font.h"

#include "engine/core/content.h"
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/text/font_file.h"

#include <algorithm>
#include <map>
#include <unicode/uchar.h>

DESCRIBE(FontFiles)
{
    FIELDS(regular, bold, italic, boldItalic, scale, baselineShift);
}

DESCRIBE(FontDescription)
{
    FIELDS(name, files, ascent, descent);
}

Font::Font(const FontDescription& description, std::string_view language)
    : name(description.name), language(language), ascent(description.ascent), descent(description.descent)
{
    for (const FontFiles& files : description.files)
    {
        const std::string& bold = files.bold.empty() ? files.regular : files.bold;
        const std::string& italic = files.italic.empty() ? files.regular : files.italic;
        // Without a file of its own, bold italic takes the bold one, which may already be the
        // regular one, and not the italic.
        const std::string& both = files.boldItalic.empty() ? bold : files.boldItalic;
        try
        {
            auto face = [&](const std::string& file) {
                return Face{FontFile::Open(file), files.scale, files.baselineShift};
            };
            faces.push_back({face(files.regular), face(bold), face(italic), face(both)});
        }
        catch (const Error& error)
        {
            // The first group has to open, since FaceFor and the line height fall back on it.
            if (faces.empty())
                throw;
            Log::Error(Format("Font '{0}': {1}", name, error.what()));
        }
    }
    if (faces.empty())
        throw Error(Format("Font '{0}' has no files", name));
    if (ascent == 0 && descent == 0)
    {
        ascent = faces[0][0].file->ascent;
        descent = faces[0][0].file->descent;
    }
}

const Font::Face& Font::FaceFor(char32_t character, bool bold, bool italic, const Face* previous) const
{
    std::uint32_t kind = U_GET_GC_MASK(UChar32(character));
    bool isInvisible = kind & U_GC_CF_MASK;
    bool isSpaceOrMark = kind & (U_GC_ZS_MASK | U_GC_M_MASK);
    // Format characters such as joiners stay with the previous face even if it lacks them, so they
    // do not split a run of text.
    if (previous && (isInvisible || (isSpaceOrMark && previous->file->Has(character))))
        return *previous;

    // Matches the order in Faces: 0 regular, 1 bold, 2 italic, 3 both.
    int style = (bold ? 1 : 0) + (italic ? 2 : 0);
    for (const Faces& candidates : faces)
        if (candidates[style].file->Has(character))
            return candidates[style];
    return faces[0][style];
}

namespace Fonts
{
namespace
{
struct KnownFont
{
    FontDescription description;
    std::map<std::string, std::weak_ptr<const Font>, std::less<>> open; // by language
};

std::vector<KnownFont> known; // in the order of the theme

KnownFont* Find(std::string_view name)
{
    if (known.empty())
        LoadTheme();
    auto font = std::ranges::find(known, name, [](const KnownFont& font) { return font.description.name; });
    if (font != known.end())
        return &*font;
    return name.empty() && !known.empty() ? &known.front() : nullptr;
}
} // namespace

void LoadTheme()
{
    known.clear();
    const Json theme = Content::ReadJsonOrEmpty("theme.json");
    for (const Json& font : theme["fonts"].Elements())
        known.push_back({FromJson<FontDescription>(font), {}});
}

std::shared_ptr<const Font> Load(std::string_view name)
{
    // Without a colon this is the length of the name, and the limit below keeps substr from
    // starting past the end, which would throw.
    std::size_t colon = std::min(name.find(':'), name.size());
    KnownFont* font = Find(name.substr(0, colon));
    if (!font)
        throw Error(Format("There is no font '{0}' in theme.json", name));
    std::string language(name.substr(std::min(colon + 1, name.size())));
    std::weak_ptr<const Font>& open = font->open[language];
    auto shared = open.lock();
    if (!shared)
        open = shared = std::make_shared<Font>(font->description, language);
    return shared;
}
} // namespace Fonts
