#pragma once

#include "engine/draw/gl_objects.h"
#include "engine/ui/picture.h"

#include <vector>

struct GlyphPage;

// The textures of sheets on the graphics card. Small pictures and all letters share an atlas of many layers, so that a
// whole panel is drawn at once; every other sheet has a texture of its own.
class GlSheets
{
public:
    GlSheets();
    ~GlSheets();

    void UpdateGlyphs(const std::shared_ptr<GlyphPage>& page); // copies what changed
    void Update(const std::vector<std::shared_ptr<Sheet>>& pictures);

    GLuint Atlas() const { return atlas; }
    int FirstGlyphLayer() const { return pictureLayers; } // glyph layers start behind those of pictures
    GLuint Texture(const std::shared_ptr<Sheet>& sheet);

    GLuint Target(const std::shared_ptr<Sheet>& sheet); // the frame buffer of one that views draw into

private:
    struct Single
    {
        std::weak_ptr<Sheet> sheet;
        GLuint texture = 0;
        GLuint frameBuffer = 0; // when views draw into it
    };

    void MakeAtlas();
    void Resize(int newPictureLayers, int newGlyphLayers);
    void UploadRows(Sheet& sheet, int layer);
    Single& Find(const std::shared_ptr<Sheet>& sheet);
    void MakeRenderTarget(Single& single, glm::ivec2 size);
    void Free(Single& single);

    GLuint atlas = 0;
    int pictureLayers = 0;
    int glyphLayers = 1;
    std::vector<std::shared_ptr<Sheet>> glyphs; // four pages a sheet, one in each channel
    std::vector<std::weak_ptr<GlyphPage>> pages;
    std::map<const Sheet*, Single> singles;
};
