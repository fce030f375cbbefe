#pragma once

#include "engine/draw/gl_objects.h"
#include "engine/ui/picture.h"

#include <vector>

struct GlyphPage;

// The graphics card's copies of sheets: shared ones lie in one texture of many layers, so that a whole panel with its
// texts is drawn at once.
class GlSheets
{
public:
    GlSheets();
    ~GlSheets();

    void Take(const std::shared_ptr<GlyphPage>& page); // copies what changed
    void Update(const std::vector<std::shared_ptr<Sheet>>& pictures);

    GLuint Shared() const { return shared; }
    int GlyphLayers() const { return pictureRoom; } // glyph layers start behind those of pictures
    GLuint Texture(const std::shared_ptr<Sheet>& sheet);

    GLuint Target(const std::shared_ptr<Sheet>& sheet); // the frame buffer of one that views draw into

private:
    struct Alone
    {
        std::weak_ptr<Sheet> sheet;
        GLuint texture = 0;
        GLuint frameBuffer = 0; // when views draw into it
    };

    void MakeShared();
    void CopyRows(Sheet& sheet, int layer);
    Alone& Find(const std::shared_ptr<Sheet>& sheet);
    void MakeTarget(Alone& alone, glm::ivec2 size);
    void Free(Alone& alone);

    GLuint shared = 0;
    int pictureRoom = 0;
    int glyphRoom = 1;
    std::vector<std::shared_ptr<Sheet>> glyphs; // four pages a sheet, one in each channel
    std::vector<std::weak_ptr<GlyphPage>> pages;
    std::map<const Sheet*, Alone> alones;
};
