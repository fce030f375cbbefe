#include "engine/text/font.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/text/font_file.h"

#include <map>
#include <unicode/uchar.h>

DESCRIBE(FontFiles)
{
    c.Field("regular", &FontFiles::regular);
    c.Field("bold", &FontFiles::bold);
    c.Field("italic", &FontFiles::italic);
    c.Field("boldItalic", &FontFiles::boldItalic);
    c.Field("scale", &FontFiles::scale);
    c.Field("rise", &FontFiles::rise);
}

DESCRIBE(FontDescription)
{
    c.Field("name", &FontDescription::name);
    c.Field("files", &FontDescription::files);
    c.Field("ascent", &FontDescription::ascent);
    c.Field("descent", &FontDescription::descent);
}

Font::Font(const FontDescription& description, std::string_view language)
    : name(description.name), language(language), ascent(description.ascent), descent(description.descent)
{
    for (const FontFiles& files : description.files)
    {
        const std::string& bold = files.bold.empty() ? files.regular : files.bold;
        const std::string& italic = files.italic.empty() ? files.regular : files.italic;
        const std::string& both = files.boldItalic.empty() ? bold : files.boldItalic;
        try
        {
            auto face = [&](const std::string& file) { return Face{FontFile::Open(file), files.scale, files.rise}; };
            faces.push_back({face(files.regular), face(bold), face(italic), face(both)});
        }
        catch (const Error& error)
        {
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
    if (previous && (isInvisible || (isSpaceOrMark && previous->file->Has(character))))
        return *previous;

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
const FontFiles arabic{"NotoSansArabic-Regular.ttf", "NotoSansArabic-Bold.ttf"};
const FontFiles thai{"NotoSansThai-Regular.ttf", "NotoSansThai-Bold.ttf"};
const FontFiles eastAsian{"NotoSansCJK-Regular.ttc", "NotoSansCJK-Bold.ttc"};

// Headings are heavy: where their own letters end, bold text letters go on.
FontFiles Heavy(FontFiles files)
{
    files.regular = files.bold;
    return files;
}

struct KnownFont
{
    FontDescription description;
    std::map<std::string, std::weak_ptr<const Font>, std::less<>> open; // by language
};

std::map<std::string, KnownFont, std::less<>>& Known()
{
    static std::map<std::string, KnownFont, std::less<>> known = []
    {
        FontDescription text{"text"};
        text.files = {{"NotoSans-Regular.ttf", "NotoSans-Bold.ttf", "NotoSans-Italic.ttf", "NotoSans-BoldItalic.ttf"},
                      arabic,
                      thai,
                      eastAsian};
        text.ascent = 1.04f; // capital letters stand in the middle of a line
        text.descent = 0.32f;
        FontDescription heading{"heading"};
        heading.files = {{"LeagueSpartan-Bold.otf", "LeagueSpartan-ExtraBold.otf"},
                         {"NotoSans-Bold.ttf", "NotoSans-Bold.ttf", "NotoSans-BoldItalic.ttf"},
                         Heavy(arabic),
                         Heavy(thai),
                         Heavy(eastAsian)};
        heading.ascent = 0.96f;
        heading.descent = 0.26f;
        return std::map<std::string, KnownFont, std::less<>>{{"text", {text, {}}}, {"heading", {heading, {}}}};
    }();
    return known;
}
} // namespace

void Define(const FontDescription& description)
{
    Known()[description.name] = {description, {}};
}

std::shared_ptr<const Font> Load(std::string_view name)
{
    std::size_t colon = name.find(':');
    auto known = Known().find(name.substr(0, colon));
    if (known == Known().end())
        throw Error(Format("There is no font '{0}'", name));
    std::string language(colon == std::string_view::npos ? "" : name.substr(colon + 1));
    std::weak_ptr<const Font>& open = known->second.open[language];
    auto font = open.lock();
    if (!font)
        open = font = std::make_shared<Font>(known->second.description, language);
    return font;
}
} // namespace Fonts
