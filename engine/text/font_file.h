#pragma once

#include <memory>
#include <string>

struct hb_font_t;

// One open font file. Fonts that name the same file share it.
class FontFile
{
public:
    static constexpr int unitsPerEm = 4096; // of everything that `shaper` measures

    // Looks for the file in the system's font folders. Throws an Error that names it when it isn't there.
    static std::shared_ptr<const FontFile> Open(const std::string& fileName);

    FontFile(const std::string& path, int number);
    ~FontFile();
    FontFile(const FontFile&) = delete;
    FontFile& operator=(const FontFile&) = delete;

    bool Has(char32_t character) const;

    hb_font_t* const shaper;
    const int number; // the same each time the file is opened
    float ascent;     // in ems
    float descent;
};
