/*
 * Finds installed font files by name and opens them with HarfBuzz. The first Open lists the font
 * folders once for the whole run, so a file installed later is not found. The list holds weak
 * pointers: a file closes with its last owner and keeps its number when it is opened again.
 */
#include "engine/text/font_file.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"

#include <filesystem>
#include <hb-ot.h>
#include <map>

namespace
{
struct KnownFile
{
    std::string path;
    int number;
    std::weak_ptr<const FontFile> open;
};

std::map<std::string, KnownFile, std::less<>> FindFontFiles()
{
    std::map<std::string, KnownFile, std::less<>> found;
    std::error_code ignored;
    constexpr auto options = std::filesystem::directory_options::skip_permission_denied;
    // The first path found for a file name wins. Its number is the size of the list before it is
    // added, so no two names share one.
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder, options, ignored))
            found.try_emplace(entry.path().filename(), KnownFile{entry.path(), int(found.size()), {}});
    return found;
}

hb_font_t* OpenShaper(const std::string& path)
{
    hb_blob_t* bytes = hb_blob_create_from_file(path.c_str());
    hb_face_t* face = hb_face_create(bytes, 0);
    hb_font_t* font = hb_font_create(face);
    hb_font_set_scale(font, FontFile::unitsPerEm, FontFile::unitsPerEm);
    // HarfBuzz counts references: the font keeps the face, and the face keeps the bytes.
    hb_face_destroy(face);
    hb_blob_destroy(bytes);
    return font;
}
} // namespace

std::shared_ptr<const FontFile> FontFile::Open(const std::string& fileName)
{
    static auto files = FindFontFiles();
    auto known = files.find(fileName);
    if (known == files.end())
        throw Error(Format("Font file '{0}' is not installed", fileName));
    auto file = known->second.open.lock();
    if (!file)
        known->second.open = file = std::make_shared<FontFile>(known->second.path, known->second.number);
    return file;
}

FontFile::FontFile(const std::string& path, int number) : shaper(OpenShaper(path)), number(number)
{
    // HarfBuzz gives an empty face for a file that it can't read, not null.
    if (hb_face_get_glyph_count(hb_font_get_face(shaper)) == 0)
    {
        // The destructor does not run when a constructor throws.
        hb_font_destroy(shaper);
        throw Error(Format("'{0}' is no font file", path));
    }
    hb_font_extents_t extents;
    hb_font_get_h_extents(shaper, &extents);
    ascent = float(extents.ascender) / unitsPerEm;
    // HarfBuzz gives the descender as negative below the line.
    descent = float(-extents.descender) / unitsPerEm;
}

FontFile::~FontFile()
{
    hb_font_destroy(shaper);
}

bool FontFile::Has(char32_t character) const
{
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(shaper, character, &glyph);
}
