#pragma once

#include "engine/ui/graphic.h"

#include <memory>
#include <string>

struct Picture;

// Stretched keeps a picture's borders as they are, if it has any. Round leaves out its corners.
ENUM(ImageMode, Stretched, Simple, Tiled, Round);

// A picture in a rectangle; a plain colour where it has none.
//     "Image": { "picture": "frame" }
//     "Image": { "picture": "bar_fill", "color": "brass", "fill": 0.7 }
class Image final : public Graphic
{
public:
    static void Describe(Class<Image>& c);
    Image() { takesTaps = true; }

    // By name, or one that code has made: drawn off-screen, downloaded.
    const std::string& PictureName() const { return picture; }
    const std::shared_ptr<const Picture>& GeneratedPicture() const { return generated; }
    void SetPicture(std::string name);
    void SetPicture(std::shared_ptr<const Picture> newPicture);

    float Fill() const; // 0 to 1
    void SetFill(float amount) { fill = amount; }

    ImageMode mode = ImageMode::Stretched;
    FillFrom fillFrom = FillFrom::Left;
    float grey = 0; // 1 takes the colour out
    bool keepsShape = false;
    float borderScale = 1;
    glm::vec4 part{0, 0, 1, 1}; // of the picture: left, bottom, right, top

    // What a control shows while it is pressed or can't be.
    glm::vec4 stateTint{1};
    std::string statePicture;

    LayoutSize Measure(int axis, float width) const override;
    void Draw(GraphicPainter& painter, const Area& area) const override { painter.Draw(*this, area); }

private:
    std::string picture;
    std::shared_ptr<const Picture> generated;
    float fill = 1;
};
