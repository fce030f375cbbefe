/*
 * Keeps the pixels of sheets in OpenGL textures. Pictures and glyph pages go into one array
 * texture, pictures in the first layers and glyph sheets behind them; other sheets get a texture
 * of their own when first asked for. UpdateGlyphs copies changed letters into sheets in memory,
 * and Update then sends changed rows to the card, so a letter reaches the atlas with the Update
 * that follows. Update may replace the atlas and shift the first glyph layer, so both must be
 * asked for again after it. The OpenGL context has to be current throughout, the destructor
 * included.
 */
#include "engine/draw/gl_sheets.h"

#include "engine/core/errors.h"
#include "engine/text/glyph_page.h"

#include <algorithm>
#include <utility>

// UploadRows relies on this number: 4 levels are three halvings, and its blocks of 8 rows are 2 to
// the third. Change both together.
static constexpr int levels = 4; // mipmaps, the full size included
static constexpr int spare = 4;  // layers: to make room for more, the whole atlas moves, and the picture stands still

GlSheets::GlSheets()
{
    MakeAtlas();
}

GlSheets::~GlSheets()
{
    glDeleteTextures(1, &atlas);
    for (auto& [sheet, single] : singles)
        Free(single);
}

// The storage has a fixed number of layers, so another number needs a new texture. It stays bound,
// and Resize copies into it.
void GlSheets::MakeAtlas()
{
    glGenTextures(1, &atlas);
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlas);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, Sheet::atlasSize, Sheet::atlasSize,
                   pictureLayers + glyphLayers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// What the atlas holds moves to one with other numbers of layers, from texture to texture.
void GlSheets::Resize(int newPictureLayers, int newGlyphLayers)
{
    const GLuint before = atlas;
    // MakeAtlas reads the members, so they take the new counts first; the old ones are still
    // needed to find layers in the old atlas.
    const int picturesBefore = std::exchange(pictureLayers, newPictureLayers);
    const int glyphsBefore = std::exchange(glyphLayers, newGlyphLayers);
    MakeAtlas();

    GLint bound;
    GLuint reader;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
    glGenFramebuffers(1, &reader);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
    auto copy = [&](int from, int to)
    {
        for (int level = 0; level < levels; level++)
        {
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, before, level, from);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, to, 0, 0, Sheet::atlasSize >> level,
                                Sheet::atlasSize >> level);
        }
    };
    // The copy is made on the card because full picture sheets have given up their pixels in
    // memory.
    for (int i = 0; i < std::min(picturesBefore, pictureLayers); i++)
        copy(i, i);
    // Glyph layers shift with the number of picture layers: from 5 to 9 of those, the first glyph
    // sheet moves from layer 5 to layer 9.
    for (int i = 0; i < std::min(glyphsBefore, glyphLayers); i++)
        copy(picturesBefore + i, pictureLayers + i);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(bound));
    glDeleteFramebuffers(1, &reader);
    glDeleteTextures(1, &before);
}

static void FreePixels(Sheet& sheet)
{
    sheet.pixels.bytes = std::vector<std::uint8_t>(); // "= {}" would keep the memory
}

void GlSheets::UpdateGlyphs(const std::shared_ptr<GlyphPage>& page)
{
    // Four pages share a sheet: page 6 goes to sheet 1, channel 2.
    auto index = std::size_t(page->index);
    while (glyphs.size() <= index / 4)
    {
        auto sheet = std::make_shared<Sheet>();
        sheet->size = glm::ivec2(Sheet::atlasSize);
        sheet->pixels = Pixels(sheet->size);
        glyphs.push_back(sheet);
    }
    if (pages.size() <= index)
        pages.resize(index + 1);
    if (pages[index].lock() != page) // never seen here
    {
        pages[index] = page;
        // The whole channel is filled, whatever the page has marked, as it may still hold letters
        // of an earlier page with this index.
        page->changed = {0, 0, GlyphPage::size, GlyphPage::size};
    }
    if (page->changed.Empty())
        return;

    // Taking the area also empties it, so the next call returns early unless something has changed
    // since.
    const GlyphPage::Area changed = std::exchange(page->changed, {});
    Sheet& sheet = *glyphs[index / 4];
    for (int y = changed.top; y < changed.bottom; y++)
    {
        const std::uint8_t* from = &page->pixels[std::size_t(y) * GlyphPage::size];
        // Starting at the page's channel and going on in steps of four bytes leaves the other
        // three pages of the sheet alone.
        std::uint8_t* to = sheet.pixels.At(0, y) + index % 4;
        for (int x = changed.left; x < changed.right; x++)
            to[x * 4] = from[x];
    }
    sheet.MarkChanged(changed.top, changed.bottom);
}

void GlSheets::Update(const std::vector<std::shared_ptr<Sheet>>& pictures)
{
    const int wanted = int(pictures.size());
    // For 5 pictures and no room yet, 9 layers are made. They then serve 5 to 9 pictures; with 4
    // the atlas shrinks to 8.
    const bool fits = wanted <= pictureLayers && pictureLayers <= wanted + spare;
    // Comes before the uploads, since the layers of glyph sheets depend on the new number of
    // picture layers.
    if (!fits || int(glyphs.size()) > glyphLayers)
        Resize(fits ? pictureLayers : wanted + spare, std::max(glyphLayers, int(glyphs.size())));
    for (std::size_t i = 0; i < pictures.size(); i++)
    {
        UploadRows(*pictures[i], int(i));
        if (i + 1 < pictures.size())
            FreePixels(*pictures[i]); // nothing more comes to a full sheet
    }
    // Glyph sheets keep their pixels: an upload sends all four channels, so a change on one page
    // needs the bytes of its neighbours too.
    for (std::size_t i = 0; i < glyphs.size(); i++)
        UploadRows(*glyphs[i], pictureLayers + int(i));
    for (auto entry = singles.begin(); entry != singles.end();)
    {
        if (entry->second.sheet.expired())
        {
            Free(entry->second);
            entry = singles.erase(entry);
        }
        else
            entry++;
    }
}

static Pixels HalfSize(const Pixels& from)
{
    Pixels half(from.size / 2);
    for (int y = 0; y < half.size.y; y++)
    {
        const std::uint8_t* upper = from.At(0, y * 2);
        const std::uint8_t* lower = from.At(0, y * 2 + 1);
        std::uint8_t* to = half.At(0, y);
        for (int x = 0; x < half.size.x; x++, upper += 8, lower += 8)
        {
            // Adding 2 rounds to the nearest: 1, 1, 1 and 0 give 5 / 4 = 1, where 3 / 4 would give
            // 0.
            for (int i = 0; i < 4; i++)
                *to++ = std::uint8_t((upper[i] + upper[i + 4] + lower[i] + lower[i + 4] + 2) / 4);
        }
    }
    return half;
}

void GlSheets::UploadRows(Sheet& sheet, int layer)
{
    if (sheet.changedTo <= sheet.changedFrom)
        return;
    // Whole blocks of 8 rows keep each level aligned: changed rows 13 to 18 become 8 to 24, which
    // start at 8, 4, 2 and 1 in the four levels and are 16, 8, 4 and 2 high.
    int from = sheet.changedFrom / 8 * 8;
    int to = std::min((sheet.changedTo + 7) / 8 * 8, sheet.size.y);
    sheet.changedFrom = sheet.changedTo = 0;
    Pixels rows({sheet.size.x, to - from});
    std::copy_n(sheet.pixels.At(0, from), rows.bytes.size(), rows.bytes.data());
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlas);
    for (int level = 0; level < levels; level++)
    {
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, from >> level, layer, rows.size.x, rows.size.y, 1, GL_RGBA,
                        GL_UNSIGNED_BYTE, rows.bytes.data());
        rows = HalfSize(rows);
    }
}

GlSheets::Single& GlSheets::Find(const std::shared_ptr<Sheet>& sheet)
{
    // A new address gets an empty entry here, with texture 0, which is filled below.
    Single& single = singles[sheet.get()];
    if (single.texture && single.sheet.lock() != sheet) // another one stood at this place in memory
        Free(single);
    if (!single.texture)
    {
        single.sheet = sheet;
        // Makes Texture send the sheet whole, whatever was marked before.
        sheet->MarkChanged(0, sheet->size.y);
        glGenTextures(1, &single.texture);
        glBindTexture(GL_TEXTURE_2D, single.texture);
        // A filter that reads mipmaps would leave a texture without them incomplete, and nothing
        // of it could be sampled.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        sheet->isRenderTarget || !sheet->hasMipmaps ? GL_LINEAR : GL_LINEAR_MIPMAP_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        if (sheet->isRenderTarget)
            MakeRenderTarget(single, sheet->size);
    }
    return single;
}

GLuint GlSheets::Texture(const std::shared_ptr<Sheet>& sheet)
{
    Single& single = Find(sheet);
    // A render target is left out although Find marks it as changed: an upload would replace what
    // views have drawn.
    if (sheet->changedTo > sheet->changedFrom && !sheet->isRenderTarget)
    {
        sheet->changedFrom = sheet->changedTo = 0;
        glBindTexture(GL_TEXTURE_2D, single.texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, sheet->size.x, sheet->size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     sheet->pixels.bytes.data());
        if (sheet->hasMipmaps)
            glGenerateMipmap(GL_TEXTURE_2D);
        FreePixels(*sheet); // a backdrop takes 10 MB
    }
    return single.texture;
}

void GlSheets::MakeRenderTarget(Single& single, glm::ivec2 size)
{
    GLint bound; // whoever shows one that nobody has drawn yet is drawing elsewhere
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    // Gives storage to the texture that Find has just bound. Its content is undefined until the
    // clear below makes it transparent.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &single.frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, single.frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, single.texture, 0);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw InvalidOperationError("This computer can't draw into a picture of that size.");
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(bound));
}

// Makes the texture and frame buffer if need be. For a sheet that isn't a render target the result
// is 0, OpenGL's default frame buffer.
GLuint GlSheets::Target(const std::shared_ptr<Sheet>& sheet)
{
    return Find(sheet).frameBuffer;
}

// OpenGL ignores the deletion of 0, so one without a frame buffer passes as well. Resetting the
// entry lets Find fill it anew.
void GlSheets::Free(Single& single)
{
    glDeleteTextures(1, &single.texture);
    glDeleteFramebuffers(1, &single.frameBuffer);
    single = {};
}
