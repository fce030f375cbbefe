#include "engine/text/glyph_atlas.h"

#include "engine/text/font_file.h"
#include "engine/text/glyph_outline.h"

#include <algorithm>
#include <glm/common.hpp>
#include <unordered_map>
#include <vector>

namespace GlyphAtlas
{
namespace
{
// A page and how far it is filled: rows of letters of about the same height.
class FilledPage
{
public:
    explicit FilledPage(int index) : page(std::make_shared<GlyphPage>())
    {
        page->index = index;
        page->pixels.resize(GlyphPage::size * GlyphPage::size);
    }

    bool IsShown() const { return page.use_count() > 1; }

    void Empty()
    {
        std::ranges::fill(page->pixels, std::uint8_t(0));
        page->changed = {0, 0, GlyphPage::size, GlyphPage::size};
        rows.clear();
    }

    // Gives the upper left corner of a free place.
    bool Take(glm::ivec2 size, glm::ivec2& place)
    {
        for (Row& row : rows)
        {
            bool suits = size.y <= row.height && size.y * 4 >= row.height * 3;
            if (!suits || row.used + size.x > GlyphPage::size)
                continue;
            place = {row.used, row.top};
            row.used += size.x;
            return true;
        }
        int top = rows.empty() ? 0 : rows.back().top + rows.back().height;
        if (top + size.y > GlyphPage::size)
            return false;
        rows.push_back({top, size.y, size.x});
        place = {0, top};
        return true;
    }

    std::shared_ptr<GlyphPage> page;

private:
    struct Row
    {
        int top;
        int height;
        int used;
    };
    std::vector<Row> rows;
};

struct Key
{
    int file;
    std::vector<GlyphPart> parts;
};

struct KeyView
{
    KeyView(int file, std::span<const GlyphPart> parts) : file(file), parts(parts) {}
    KeyView(const Key& key) : file(key.file), parts(key.parts) {}

    int file;
    std::span<const GlyphPart> parts;
};

struct KeyHash
{
    using is_transparent = void;
    std::size_t operator()(KeyView key) const
    {
        std::size_t hash = std::size_t(key.file);
        for (const GlyphPart& part : key.parts)
            hash = (hash ^ part.glyph ^ std::size_t(part.x) << 20 ^ std::size_t(part.y) << 40) * 0x9E3779B97F4A7C15ull;
        return hash ^ hash >> 32;
    }
};

struct KeyEqual
{
    using is_transparent = void;
    bool operator()(KeyView a, KeyView b) const { return a.file == b.file && std::ranges::equal(a.parts, b.parts); }
};

// With this many pages, one that no text shows is emptied before another is made.
constexpr std::size_t comfortablePages = 4;

std::vector<FilledPage> pages;
std::unordered_map<Key, Glyph, KeyHash, KeyEqual> glyphs;

GlyphPage& TakePlace(glm::ivec2 size, glm::ivec2& place)
{
    for (FilledPage& filled : pages)
        if (filled.Take(size, place))
            return *filled.page;

    auto unused = std::ranges::find_if_not(pages, &FilledPage::IsShown);
    if (pages.size() < comfortablePages || unused == pages.end())
        unused = pages.emplace(pages.end(), int(pages.size()));
    else
    {
        std::erase_if(glyphs, [&](const auto& entry) { return entry.second.page == unused->page.get(); });
        unused->Empty();
    }
    unused->Take(size, place);
    return *unused->page;
}

Glyph Draw(const FontFile& file, std::span<const GlyphPart> parts)
{
    constexpr float reach = GlyphPage::reach * GlyphPage::pixelsAnEm;
    GlyphOutline outline(float(GlyphPage::pixelsAnEm) / FontFile::unitsAnEm);
    for (const GlyphPart& part : parts)
        outline.Add(file.shaper, part.glyph, {part.x, part.y});
    if (outline.IsEmpty())
        return {};

    glm::vec2 low = glm::floor(outline.Low() - reach);
    glm::vec2 high = glm::ceil(outline.High() + reach);
    glm::ivec2 size = high - low;
    if (size.x > GlyphPage::size || size.y > GlyphPage::size)
        return {};

    glm::ivec2 place{0};
    GlyphPage& page = TakePlace(size, place);
    outline.DrawDistances(&page.pixels[std::size_t(place.y) * GlyphPage::size + place.x], GlyphPage::size, size, low,
                          reach);
    page.changed.left = std::min(page.changed.left, place.x);
    page.changed.top = std::min(page.changed.top, place.y);
    page.changed.right = std::max(page.changed.right, place.x + size.x);
    page.changed.bottom = std::max(page.changed.bottom, place.y + size.y);

    constexpr float pixel = 1.0f / GlyphPage::size;
    return {&page, low / float(GlyphPage::pixelsAnEm), high / float(GlyphPage::pixelsAnEm),
            glm::vec2(place.x, place.y + size.y) * pixel, glm::vec2(place.x + size.x, place.y) * pixel};
}
} // namespace

Glyph Find(const FontFile& file, std::span<const GlyphPart> parts)
{
    KeyView key(file.number, parts);
    auto known = glyphs.find(key);
    if (known == glyphs.end())
        known = glyphs.emplace(Key{file.number, {parts.begin(), parts.end()}}, Draw(file, parts)).first;
    return known->second;
}

std::size_t PageCount()
{
    return pages.size();
}
} // namespace GlyphAtlas
