/*
 * Draws groups of glyphs as distance fields into shared pages and remembers where each one lies.
 * Find looks in the cache first; on a miss, Draw outlines the glyphs, AllocatePlace finds room on
 * a page, and the result is cached, even when it is empty. Pages and cache belong together: a page
 * may only be emptied along with its cache entries. Both are shared without a lock, so calls must
 * not overlap.
 */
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
class PackedPage
{
public:
    explicit PackedPage(int index) : page(std::make_shared<GlyphPage>())
    {
        page->index = index;
        page->pixels.resize(GlyphPage::size * GlyphPage::size);
    }

    // The atlas is one owner itself, so a second one means that the page is in use. Cached glyphs
    // only point to it.
    bool IsShown() const { return page.use_count() > 1; }

    void Empty()
    {
        std::ranges::fill(page->pixels, std::uint8_t(0));
        // The old letters vanish everywhere, so the whole page counts as changed.
        page->changed = {0, 0, GlyphPage::size, GlyphPage::size};
        rows.clear();
    }

    // Gives the upper left corner of a free place.
    bool Take(glm::ivec2 size, glm::ivec2& place)
    {
        for (Row& row : rows)
        {
            // A row 40 high takes letters from 30 to 40 high; lower ones would waste too much of
            // it.
            bool suits = size.y <= row.height && size.y * 4 >= row.height * 3;
            if (!suits || row.used + size.x > GlyphPage::size)
                continue;
            place = {row.used, row.top};
            row.used += size.x;
            return true;
        }
        int top = rows.empty() ? 0 : rows.back().top + rows.back().height;
        // Only the height is checked for a new row; Draw has already turned away what is wider
        // than a page.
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
    std::vector<PositionedGlyph> glyphs;
};

// Lets the cache be searched without copying the glyphs into a Key. Hash and comparison both take
// this view, so a Key and a view of the same glyphs always agree. It must not outlive the glyphs
// it points to.
struct KeyView
{
    KeyView(int file, std::span<const PositionedGlyph> glyphs) : file(file), glyphs(glyphs) {}
    KeyView(const Key& key) : file(key.file), glyphs(key.glyphs) {}

    int file;
    std::span<const PositionedGlyph> glyphs;
};

struct KeyHash
{
    using is_transparent = void;
    std::size_t operator()(KeyView key) const
    {
        std::size_t hash = std::size_t(key.file);
        for (const PositionedGlyph& glyph : key.glyphs)
            hash =
                (hash ^ glyph.index ^ std::size_t(glyph.x) << 20 ^ std::size_t(glyph.y) << 40) * 0x9E3779B97F4A7C15ull;
        // The multiplication carries bits only upwards; this brings the upper half down again.
        return hash ^ hash >> 32;
    }
};

struct KeyEqual
{
    using is_transparent = void;
    bool operator()(KeyView a, KeyView b) const { return a.file == b.file && std::ranges::equal(a.glyphs, b.glyphs); }
};

// With this many pages, one that no text shows is emptied before another is made.
constexpr std::size_t pagesBeforeReuse = 4;

std::vector<PackedPage> pages;
std::unordered_map<Key, Glyph, KeyHash, KeyEqual> cache;

GlyphPage& AllocatePlace(glm::ivec2 size, glm::ivec2& place)
{
    for (PackedPage& filled : pages)
        if (filled.Take(size, place))
            return *filled.page;

    auto unused = std::ranges::find_if_not(pages, &PackedPage::IsShown);
    // Pages are not removed, so the index of a page remains its position in the list.
    if (pages.size() < pagesBeforeReuse || unused == pages.end())
        unused = pages.emplace(pages.end(), int(pages.size()));
    else
    {
        // Otherwise Find would go on returning places that now hold other letters.
        std::erase_if(cache, [&](const auto& entry) { return entry.second.page == unused->page.get(); });
        unused->Empty();
    }
    unused->Take(size, place);
    return *unused->page;
}

Glyph Draw(const FontFile& file, std::span<const PositionedGlyph> glyphs)
{
    constexpr float spread = GlyphPage::spread * GlyphPage::pixelsPerEm;
    GlyphOutline outline(float(GlyphPage::pixelsPerEm) / FontFile::unitsPerEm);
    for (const PositionedGlyph& glyph : glyphs)
        outline.Add(file.shaper, glyph.index, {glyph.x, glyph.y});
    if (outline.IsEmpty())
        return {};

    // Leaves room for the field to fall off around the letters, in whole pixels: with a spread of
    // 4, a low edge at 2.3 becomes -2.
    glm::vec2 low = glm::floor(outline.Low() - spread);
    glm::vec2 high = glm::ceil(outline.High() + spread);
    glm::ivec2 size = high - low;
    if (size.x > GlyphPage::size || size.y > GlyphPage::size)
        return {};

    glm::ivec2 place{0};
    GlyphPage& page = AllocatePlace(size, place);
    outline.RenderDistanceField(&page.pixels[std::size_t(place.y) * GlyphPage::size + place.x], GlyphPage::size, size,
                                low, spread);
    page.changed.left = std::min(page.changed.left, place.x);
    page.changed.top = std::min(page.changed.top, place.y);
    page.changed.right = std::max(page.changed.right, place.x + size.x);
    page.changed.bottom = std::max(page.changed.bottom, place.y + size.y);

    constexpr float pixel = 1.0f / GlyphPage::size;
    // The y is swapped: low is the bottom of the letters, but rows on the page run downwards, so
    // it lies at place.y + size.y.
    return {&page, low / float(GlyphPage::pixelsPerEm), high / float(GlyphPage::pixelsPerEm),
            glm::vec2(place.x, place.y + size.y) * pixel, glm::vec2(place.x + size.x, place.y) * pixel};
}
} // namespace

Glyph Find(const FontFile& file, std::span<const PositionedGlyph> glyphs)
{
    KeyView key(file.number, glyphs);
    auto known = cache.find(key);
    // Draw runs before the insertion and may itself erase entries of a reused page. The page of a
    // returned glyph can be emptied by a later call until something owns it.
    if (known == cache.end())
        known = cache.emplace(Key{file.number, {glyphs.begin(), glyphs.end()}}, Draw(file, glyphs)).first;
    return known->second;
}
} // namespace GlyphAtlas
